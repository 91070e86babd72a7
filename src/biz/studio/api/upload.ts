/*
 * Sends a local file to the backend and returns its stored address with a type label. The body
 * goes through JSON parsing, the grant check and the address search, in that order. Transport and
 * parse failures are toasted in `send` and thrown on, while a bad path or a refusal goes through
 * `complain`.
 */
import { KitError } from '@/kit/error'
import { showToast, whileLoading } from '@/kit/messages'
import { uploadFile } from '@/kit/upload'
import { fieldsOf } from '@/tamsel/helper/record'
import { sendWithToken } from '@/tamsel/request'
import { AI_API_BASE, aiHeaders, complain, isGranted, isUnanswered, NO_CONNECTION, wordsOf } from './client'

export const NO_FILE_ADDRESS = '上传失败：未返回文件地址'

/** The address in an upload's answer: a text, or a record that holds one. */
export function uploadedUrlOf(answer: unknown): string {
  if (typeof answer === 'string') return answer
  const outer = fieldsOf(answer)
  const held = outer.data ?? outer.url ?? outer.fileUrl ?? outer.path ?? outer.ossUrl
  if (typeof held === 'string') return held
  // `{ data: { fileUrl: 'u' } }` gets here with the inner record and yields 'u'; `||` also skips
  // empty texts.
  const { url, fileUrl, path, ossUrl } = fieldsOf(held)
  return String(url || fileUrl || path || ossUrl || '')
}

function uploadErrorText(failure: KitError) {
  // Tested first, so a missing file keeps its own words even if the failure also counts as
  // unanswered.
  if (failure.reason.includes('file not found')) return '文件不存在，请重新选择文件'
  if (isUnanswered(failure)) return NO_CONNECTION
  return failure.reason.includes('timeout') ? '上传超时，请重试' : failure.reason || '上传失败'
}

async function send(filePath: string) {
  const url = `${AI_API_BASE}/infra/file/upload`
  try {
    const { data } = await sendWithToken(token =>
      uploadFile({ url, filePath, name: 'file', header: { ...aiHeaders(token), Accept: '*/*' } }),
    )
    // An empty body is read as `{}`; malformed JSON throws into the catch below and gets the
    // general toast.
    return fieldsOf(JSON.parse(data || '{}'))
  } catch (failure) {
    showToast(failure instanceof KitError ? uploadErrorText(failure) : '服务器响应异常，请重试')
    throw failure
  }
}

export async function uploadAiFile(filePath: string, fileType = '文件') {
  if (!filePath) return complain('文件路径无效')
  const answer = await whileLoading('上传中...', () => send(filePath), { endsWithPage: true })
  if (!isGranted(answer)) return complain(wordsOf(answer, '上传失败'))
  const url = uploadedUrlOf(answer)
  // Granted but without an address: this error is thrown with no toast from here.
  if (!url) throw new Error(NO_FILE_ADDRESS)
  return { url, fileType }
}
