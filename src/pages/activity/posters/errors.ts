/*
 * Defines the failures of saving posters and copying the invite link, and decides what the member
 * is told. Work elsewhere throws a `codedError`; the two report functions choose a toast, an offer
 * of the album settings or silence by its code.
 */
import { toast } from '@/tamsel/helper/toast'
import { offerAlbumSettings } from '@/tamsel/platform/album'

export type PosterErrorCode =
  | 'INVALID_POSTER_URL'
  | 'ALBUM_PERMISSION_DENIED'
  | 'POSTER_DOWNLOAD_FAILED'
  | 'APP_ALBUM_PERMISSION_DENIED'
  | 'APP_GALLERY_UNAVAILABLE'
  | 'APP_GALLERY_SAVE_FAILED'
  | 'USER_CANCELLED'
  | 'H5_DOWNLOAD_UNAVAILABLE'
  | 'POSTER_SAVE_DISPOSED'
  | 'INVALID_INVITE_URL'
  | 'INVITE_COPY_DISPOSED'

export interface PosterFailure {
  code?: PosterErrorCode
  /** The phone's own name for the failure, shown so that support can tell them apart. */
  errorCode?: string
  /** How far a save of all posters had come. */
  completedCount?: number
  totalCount?: number
}

const SAVE_FAILURE_TEXTS: Partial<Record<PosterErrorCode, string>> = {
  ALBUM_PERMISSION_DENIED: '未获得相册权限，无法保存海报',
  POSTER_DOWNLOAD_FAILED: '海报下载失败，请检查网络后重试',
  APP_GALLERY_UNAVAILABLE: '当前安装包不支持保存到相册，请更新 App',
  APP_GALLERY_SAVE_FAILED: '保存失败，请检查相册权限和存储空间后重试',
  H5_DOWNLOAD_UNAVAILABLE: '浏览器无法下载，请长按海报图片保存',
  USER_CANCELLED: '已取消保存',
}

/**
 * A real Error keeps its stack and can still be told apart by `code`.
 */
export const codedError = (code: PosterErrorCode, message: string, errorCode?: string): Error & PosterFailure =>
  Object.assign(new Error(message), { code, errorCode })

export function reportPosterSaveError(error: PosterFailure) {
  const { code, errorCode, completedCount } = error
  // The page is gone, so there is nobody to tell.
  if (code === 'POSTER_SAVE_DISPOSED') return
  if (code === 'APP_ALBUM_PERMISSION_DENIED') return void offerAlbumSettings()
  // A count of 0 falls through: if the first of several posters fails, its own cause is named.
  // After two saved, the toast says 2 instead.
  if (completedCount) return toast(`已保存 ${completedCount} 张，剩余海报保存失败，请稍后重试`)
  console.warn('[Posters] 邀请海报保存失败', error)
  // Codes without a text of their own, such as INVALID_POSTER_URL, get the general one.
  const text = (code && SAVE_FAILURE_TEXTS[code]) ?? '海报保存失败，请稍后重试'
  toast(errorCode ? `${text}（${errorCode}）` : text)
}

export function reportLinkCopyError({ code }: PosterFailure) {
  if (code === 'INVITE_COPY_DISPOSED') return
  toast(code === 'INVALID_INVITE_URL' ? '邀请链接暂不可用，请重新打开海报' : '复制失败，请稍后重试')
}
