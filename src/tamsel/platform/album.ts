// Saves posters and QR codes to the album, and tells the user how that went.

import { isWebAddress } from '@/kit/address'
import { downloadFile } from '@/kit/download'
import { readFile, removeFile, writeTempFile } from '@/kit/files'
import { openSetting, requestScope } from '@/kit/host/mini-program'
import { openAppSettings } from '@/kit/host/permissions'
import { ownMediaCalls } from '@/kit/media'
import { showModal } from '@/kit/messages'
import { within } from '@/tamsel/helper/async'
import { toast } from '@/tamsel/helper/toast'
import { isApp, isBrowser, isMiniProgram } from './name'
import { hasBridgeMethod } from './native-host/bridge'
import { saveToNativeGallery } from './native-host/gallery'
import { saveResultOf, UNEXPLAINED_SAVE_FAILURE } from './native-host/media-values'

/** A picture's address or data URL, or a local file. */
type AlbumInput = { url: string } | { filePath: string }

interface AlbumTexts {
  /** False says nothing. */
  successText?: string | false
  failureText?: string
}

class DownloadError extends Error {
  readonly code = 'IMAGE_DOWNLOAD_FAILED'
}

class PermissionError extends Error {
  readonly code = 'ALBUM_PERMISSION_DENIED'
}

const ALBUM_SCOPE = 'scope.writePhotosAlbum'

/** A mini program asks only once. After a refusal the way leads through its settings. */
export async function requestAlbumPermission(content = '请在系统设置中允许保存图片到相册，然后返回重试。') {
  if (await requestScope(ALBUM_SCOPE)) return true
  const { confirm } = await showModal({ title: '需要相册权限', content, confirmText: '去设置' })
  return confirm && (await openSetting())[ALBUM_SCOPE] === true
}

async function prepareAlbumFile(url: string) {
  try {
    // The app's own server would answer it with the app's own page.
    if (!url) throw new Error('no address')
    if (!isWebAddress(url)) return await writeTempFile(await readFile(url))
    const { statusCode, tempFilePath } = await downloadFile({ url })
    if (!tempFilePath) throw new Error(`HTTP ${statusCode}`)
    return tempFilePath
  } catch (cause) {
    throw new DownloadError('图片下载失败', { cause })
  }
}

/** When the host's gallery refuses, that is final. Only when it does not answer is the kit's own save tried. */
export async function saveFileToAlbum(filePath: string) {
  const answer =
    hasBridgeMethod('saveMediaToGallery') && (await saveToNativeGallery({ source: filePath }).catch(() => null))
  if (!answer) return ownMediaCalls.saveImageToPhotosAlbum({ filePath })
  const result = saveResultOf(answer)
  if (!result.ok) throw new Error(result.message)
}

const pictureOf = (input: AlbumInput) => ('filePath' in input ? input.filePath : input.url)

async function save(input: AlbumInput) {
  if (isMiniProgram() && !(await requestAlbumPermission())) throw new PermissionError('未获得相册权限')
  if ('filePath' in input) return saveFileToAlbum(input.filePath)
  const path = await prepareAlbumFile(input.url)
  await saveFileToAlbum(path).finally(() => removeFile(path).catch(() => {}))
}

const PATIENCE_MS = 10_000

const saving = new Map<string, Promise<void>>()

/**
 * One save at a time: the same picture shares the save that is under way, another one waits its turn. A save that takes
 * long is not given up, for the phone may be asking the user for the album. But the host may also never answer, so from
 * then on nobody waits for it, and a further tap saves anew.
 */
function saveInTurn(input: AlbumInput) {
  const picture = pictureOf(input)
  const shared = saving.get(picture)
  if (shared) return shared

  const stepAside = () => saving.get(picture) === turn && saving.delete(picture)
  const turn = within(PATIENCE_MS, Promise.allSettled(saving.values()), []).then(async () => {
    const overdue = setTimeout(() => {
      stepAside()
      toast('图片仍在保存，请稍候')
    }, PATIENCE_MS)
    await save(input).finally(() => {
      clearTimeout(overdue)
      stepAside()
    })
  })
  saving.set(picture, turn)
  return turn
}

export async function offerAlbumSettings() {
  const { confirm } = await showModal({
    title: '无法保存到相册',
    content: '请在系统设置中允许Voltara访问照片和视频，然后返回重试。',
    confirmText: '前往设置',
  })
  if (confirm) openAppSettings()
}

export const speaksOfPermission = (reason: string) => /permission|authorize|权限|授权/i.test(reason)

function explainFailure(error: unknown, failureText = UNEXPLAINED_SAVE_FAILURE) {
  const reason = error instanceof Error ? error.message : ''
  if (error instanceof PermissionError) toast('未获得相册权限，未保存图片')
  // A browser shows pictures of other sites whose bytes it doesn't give to the app.
  else if (error instanceof DownloadError) toast(isBrowser() ? '请长按图片保存' : '图片下载失败，请检查网络')
  else if (/cancel|已取消/i.test(reason)) toast('已取消保存')
  else if (isApp() && speaksOfPermission(reason)) void offerAlbumSettings()
  else toast(failureText)
}

/** Resolves whether the picture was saved; it never rejects. */
export async function saveImageToAlbum(input: string | AlbumInput, texts: AlbumTexts = {}) {
  const { successText = '保存成功', failureText } = texts
  try {
    await saveInTurn(typeof input === 'string' ? { url: input } : input)
    if (successText) toast(successText)
    return true
  } catch (error) {
    console.warn('[Album] The picture was not saved', error)
    explainFailure(error, failureText)
    return false
  }
}
