import { onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { getInviteInfo } from '@/tamsel/api/member/user'
import { useTimer } from '@/tamsel/composables/use-timer'
import { latestOnly } from '@/tamsel/helper/async'
import { fieldsOf } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { isSuccess, messageOf } from '@/tamsel/request'
import { normalizeInviteCode } from '@/tamsel/router/invite'

export type InviterPreview = Record<'uid' | 'nickname' | 'avatar' | 'userInviteCode', string>

const TYPING_PAUSE_MS = 350

/** The code's owner, or why there is none. */
async function lookupInviter(code: string): Promise<InviterPreview | string> {
  const answer = await getInviteInfo(code)
  const { uid, nickname, avatar, userInviteCode } = fieldsOf(isSuccess(answer) && answer.data)
  if (normalizeInviteCode(userInviteCode) !== code || !textOf(uid))
    return answer ? messageOf(answer, '未查询到邀请人') : Promise.reject()
  return { uid: textOf(uid), nickname: textOf(nickname), avatar: textOf(avatar), userInviteCode: code }
}

/** Looks up whose invite code is being typed. What it holds is always about the text as it stands. */
export function useInviter(typed: () => string) {
  const preview = shallowRef<InviterPreview>()
  const isChecking = ref(false)
  const error = ref('')
  const lookups = latestOnly()
  const pause = useTimer()

  async function check(code: string) {
    const isLatest = lookups.begin()
    isChecking.value = true
    error.value = ''
    const found = await lookupInviter(code).catch(() => '邀请码核验失败，请稍后重试')
    if (!isLatest()) return
    isChecking.value = false
    if (typeof found === 'string') error.value = found
    else preview.value = found
  }

  function follow() {
    pause.stop()
    lookups.cancel()
    preview.value = undefined
    isChecking.value = false
    error.value = ''
    const code = normalizeInviteCode(typed())
    if (code) pause.after(TYPING_PAUSE_MS, () => check(code))
  }

  /** Why nobody can register with this code yet. */
  function fault() {
    if (!typed() || preview.value) return undefined
    return isChecking.value ? '正在核验邀请码，请稍候' : error.value || '请确认邀请码有效'
  }

  watch(typed, follow, { immediate: true, flush: 'sync' })
  onScopeDispose(lookups.cancel)

  return reactive({ preview, isChecking, error, fault, retry: follow })
}
