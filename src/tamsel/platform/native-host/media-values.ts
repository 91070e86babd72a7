// What goes to the host's gallery and album, and what their answers mean.
import { fileNameOf } from '@/kit/files'
import type { ChosenFile, MediaSource } from '@/kit/media'
import { randomText } from '@/tamsel/helper/id'
import { isRecord } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import type { HostResult } from './result'

const MOST_IMAGES = 9
const NO_ALBUM_PERMISSION = '未获得相册权限，请在系统设置中允许后重试'

export const MEDIA_SOURCE_ALBUM = 'album'
export const MEDIA_SOURCE_CAMERA = 'camera'

/** Naming no source allows both. */
export function normalizeMediaSources(value?: string | string[]) {
  const sources = [value]
    .flat()
    .map(source => textOf(source).toLowerCase())
    .filter(Boolean)
  return sources.length ? sources : [MEDIA_SOURCE_ALBUM, MEDIA_SOURCE_CAMERA]
}

export const hasMediaSource = (sources: string | string[] | undefined, source: MediaSource) =>
  normalizeMediaSources(sources).includes(source)

export const allowsAlbumAndCamera = (sources?: string | string[]) =>
  hasMediaSource(sources, MEDIA_SOURCE_ALBUM) && hasMediaSource(sources, MEDIA_SOURCE_CAMERA)

export const wholeImageCount = (count = 1) => (Number.isFinite(count) && count >= 1 ? Math.floor(count) : 1)

export const clampImageCount = (count?: number) => Math.min(wholeImageCount(count), MOST_IMAGES)

export const newMediaRequestId = (prefix = 'media-') => `${prefix}${Date.now()}-${randomText(8)}`

function chosenFilesAmong(records: unknown[]): ChosenFile[] {
  return records.filter(isRecord).flatMap(record => {
    const path = textOf(record.path)
    const name = textOf(record.name) || fileNameOf(path)
    return path
      ? [{ path, name, size: Number(record.size) || 0, type: textOf(record.mimeType), nativeCached: true }]
      : []
  })
}

/** A pick lists its files, or is the one file itself. */
export function toChosenFiles(result: HostResult | null) {
  const listed = chosenFilesAmong(Array.isArray(result?.files) ? result.files : [])
  return listed.length ? listed : chosenFilesAmong([result])
}

const firstText = (error: unknown, fields: string[]) =>
  (isRecord(error) && fields.map(field => textOf(error[field])).find(Boolean)) || ''

export function nativeMediaMessage(error: unknown, fallback = '操作失败，请重试') {
  const text = firstText(error, ['message', 'errMsg', 'code'])
  if (/cancel/i.test(text)) return '已取消'
  if (/permission|not granted|unauthorized/i.test(text)) return NO_ALBUM_PERMISSION
  return !text || /unsupported|not supported/i.test(text) ? fallback : text
}

export function pickerErrorMessage(error: unknown) {
  const text = firstText(error, ['errMsg', 'message'])
  if (/no permission|not granted|permission denied|unauthorized/i.test(text)) return NO_ALBUM_PERMISSION
  return text || '选择图片失败，请重试'
}

export const UNEXPLAINED_SAVE_FAILURE = '保存失败，请检查相册权限和存储空间'

export type SaveResult = { ok: true; path: string } | { ok: false; message: string }

export function saveResultOf(answer: HostResult): SaveResult {
  if (answer.ok !== true) return { ok: false, message: nativeMediaMessage(answer, UNEXPLAINED_SAVE_FAILURE) }
  const path = firstText(answer, ['path', 'uri'])
  return path ? { ok: true, path } : { ok: false, message: '已保存但未返回相册路径，请到相册确认' }
}
