// The Android host's own gallery and album.
import { KitError } from '@/kit/error'
import { removeFile, toHostFile } from '@/kit/files'
import { type ChosenMedia, chosenMedia, type MediaType } from '@/kit/media'
import { sleep } from '@/tamsel/helper/async'
import { textOf } from '@/tamsel/helper/text'
import { type BridgeMethod, callDirectBridge } from './bridge'
import { bridgeUnavailableError } from './errors'
import { clampImageCount, newMediaRequestId, toChosenFiles, wholeImageCount } from './media-values'
import { type HostResult, normalizeHostResult } from './result'

const POLL_MS = 150
const NOT_OPENED = '无法打开系统相册，请重试'

function pickError(result: HostResult | null) {
  const isCancelled = result?.code === 'GALLERY_CANCELLED'
  return Object.assign(new Error(textOf(result?.message) || '图片选择失败，请重试'), {
    code: result?.code,
    errMsg: isCancelled ? new KitError('chooseImage', 'cancel').errMsg : undefined,
  })
}

/** Without a limit: the user may browse for as long as they like. */
async function finishPick(started: HostResult | null, poll: BridgeMethod, requestId: string): Promise<ChosenMedia> {
  if (!started) throw bridgeUnavailableError(NOT_OPENED)
  if (!started.ok) throw new Error(textOf(started.message) || NOT_OPENED)

  let state = await callDirectBridge(poll, requestId)
  while (state?.found === true && !state.ready) {
    await sleep(POLL_MS)
    state = await callDirectBridge(poll, requestId)
  }
  if (state?.found !== true) throw new Error('相册结果通道不可用，请更新 App')

  const result = normalizeHostResult(state.result)
  const files = toChosenFiles(result)
  if (!files.length) throw pickError(result)
  return chosenMedia(files)
}

export async function pickImages({ count }: { count?: number } = {}) {
  const requestId = newMediaRequestId()
  const started = await callDirectBridge('pickImages', requestId, String(clampImageCount(count)))
  return finishPick(started, 'pollPickedImages', requestId)
}

export async function pickPortraitImages({ count }: { count?: number } = {}) {
  const requestId = newMediaRequestId('gallery-')
  const started =
    (await callDirectBridge('startPortraitGallery', requestId, String(wholeImageCount(count)))) ??
    // Older hosts know the method without a count only.
    (await callDirectBridge('startPortraitGallery', requestId))
  return finishPick(started, 'pollPortraitGallery', requestId)
}

/** Resolves the host's answer, to be read with `saveResultOf`. */
export async function saveToNativeGallery({ source, mediaType = 'image' }: { source: string; mediaType?: MediaType }) {
  const answer = await callDirectBridge('saveMediaToGallery', newMediaRequestId(), await toHostFile(source), mediaType)
  if (!answer) throw bridgeUnavailableError('保存通道不可用，请更新 App 后重试')
  return answer
}

/** Never rejects: a copy that stays behind is cleared with the system's cache. */
export async function removeCachedImage(path: string) {
  if (!path || (await callDirectBridge('deleteCachedImage', path))?.ok) return
  await removeFile(path).catch(error => console.warn('缓存回收失败：', error))
}
