import { setClipboardText } from '@/kit/clipboard'
import { toastError, toastSuccess } from './toast'

/** Copies the text and says how that went. */
export function copyText(text: string, successText = '复制成功', failureText = '复制失败') {
  return setClipboardText(text).then(
    () => toastSuccess(successText),
    () => toastError(failureText),
  )
}
