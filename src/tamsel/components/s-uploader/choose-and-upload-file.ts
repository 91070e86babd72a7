// Files go straight from the phone to storage: a ticket from the backend, a PUT, and the file's registration.
import { isCancellation } from '@/kit/error'
import { readFile } from '@/kit/files'
import { type ChooseOptions, type ChosenFile, chooseImage, chooseMedia, type MediaType } from '@/kit/media'
import { putBytes } from '@/kit/upload'
import { createFile, getFilePresignedUrl, type UploadTicket } from '@/tamsel/api/infra/file'
import { errorText } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import { chooseMediaSource } from '@/tamsel/platform/media-source'
import { hasBridgeMethod, mayHaveBridge } from '@/tamsel/platform/native-host/bridge'
import { isBridgeUnavailable } from '@/tamsel/platform/native-host/errors'
import { pickPortraitImages, removeCachedImage } from '@/tamsel/platform/native-host/gallery'
import {
  clampImageCount,
  hasMediaSource,
  MEDIA_SOURCE_ALBUM,
  MEDIA_SOURCE_CAMERA,
  pickerErrorMessage,
} from '@/tamsel/platform/native-host/media-values'
import { type Answer, isSuccess } from '@/tamsel/request'

type LocalFile = Pick<ChosenFile, 'path' | 'name'> & Partial<ChosenFile>
type Chosen = { tempFiles?: LocalFile[] }
type MaybeLater<Value> = Value | Promise<Value>

export type UploadedFile = LocalFile & { url: string }

interface FileChoice extends ChooseOptions {
  type?: MediaType
}

interface UploadOptions {
  directory?: string
  /** Sees the choice before anything is sent, and may answer the files to send instead. */
  onChooseFile?: (chosen: Chosen) => MaybeLater<LocalFile[] | undefined>
  /** Of all the files together. */
  onUploadProgress?: (percent: number) => void
}

const HTTPS = /^https:\/\//i
const BAD_TICKET = '上传凭证格式错误'

async function chooseThroughHost(options: ChooseOptions) {
  const source = await chooseMediaSource(options.sourceType)
  const chooseInKit = () => chooseImage({ ...options, sourceType: [source] })
  if (source === MEDIA_SOURCE_CAMERA || !hasBridgeMethod('startPortraitGallery')) return chooseInKit()
  return pickPortraitImages({ count: clampImageCount(options.count) }).catch(error => {
    if (isBridgeUnavailable(error)) return chooseInKit()
    throw error
  })
}

/** The choice in an Android host's gallery. Null, at once, where there is none or the album is not asked for. */
export const chooseImageNative = (options: ChooseOptions) =>
  mayHaveBridge() && hasMediaSource(options.sourceType, MEDIA_SOURCE_ALBUM) ? chooseThroughHost(options) : null

/** Rejects with a cancellation, or with an error whose message is meant for the user. */
export async function chooseFiles({ type = 'image', count = 9, ...rest }: FileChoice = {}) {
  const options = { ...rest, count }
  try {
    if (type === 'video') return await chooseMedia({ ...options, mediaType: [type] })
    return await (chooseImageNative(options) ?? chooseImage(options))
  } catch (cause) {
    if (isCancellation(cause)) throw cause
    throw new Error(pickerErrorMessage({ message: cause instanceof Error ? cause.message : '' }), { cause })
  }
}

/** The backend gave no ticket. The request layer has told the user why, in better words than these. */
export class NoTicketError extends Error {}

/** Tells the user of a failed choice or upload, unless they have backed out or been told already. */
export function explainUploadFailure(error: unknown): undefined {
  // What is no error comes from the request layer, which has asked for a login.
  const isTold = !(error instanceof Error) || error instanceof NoTicketError
  if (!isTold && !isCancellation(error)) toast(errorText(error, '上传失败，请重试'))
}

function ticketOf(answer: Answer<UploadTicket>) {
  if (!isSuccess(answer)) throw new NoTicketError(BAD_TICKET)
  const ticket = answer.data
  if (!ticket || typeof ticket !== 'object') throw new Error(BAD_TICKET)
  if (!HTTPS.test(ticket.uploadUrl)) throw new Error('上传地址必须使用 HTTPS')
  if (!HTTPS.test(ticket.url)) throw new Error('文件地址必须使用 HTTPS')
  if (!ticket.configId || !ticket.path) throw new Error('上传凭证缺少文件标识')
  return ticket
}

const putError = (statusCode: number, cause?: unknown) =>
  new Error(`文件直传失败（${statusCode || '网络异常'}）`, { cause })

async function uploadOne(file: LocalFile, directory: string | undefined, onProgress: (percent: number) => void) {
  const { uploadUrl, configId, url, path } = ticketOf(await getFilePresignedUrl(file.name, directory))

  const bytes = await readFile(file.path).catch(cause => {
    throw new Error('当前图片文件不可读取，请重新选择', { cause })
  })
  const type = file.type || 'application/octet-stream'
  const size = file.size && file.size > 0 ? file.size : bytes.size
  if (!Number.isSafeInteger(size) || !bytes.size) throw new Error('图片文件大小无效')

  const sending = { url: uploadUrl, header: { 'Content-Type': type }, onProgress }
  const { statusCode } = await putBytes(bytes, sending).catch(cause => {
    throw putError(0, cause)
  })
  if (!(statusCode >= 200 && statusCode < 300)) throw putError(statusCode)

  await createFile({ configId, url, path, name: file.name, type, size })
  if (file.nativeCached) void removeCachedImage(file.path)
  return { ...file, url }
}

/** Sends all files at the same time. It rejects with the first failure; the other files go on. */
export async function uploadToPresignedUrl(
  choice: MaybeLater<Chosen>,
  { directory, onChooseFile, onUploadProgress }: UploadOptions = {},
): Promise<UploadedFile[]> {
  const chosen = await choice
  const files = (await onChooseFile?.(chosen)) ?? chosen.tempFiles ?? []
  const percents = files.map(() => 0)

  const reportFor = (index: number) => (percent: number) => {
    percents[index] = percent
    onUploadProgress?.(Math.round(percents.reduce((sum, each) => sum + each) / files.length))
  }

  return Promise.all(
    files.map((file, index) =>
      uploadOne(file, directory, reportFor(index)).catch(error => {
        console.error('上传失败：', error)
        throw error
      }),
    ),
  )
}

export const chooseAndUploadFile = (options: FileChoice & UploadOptions = {}) =>
  uploadToPresignedUrl(chooseFiles(options), options)
