// The steps of saving a poster, as each platform takes them.
import { downloadFile } from '@/kit/download'
import { removeFile, USER_DATA_PATH } from '@/kit/files'
import { hostFiles } from '@/kit/host/files'
import { abortPackageDownload, downloadPackage, hasNativeDownloader } from '@/kit/host/installer'
import { ownMediaCalls, saveImageToPhotosAlbum } from '@/kit/media'
import { offerDownload } from '@/kit/media/album'
import { fieldsOf } from '@/tamsel/helper/record'
import { firstPresentText } from '@/tamsel/helper/text'
import { requestAlbumPermission, saveFileToAlbum, speaksOfPermission } from '@/tamsel/platform/album'
import type { PlatformKind } from '@/tamsel/platform/name'
import { removeCachedImage } from '@/tamsel/platform/native-host/gallery'
import { UNEXPLAINED_SAVE_FAILURE } from '@/tamsel/platform/native-host/media-values'
import { codedError } from './errors'

const BROWSER_FILE_NAME = 'merrowin-invite-poster.png'
const NATIVE_DOWNLOAD = { retries: 2, retryIntervalMs: 3000, timeoutMs: 120_000 }

export type PosterAdapter = ReturnType<typeof createPosterAdapter>

/**
 * Errors may carry their reason as `message` or as `errMsg`; the first with text is used, and
 * without either the reason is empty.
 */
const reasonOf = (error: unknown) => firstPresentText(fieldsOf(error).message, fieldsOf(error).errMsg)

const isCancelled = (error: unknown) => /cancel/i.test(reasonOf(error))

/** Our own words for a failure without a reason mention the permission too, but only as a guess. */
const isPermissionError = (error: unknown) =>
  !isCancelled(error) && reasonOf(error) !== UNEXPLAINED_SAVE_FAILURE && speaksOfPermission(reasonOf(error))

const platformCodeOf = (error: unknown) => firstPresentText(fieldsOf(error).errCode, fieldsOf(error).code)

/**
 * Downloads through the app's own downloader, with retries, into a file of its own. The time in
 * the name keeps one download from writing over another.
 */
async function downloadNatively(url: string, signal: AbortSignal) {
  const target = `${USER_DATA_PATH}/invite-posters/invite-poster-${Date.now()}.png`
  // The downloader is given no signal; it is told by the target path which download to stop.
  signal.addEventListener('abort', () => abortPackageDownload(target))
  const { statusCode, path } = await downloadPackage({ url, path: target, ...NATIVE_DOWNLOAD }, () => {})
  // 206 is the status of a partial response, as a resumed download gets it, and counts as success.
  // A status of 0 falls through and is worded as a network fault.
  if (path && (statusCode === 200 || statusCode === 206)) return path
  throw codedError('POSTER_DOWNLOAD_FAILED', `海报下载失败（${statusCode || '网络异常'}）`)
}

async function downloadInPage(url: string, signal: AbortSignal) {
  // Whatever went wrong, the caller gets the one download code, with the original reason where
  // there is one.
  const { tempFilePath } = await downloadFile({ url, signal }).catch(error => {
    throw codedError('POSTER_DOWNLOAD_FAILED', reasonOf(error) || '海报下载失败')
  })
  if (!tempFilePath) throw codedError('POSTER_DOWNLOAD_FAILED', '海报下载响应无效')
  return tempFilePath
}

/**
 * Makes one failure out of two refusals. Words and code come from the second gallery, then from
 * the first, then from a default: a second error of 'disk full' without a code becomes
 * APP_GALLERY_SAVE_FAILED with GALLERY_SAVE_FAILED.
 */
function galleryFailure(error: unknown, first: unknown) {
  const message = reasonOf(error) || reasonOf(first) || '保存失败'
  const errorCode = platformCodeOf(error) || platformCodeOf(first) || 'GALLERY_SAVE_FAILED'
  // Cancelling goes before permission, so a member who changed their mind is not sent to the
  // settings.
  if (isCancelled({ message })) return codedError('USER_CANCELLED', message, errorCode)
  // Either refusal is enough: the first may name the permission while the second gives no useful
  // reason.
  const isDenied = [error, first].some(isPermissionError)
  return codedError(isDenied ? 'APP_ALBUM_PERMISSION_DENIED' : 'APP_GALLERY_SAVE_FAILED', message, errorCode)
}

/** After a first failure the container's own gallery is tried, where there is one. */
async function saveToGallery(filePath: string, first: unknown) {
  if (!hostFiles()) {
    const code = isPermissionError(first) ? 'APP_ALBUM_PERMISSION_DENIED' : 'APP_GALLERY_UNAVAILABLE'
    throw codedError(
      code,
      reasonOf(first) || '当前安装包缺少系统相册能力',
      platformCodeOf(first) || 'GALLERY_UNAVAILABLE',
    )
  }
  await ownMediaCalls.saveImageToPhotosAlbum({ filePath }).catch(error => {
    throw galleryFailure(error, first)
  })
}

export function createPosterAdapter(platform: PlatformKind) {
  // There is room for one download only. A second would take the place of the first, which
  // `dispose` could then no longer stop; the saver's single flight prevents that.
  let running: AbortController | undefined

  async function download(url: string) {
    running = new AbortController()
    // An app whose shell has no downloader takes the same way as the other platforms.
    const isNative = platform === 'app' && hasNativeDownloader()
    try {
      return await (isNative ? downloadNatively : downloadInPage)(url, running.signal)
    } finally {
      // Cleared on failure as well, so a later `dispose` does not abort a download that is over.
      running = undefined
    }
  }

  /** The picture is fetched first: a link to another site would only be shown, and could not tell of a failure. */
  async function downloadInBrowser(url: string) {
    const path = await download(url)
    try {
      await offerDownload(path, () => BROWSER_FILE_NAME)
    } catch {
      throw codedError('H5_DOWNLOAD_UNAVAILABLE', '浏览器下载不可用')
    } finally {
      // The temporary file goes whether or not the browser accepted the download.
      await removeFile(path)
    }
  }

  return {
    download,
    downloadInBrowser,
    // The first error is handed on, because it may hold the only useful reason if the second
    // gallery refuses too.
    saveInApp: (path: string) => saveFileToAlbum(path).catch(first => saveToGallery(path, first)),
    requestMiniAlbumPermission: () => requestAlbumPermission('允许访问相册后，将继续保存本次邀请海报'),
    saveInMiniProgram: (filePath: string) => saveImageToPhotosAlbum({ filePath }),
    cleanup: removeCachedImage,
    dispose: () => running?.abort(),
  }
}
