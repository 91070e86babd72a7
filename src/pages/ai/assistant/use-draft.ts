/*
 * Holds the text and pictures of one unsent message and carries them, with the model choice,
 * through a login. `requireChatLogin` stores everything before it leads away, and
 * `restoreLoginDraft` puts it back once someone is signed in. Pictures join only after their
 * upload, and only if the visit in which they were chosen still lasts.
 */
import { reactive, ref } from 'vue'
import { useLoginDetour } from '@/biz/studio/use-login-detour'
import { isCancellation } from '@/kit/error'
import { chooseImage } from '@/kit/media'
import { usePage } from '@/kit/pages'
import { uploadFile } from '@/tamsel/api/infra/file'
import { useVisit } from '@/tamsel/composables/use-visit'
import { errorText } from '@/tamsel/helper/error'
import { sameId } from '@/tamsel/helper/id'
import { itemsOf } from '@/tamsel/helper/list'
import { toast } from '@/tamsel/helper/toast'
import { getAccessToken } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { type ChatAttachment, fileNameOf, isImageAttachment } from './attachments'
import { saveLoginDraft, takeLoginDraft } from './cache'
import { chatAttachmentLimit, imageUploadHint } from './models'
import type { ModelChoice } from './use-model-choice'

const UPLOAD_FAILED = '图片上传失败'

/** The message that is being written. It outlasts a login. */
export function useDraft(choice: ModelChoice) {
  const page = usePage()
  const user = useUserStore()
  const leadToLogin = useLoginDetour()
  const visit = useVisit(clear)
  const text = ref('')
  const attachments = ref<ChatAttachment[]>([])

  /** For the writer's next visit. */
  function keep() {
    saveLoginDraft({
      writerId: user.memberId,
      inputText: text.value,
      pendingAttachments: attachments.value,
      selectedModelId: choice.selectedId,
      activePlatform: choice.activeVendor,
      params: choice.params,
    })
  }

  /** True when a login is required first, so that the action must stop. */
  function requireChatLogin(message = '请先登录后使用') {
    // False lets the caller go on. Otherwise the draft is stored before the detour begins, so that
    // there is something to restore afterwards.
    if (getAccessToken()) return false
    keep()
    leadToLogin(message, page.path)
    return true
  }

  function restoreLoginDraft() {
    const draft = takeLoginDraft()
    // A draft without a `writerId` goes to whoever is signed in now; one that names another member
    // is dropped.
    if (!draft || (draft.writerId && !sameId(draft.writerId, user.memberId))) return
    // Text or a picture that is already here keeps both fields from being overwritten. The model
    // and parameters below are restored either way.
    if (!text.value && attachments.value.length === 0) {
      text.value = String(draft.inputText ?? '')
      attachments.value = itemsOf(draft.pendingAttachments)
    }
    choice.selectedId = draft.selectedModelId || choice.selectedId
    choice.activeVendor = draft.activePlatform || choice.activeVendor
    choice.takeParams(draft.params ?? {})
  }

  async function attach(filePath: string, isHere: () => boolean) {
    try {
      const { data: url } = await uploadFile(filePath)
      // Asked after the upload, since the visit may have ended meanwhile.
      if (isHere()) attachments.value.push({ url, type: 'image', name: fileNameOf(filePath) || '图片' })
    } catch (error) {
      // The upload words its own failures for the profile photo.
      if (isHere() && page.isTop) toast(errorText(error, UPLOAD_FAILED).replace('头像', '图片'))
    }
  }

  /** `onChoosing` hears that nothing stands in the way, just before the phone's chooser opens. */
  async function chooseChatImages(onChoosing: () => void) {
    const limit = chatAttachmentLimit(choice.selected)
    if (limit === 0) return toast(imageUploadHint(choice.selected))
    if (requireChatLogin('请先登录后上传素材')) return
    // Only images count against the limit: with a limit of 4 and 3 images attached, the chooser
    // offers 1.
    const count = limit - attachments.value.filter(isImageAttachment).length
    if (count <= 0) return toast(`最多上传 ${limit} 张图片`)
    onChoosing()
    const isHere = visit()
    try {
      const chosen = await chooseImage({ count, sizeType: ['compressed', 'original'], sourceType: ['album', 'camera'] })
      // One upload at a time keeps the pictures in the order chosen. `attach` catches its own
      // failures, so one bad picture doesn't stop the rest.
      for (const path of chosen.tempFilePaths) if (isHere()) await attach(path, isHere)
    } catch (error) {
      if (!isCancellation(error)) toast(errorText(error, UPLOAD_FAILED))
    }
  }

  function clear() {
    text.value = ''
    // A new array, not an emptied one: a send still holds the old array and may put it back.
    attachments.value = []
  }

  // `reactive` unwraps the refs, so `draft.text` reads and writes the string itself.
  return reactive({ text, attachments, keep, requireChatLogin, restoreLoginDraft, chooseChatImages, clear })
}
