// Saves what the studio has made: pictures and videos into the phone's album, sounds through the browser.
import { openUrl } from '@/kit/device'
import { downloadFile } from '@/kit/download'
import { removeFile } from '@/kit/files'
import { saveImageToPhotosAlbum, saveVideoToPhotosAlbum } from '@/kit/media'
import { offerDownload } from '@/kit/media/album'
import { showToast, whileLoading } from '@/kit/messages'
import { currentPage } from '@/kit/pages'
import { copyText } from '@/tamsel/helper/copy'
import { unique } from '@/tamsel/helper/list'
import { fieldsOf } from '@/tamsel/helper/record'
import { isApp, platformName } from '@/tamsel/platform/name'
import { absoluteMediaUrl } from '@/tamsel/router/url'

type MediaKind = 'image' | 'video'

interface Telling {
  showLoading?: boolean
  showToast?: boolean
}

const NOTHING_TO_SAVE = '暂无可下载内容'
const ALBUM_CLOSED = '请打开相册权限后重试'
const DOWNLOAD_FAILED = '下载失败，请稍后重试'
const STILL_DOWNLOADING = '下载中，请稍候'

const isRefusal = (error: unknown) => /auth deny|auth denied|authorize/.test(String(fieldsOf(error).errMsg))

/** Files on their way. They go on when their page is left, and are not fetched twice. */
const underWay = new Set<string>()

/** From where the picture is drawn: a bare path would be asked of the app's own server, which answers with its page. */
async function download(url: string) {
  underWay.add(url)
  try {
    return (await downloadFile({ url: absoluteMediaUrl(url) })).tempFilePath
  } catch (error) {
    console.warn('[Media] 下载媒体失败', error)
    return undefined
  } finally {
    underWay.delete(url)
  }
}

const drop = (filePath: string) =>
  removeFile(filePath).catch(error => console.warn('[Media] A download stays behind', error))

async function putInAlbum(filePath: string, kind: MediaKind) {
  try {
    await (kind === 'video' ? saveVideoToPhotosAlbum : saveImageToPhotosAlbum)({ filePath })
    showToast('已保存到相册', { icon: 'success' })
    return ''
  } catch (error) {
    console.warn('[Media] 保存到相册失败', error)
    const fault = isRefusal(error) ? ALBUM_CLOSED : '保存失败，请稍后重试'
    showToast(fault)
    return fault
  } finally {
    void drop(filePath)
  }
}

/** Resolves why the file is not in the album, or an empty text. What the album says is shown whatever `showToast` is. */
async function save(url: string | undefined, kind: MediaKind, options: Telling) {
  function giveUp(fault: string) {
    if (options.showToast !== false) showToast(fault)
    return fault
  }

  if (!url) return giveUp(NOTHING_TO_SAVE)
  if (underWay.has(url)) return giveUp(STILL_DOWNLOADING)
  const filePath = await (options.showLoading === false
    ? download(url)
    : whileLoading('下载中...', () => download(url), { endsWithPage: true }))
  return filePath ? putInAlbum(filePath, kind) : giveUp(DOWNLOAD_FAILED)
}

/** Whether the file reached the album; it never rejects. */
export const saveMediaToAlbum = async (url: string | undefined, kind: MediaKind = 'image', options: Telling = {}) =>
  (await save(url, kind, options)) === ''

/** One after the other. A file that fails doesn't stop the rest, but an album that is closed is closed to them all. */
export async function saveMediaBatch(urls: (string | undefined)[], kind: MediaKind = 'image') {
  const files = unique(urls.filter(Boolean))
  if (files.length === 0) return showToast(NOTHING_TO_SAVE)
  if (files.some(url => url && underWay.has(url))) return showToast(STILL_DOWNLOADING)
  const page = currentPage()
  let saved = 0
  for (const [at, url] of files.entries()) {
    const saveNext = () => save(url, kind, { showLoading: false, showToast: false })
    // Whoever has left the page is not held up by the rest.
    const fault = await (currentPage() === page
      ? whileLoading(`保存中 ${at + 1}/${files.length}`, saveNext, { endsWithPage: true })
      : saveNext())
    if (fault === ALBUM_CLOSED) return
    if (!fault) saved++
  }
  const tally = saved === files.length ? '已全部保存' : `已保存 ${saved}/${files.length}`
  showToast(tally, { icon: saved > 0 ? 'success' : undefined })
}

/** No album takes a sound. A browser downloads it; the App leads to the phone's browser, which can do so too. */
export async function saveSound(url: string) {
  const address = absoluteMediaUrl(url)
  const copyLink = () => copyText(address, '链接已复制，请在浏览器中打开并下载')
  if (isApp()) return openUrl(address).catch(copyLink)
  // WeChat, its mini programs and the others let no file out.
  if (platformName() !== 'H5') return copyLink()

  if (underWay.has(url)) return showToast(STILL_DOWNLOADING)
  const filePath = await whileLoading('下载中...', () => download(url), { endsWithPage: true })
  if (!filePath) return showToast(DOWNLOAD_FAILED)
  await offerDownload(filePath, extension => `audio-${Date.now()}.${extension}`)
  void drop(filePath)
}
