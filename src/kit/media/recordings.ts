// Choosing one sound or one video. Both reject like the other choosers.
import { localAddress } from '../address'
import { KitError } from '../error'
import { removeFile } from '../files'
import { showToast } from '../messages'
import { chooseMedia } from '.'
import { chooseFiles } from './chooser'
import type { ChosenFile } from './types'

const METADATA_WAIT_MS = 5000

export async function chooseAudio() {
  const { tempFiles } = await chooseFiles('chooseAudio', { count: 1, extension: ['mp3', 'wav', 'm4a'] })
  return tempFiles[0] as ChosenFile
}

/** In whole seconds; 0 for a video that this web view cannot read, which a server may well be able to. */
function lengthOf(path: string) {
  const video = Object.assign(document.createElement('video'), { preload: 'metadata', src: localAddress(path) })
  return new Promise<number>(resolve => {
    video.onloadedmetadata = () => resolve(Number.isFinite(video.duration) ? Math.round(video.duration) : 0)
    video.onerror = () => resolve(0)
    setTimeout(resolve, METADATA_WAIT_MS, 0)
  }).finally(() => {
    video.removeAttribute('src')
    video.load()
  })
}

/** A system's chooser knows no limit, so a longer video is turned down here, and the choice ends as a cancel. */
export async function chooseVideo({ maxDuration }: { maxDuration: number }) {
  const { tempFiles } = await chooseMedia({ count: 1, mediaType: ['video'], sizeType: ['compressed'] })
  const file = tempFiles[0] as ChosenFile
  if ((await lengthOf(file.path)) <= maxDuration) return file
  showToast(`视频时长不能超过${maxDuration}秒`)
  await removeFile(file.path)
  throw new KitError('chooseVideo', 'cancel')
}
