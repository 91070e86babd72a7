import { whileLoading } from '@/kit/messages'
import { type Upload, uploadFile as uploadMultipart } from '@/kit/upload'
import { TENANT_ID } from '@/tamsel/config'
import { isRecord } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { getActiveApiBase } from '@/tamsel/platform/runtime-config'
import { type Id, type ResponseEnvelope, request, sendWithToken } from '@/tamsel/request'

/** Lets the app put one file straight into storage. */
export interface UploadTicket {
  uploadUrl: string
  /** Where the file can be read afterwards. */
  url: string
  configId: Id
  path: string
}

export interface FileRecord extends Omit<UploadTicket, 'uploadUrl'> {
  name: string
  type: string
  size: number
}

export const getFilePresignedUrl = (name: string, directory?: string) =>
  request<UploadTicket>({ url: '/infra/file/presigned-url', params: { name, directory } })

export const createFile = (data: FileRecord) => request<Id>({ url: '/infra/file/create', method: 'POST', data })

const UNREADABLE_ANSWER = '头像上传响应异常'

function parsedOrNothing(text: string): unknown {
  try {
    // Trimming takes a leading byte-order mark away too.
    return JSON.parse(text.trim())
  } catch {
    return undefined
  }
}

function uploadEnvelope(statusCode: number, text: string): ResponseEnvelope<string> {
  if (!(statusCode >= 200 && statusCode < 300)) throw new Error(`头像上传失败（HTTP ${statusCode || '未知'}）`)
  const body = parsedOrNothing(text)
  if (!isRecord(body)) throw new Error(UNREADABLE_ANSWER)
  const { code, data } = body
  const msg = textOf(body.msg)
  if (code !== 0) throw new Error(msg || '头像上传失败')
  if (typeof data !== 'string' || !data.trim()) throw new Error(UNREADABLE_ANSWER)
  return { ...body, code, msg, data }
}

async function upload(filePath: string, directory = '', onProgress?: Upload['onProgress']) {
  const send = (token: string) =>
    uploadMultipart({
      url: `${getActiveApiBase()}/infra/file/upload`,
      filePath,
      name: 'file',
      formData: { directory },
      header: { Accept: '*/*', 'tenant-id': TENANT_ID, Authorization: `Bearer ${token}` },
      onProgress,
    })
  const { statusCode, data } = await sendWithToken(send).catch(failure => {
    console.error('上传失败：', failure)
    throw failure
  })
  return uploadEnvelope(statusCode, data)
}

/**
 * Uploads a local file and resolves the envelope with its address in `data`. Of the request layer it takes only the
 * token: it toasts nothing, and every failure rejects.
 */
export const uploadFile = (...input: Parameters<typeof upload>) =>
  whileLoading('上传中', () => upload(...input), { endsWithPage: true })
