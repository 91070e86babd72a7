import { setClipboardText } from '@/kit/clipboard'
import { showToast } from '@/kit/messages'

export const toast = (text: string) => showToast(text)

export const toastSuccess = (text: string) => showToast(text, { icon: 'success' })

export const toastError = (text: string) => showToast(text, { icon: 'error' })

/** Copies the text and says how that went. */
export function copyText(text: string, successText = '复制成功', failureText = '复制失败') {
  return setClipboardText(text).then(
    () => toastSuccess(successText),
    () => toastError(failureText),
  )
}
