// The steps that pictures, video and sound have in common on their way into the form.
import { isCancellation } from '@/kit/error'
import { showActionSheet } from '@/kit/messages'
import { errorText } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import type { CreationLogin } from './use-creation-login'

export const LOGIN_TO_CHOOSE = '请先登录后选择素材'

/** Backing out of the phone's chooser is nothing to report, and neither is an upload that nobody waits for any more. */
export async function fromPhone(login: CreationLogin, chooseAndUpload: () => Promise<unknown>) {
  if (login.requireCreationLogin('请先登录后上传素材')) return
  const isWatched = login.watchesForm()
  try {
    await chooseAndUpload()
  } catch (error) {
    if (isWatched() && !isCancellation(error)) toast(errorText(error, '上传失败'))
  }
}

export async function chooseSource(login: CreationLogin, ways: { library(): unknown; phone(): Promise<unknown> }) {
  if (login.requireCreationLogin(LOGIN_TO_CHOOSE)) return
  const choice = await showActionSheet({ itemList: ['从素材库选择', '从本地上传'] }).catch(() => undefined)
  if (choice?.tapIndex === 0) ways.library()
  else if (choice) await fromPhone(login, ways.phone)
}
