import { nextTick, onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { focusWrongField } from '@/kit/fields'
import { exactQuery, type MemberLookup } from '@/tamsel/api/member/user'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { latestOnly } from '@/tamsel/helper/async'
import { toast } from '@/tamsel/helper/toast'
import { answerOf, isSuccess } from '@/tamsel/request'
import { NO_SUCH_USER, readUserLookup, type UserLookupResult } from './user-lookup'

/** What `<receiver-panel>` names its entry. */
export const USER_ENTRY = 'lookup-user'

interface LookupOptions {
  /** The toast for an empty field. */
  prompt?: string
  /** For a caller that reads the record in its own way, or asks for more about the user. */
  refine?(user: UserLookupResult, record: MemberLookup, keyword: string): UserLookupResult | Promise<UserLookupResult>
  onFound?(user: UserLookupResult): unknown
}

export interface UserLookup {
  keyword: string
  /** Always the one that `keyword` names: typing drops the user, and an answer that is still on its way. */
  readonly user: UserLookupResult | undefined
  readonly isVerifying: boolean
  /** What is wrong with `keyword`, until it changes. */
  readonly fault: string
  verify(): Promise<void>
  /** For a write that needs the user: without one, the field says so. */
  demand(): UserLookupResult | undefined
  reset(): void
}

/** Finds the member who is to be given something, for `<receiver-panel>` to draw. */
export function useUserLookup({ prompt = '请输入用户ID', refine, onFound }: LookupOptions = {}): UserLookup {
  const keyword = ref('')
  const user = shallowRef<UserLookupResult>()
  const isVerifying = ref(false)
  const fault = ref('')
  const lookups = latestOnly()

  function forget() {
    lookups.cancel()
    user.value = undefined
    isVerifying.value = false
    fault.value = ''
  }

  function complain(text: string) {
    fault.value = text
    toast(text)
  }

  function refuse(text: string) {
    complain(text)
    void nextTick(() => focusWrongField(USER_ENTRY))
  }

  function reset() {
    keyword.value = ''
    forget()
  }

  async function find(text: string): Promise<{ found?: UserLookupResult; complaint?: string }> {
    const answer = await answerOf(exactQuery(text))
    if (!isSuccess(answer)) return {}
    if (!answer.data) return { complaint: NO_SUCH_USER }
    const found = readUserLookup(answer.data)
    if (!found) return { complaint: '用户信息缺少用户ID' }
    return { found: refine ? await refine(found, answer.data, text) : found }
  }

  async function verify() {
    const text = keyword.value.trim()
    if (!text) return refuse(prompt)
    forget()
    const isLatest = lookups.begin()
    isVerifying.value = true
    try {
      const { found, complaint } = await find(text)
      if (!isLatest()) return
      if (complaint) complain(complaint)
      user.value = found
      if (found) onFound?.(found)
    } finally {
      if (isLatest()) isVerifying.value = false
    }
  }

  function demand() {
    if (!user.value) refuse('请先核验接收用户')
    return user.value
  }

  watch(keyword, forget, { flush: 'sync' })
  onSignOut(reset)
  onScopeDispose(lookups.cancel)

  return reactive({ keyword, user, isVerifying, fault, verify, demand, reset })
}
