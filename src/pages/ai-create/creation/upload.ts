import { NO_FILE_ADDRESS, uploadedUrlOf } from '@/biz/studio/api/upload'
import { downloadFile } from '@/kit/download'
import { removeFile } from '@/kit/files'
import { uploadFile } from '@/tamsel/api/infra/file'

export async function uploadCreationFile(path: string) {
  const url = uploadedUrlOf(await uploadFile(path))
  if (!url) throw new Error(NO_FILE_ADDRESS)
  return url
}

/** For a file that was made only to be uploaded. */
export const uploadAndRemove = (path: string) =>
  uploadCreationFile(path).finally(() =>
    removeFile(path).catch(error => console.warn('[AI Create] A file stays', error)),
  )

/** The AI backend knows a picture by its ending, which a shop's picture links often lack. */
export async function rehostReferenceImage(url: string) {
  if (!/^https?:/i.test(url) || /\.(png|jpe?g|gif|bmp|webp)([?#]|$)/i.test(url)) return url
  const { tempFilePath } = await downloadFile({ url })
  if (!tempFilePath) throw new Error('参考图下载失败')
  return uploadAndRemove(tempFilePath)
}
