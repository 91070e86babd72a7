// Downloads pictures and videos into the phone's album.
import { downloadFile } from '@/kit/download'
import { removeFile } from '@/kit/files'
import { saveImageToPhotosAlbum, saveVideoToPhotosAlbum } from '@/kit/media'
import { showToast, whileLoading } from '@/kit/messages'
import { unique } from '@/tamsel/helper/list'
import { fieldsOf } from '@/tamsel/helper/record'
import { absoluteMediaUrl } from '@/tamsel/router/url'

type MediaKind = 'image' | 'video'

const NOTHING_TO_SAVE = '暂无可下载内容'

const isRefusal = (error: unknown) => /auth deny|auth denied|authorize/.test(String(fieldsOf(error).errMsg))

/** From where the picture is drawn: a bare path would be asked of the app's own server, which answers with its page. */
async function download(url: string) {
  try {
    return (await downloadFile({ url: absoluteMediaUrl(url) })).tempFilePath
  } catch (error) {
    console.warn('[Media] 下载媒体失败', error)
    return undefined
  }
}

async function putInAlbum(filePath: string, kind: MediaKind) {
  try {
    await (kind === 'video' ? saveVideoToPhotosAlbum : saveImageToPhotosAlbum)({ filePath })
    showToast('已保存到相册', { icon: 'success' })
    return true
  } catch (error) {
    console.warn('[Media] 保存到相册失败', error)
    showToast(isRefusal(error) ? '请打开相册权限后重试' : '保存失败，请稍后重试')
    return false
  } finally {
    removeFile(filePath).catch(error => console.warn('[Media] A download stays behind', error))
  }
}

/** Whether the file reached the album; it never rejects. What the album says is shown whatever `showToast` is. */
export async function saveMediaToAlbum(
  url: string | undefined,
  kind: MediaKind = 'image',
  options: { showLoading?: boolean; showToast?: boolean } = {},
) {
  function giveUp(words: string) {
    if (options.showToast !== false) showToast(words)
    return false
  }

  if (!url) return giveUp(NOTHING_TO_SAVE)
  const filePath = await (options.showLoading === false
    ? download(url)
    : whileLoading('下载中...', () => download(url)))
  return filePath ? putInAlbum(filePath, kind) : giveUp('下载失败，请稍后重试')
}

/** One after the other; a file that fails doesn't stop the rest. */
export async function saveMediaBatch(urls: (string | undefined)[], kind: MediaKind = 'image') {
  const files = unique(urls.filter(Boolean))
  if (files.length === 0) return showToast(NOTHING_TO_SAVE)
  let saved = 0
  for (const [at, url] of files.entries()) {
    const save = () => saveMediaToAlbum(url, kind, { showLoading: false, showToast: false })
    if (await whileLoading(`保存中 ${at + 1}/${files.length}`, save)) saved++
  }
  const tally = saved === files.length ? '已全部保存' : `已保存 ${saved}/${files.length}`
  showToast(tally, { icon: saved > 0 ? 'success' : undefined })
}
