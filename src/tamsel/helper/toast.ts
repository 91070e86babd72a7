import { setClipboardText } from '@/kit/clipboard'
import { showToast } from '@/kit/messages'

export const toast = (text: string) => showToast(text)

/** Copies the text and says how that went. */
export function copyText(text: string, successText = '复制成功', failureText = '复制失败') {
  return setClipboardText(text).then(
    () => toast(successText),
    () => toast(failureText),
  )
}
