/*
 * Loads the member record into a draft, lets the page edit it, and writes it back on save. A new
 * picture is uploaded at once, but its address stays in the draft until saveProfile sends it with
 * the other fields. Saving updates, reads the record again and refills the draft from that answer.
 * A failure on the way becomes a toast and leaves the draft as typed.
 */
import { computed, reactive, ref } from 'vue'
import { updateUser } from '@/tamsel/api/member/user'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useAction } from '@/tamsel/composables/use-action'
import { useLoad } from '@/tamsel/composables/use-load'
import { errorText } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import { chooseMediaSource } from '@/tamsel/platform/media-source'
import { isSuccess, messageOf } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { explainAvatarFailure, runAvatarPipeline } from './avatar'
import { profileDraft, validateNickname } from './profile'

const NOT_LOADED = '个人资料加载失败，请重试'

/** A private copy of the member record. Nothing of it, a new picture included, reaches the record before a save. */
export function useProfile() {
  const user = useUserStore()
  const draft = reactive(profileDraft())
  /** The picture on the phone, while it is being uploaded. */
  const previewAvatar = ref('')
  const avatarStatus = ref('')

  const record = useLoad(user.getInfo, {
    on: 'load',
    member: true,
    pullDown: false,
    // Assigning into the same reactive object keeps the page's bindings alive. Each load
    // overwrites what the draft held.
    onLoaded: info => Object.assign(draft, profileDraft(info)),
    onMissing: () => toast(NOT_LOADED),
  })

  const showProgress = (percent: number) => (avatarStatus.value = `头像上传中 ${percent}%`)

  function showChoice(path: string) {
    previewAvatar.value = path
    showProgress(0)
  }

  const { run: changeAvatar, busy: avatarBusy } = useAction(async () => {
    try {
      const source = await chooseMediaSource()
      draft.avatar = await runAvatarPipeline(source, { onChosen: showChoice, onUploadProgress: showProgress })
      avatarStatus.value = '头像已上传，点击保存后生效'
    } catch (error) {
      // The draft's picture is assigned after the whole pipeline has succeeded, so a failure
      // leaves the former one in place.
      explainAvatarFailure(error)
      avatarStatus.value = ''
    }
    previewAvatar.value = ''
  })

  async function submitProfile() {
    // A blank draft would wipe the picture and the sex.
    if (record.status !== 'ready') throw new Error(NOT_LOADED)
    // The nickname is checked while the argument is built, so a bad one throws before any request.
    // Its trimmed form comes after the spread and replaces the typed one.
    const answer = await updateUser({ ...draft, nickname: validateNickname(draft.nickname) })
    if (!isSuccess(answer)) throw new Error(messageOf(answer, '个人资料保存失败'))
    const info = await user.getInfo()
    if (!info) throw new Error('资料已保存，但刷新失败，请稍后重试')
    return info
  }

  const { run: saveProfile, busy: saving } = useAction(async () => {
    try {
      // The draft is touched once the save and the second read have both succeeded.
      Object.assign(draft, profileDraft(await submitProfile()))
      avatarStatus.value = ''
      toast('更新成功')
    } catch (error) {
      toast(errorText(error, '个人资料保存失败，请重试'))
    }
  })

  onSignOut(() => {
    Object.assign(draft, profileDraft())
    avatarStatus.value = ''
  })

  // The local picture wins during an upload. Once it is emptied, the draft's picture shows: the
  // new one, or the former one after a failure.
  const shownAvatar = computed(() => previewAvatar.value || draft.avatar)
  return { record, draft, shownAvatar, avatarStatus, changeAvatar, avatarBusy, saveProfile, saving }
}
