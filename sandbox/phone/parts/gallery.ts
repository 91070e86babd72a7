// The Android host's gallery and portrait camera. Both answer with copies in the app's cache.
import { PICTURE_HOST } from '../../backend/core/hosts'
import { pollJob, provideBridgeMethods, startJob } from '../bridge'
import { storeFile } from '../disk'
import { element, presentSheet } from '../sheet'
import { permissions } from './runtime'

const PHOTOS = {
  苹果: 'comments/apple-1a.webp',
  花束: 'comments/bouquet-1a.webp',
  蛋糕: 'comments/cake-1a.webp',
  相机: 'comments/camera-1a.webp',
  帐篷: 'comments/tent-1a.webp',
  小熊: 'comments/bear-1a.webp',
  茶壶: 'comments/teapot-1a.webp',
  绿植: 'comments/plant-1a.webp',
}
const PORTRAIT = 'avatars/fox.webp'

const addressOf = (photo: string) => `/__hosts/${PICTURE_HOST}/${photo}`

let copies = 0

export async function copyToCache(photo: string) {
  const bytes = await (await fetch(addressOf(photo))).blob()
  const name = `IMG_${++copies}.webp`
  return { path: storeFile(`_cache/${name}`, bytes), name, size: bytes.size, mimeType: bytes.type }
}

/** A tap ticks or unticks a photo. One tick too many drops the oldest. */
function photoGrid(count: number) {
  let ticked: string[] = []
  const tiles = Object.entries(PHOTOS).map(([alt, photo]) => {
    const picture = element(
      'img',
      'display: block; width: 100%; aspect-ratio: 1; object-fit: cover; border-radius: 8px',
    )
    const button = element('button', 'border-radius: 8px', Object.assign(picture, { src: addressOf(photo), alt }))
    button.onclick = () => {
      ticked = ticked.includes(photo) ? ticked.filter(other => other !== photo) : [...ticked, photo].slice(-count)
      for (const tile of tiles) {
        tile.button.ariaPressed = String(ticked.includes(tile.photo))
        tile.button.style.outline = ticked.includes(tile.photo) ? '3px solid #5ce1ff' : ''
      }
    }
    return { photo, button }
  })
  const style = 'display: grid; grid-template-columns: repeat(4, 1fr); gap: 8px'
  return { grid: element('div', style, ...tiles.map(tile => tile.button)), ticked: () => ticked }
}

async function pick(count: number) {
  if (permissions().albumAuthorized === 'denied') return { code: 'PERMISSION_DENIED', message: 'permission denied' }
  const { grid, ticked } = photoGrid(count)
  const isDone = await presentSheet({
    title: '相册',
    text: `最多选择 ${count} 张`,
    content: grid,
    choices: { 完成: true, 取消: false },
  })
  if (!isDone || !ticked().length) return { code: 'GALLERY_CANCELLED', message: '已取消' }
  return { ok: true, files: await Promise.all(ticked().map(copyToCache)) }
}

async function takePortrait() {
  const isTaken = await presentSheet({ title: '相机', choices: { 拍照: true, 取消: false } })
  return isTaken ? { ok: true, ...(await copyToCache(PORTRAIT)) } : { code: 'CAMERA_CANCELLED', message: '已取消' }
}

const startPick = (requestId: string, count = '1') => startJob(requestId, pick(Number(count)))

provideBridgeMethods({
  pickImages: startPick,
  pollPickedImages: pollJob,
  startPortraitGallery: startPick,
  pollPortraitGallery: pollJob,
  startPortraitCamera: requestId => startJob(requestId, takePortrait()),
  pollPortraitCamera: pollJob,
})
