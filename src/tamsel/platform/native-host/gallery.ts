// The Android host's own gallery and album.
import { KitError } from '@/kit/error'
import { removeFile, toHostFile } from '@/kit/files'
import { type ChosenMedia, chosenMedia, type MediaType } from '@/kit/media'
import { sleep } from '@/tamsel/helper/async'
import { textOf } from '@/tamsel/helper/text'
import { callDirectBridge } from './bridge'
import { bridgeUnavailableError } from './errors'
import { clampImageCount, newMediaRequestId, toChosenFiles, wholeImageCount } from './media-values'
import { type HostResult, normalizeHostResult } from './result'

const POLL_MS = 150

/** What the user is told when a screen of the host does not open, or its result cannot be asked for. */
export interface MediaJob {
  notOpened: string
  noChannel: string
}

const GALLERY: MediaJob = { notOpened: '无法打开系统相册，请重试', noChannel: '相册结果通道不可用，请更新 App' }

function pickError(result: HostResult | null) {
  const isCancelled = result?.code === 'GALLERY_CANCELLED'
  return Object.assign(new Error(textOf(result?.message) || '图片选择失败，请重试'), {
    code: result?.code,
    errMsg: isCancelled ? new KitError('chooseImage', 'cancel').errMsg : undefined,
  })
}

/** Without a limit: the user may take as long as they like. */
export async function resultOfJob(job: MediaJob, started: HostResult | null, poll: () => Promise<HostResult | null>) {
  if (!started) throw bridgeUnavailableError(job.notOpened)
  if (!started.ok) throw new Error(textOf(started.message) || job.notOpened)

  let state = await poll()
  while (state?.found === true && !state.ready) {
    await sleep(POLL_MS)
    state = await poll()
  }
  if (state?.found !== true) throw new Error(job.noChannel)
  return normalizeHostResult(state.result)
}

async function finishPick(
  started: HostResult | null,
  poll: 'pollPickedImages' | 'pollPortraitGallery',
  requestId: string,
): Promise<ChosenMedia> {
  const result = await resultOfJob(GALLERY, started, () => callDirectBridge(poll, requestId))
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
