import { KitError } from '../error'
import { holdFile } from '../files'
import { showToast } from '../messages'
import type { ChooseMediaOptions, ChosenFile, ChosenMedia } from './types'

const LARGE_PHOTO_BYTES = 1_000_000
const LONGEST_SIDE_PX = 2048
const JPEG_QUALITY = 0.85

export const chosenMedia = (tempFiles: ChosenFile[]): ChosenMedia => ({
  tempFilePaths: tempFiles.map(file => file.path),
  tempFiles,
})

/** As a file dialog wants them: [".png"] or ["image/*"]. */
const acceptedKinds = ({ extension, mediaType = ['image'] }: ChooseMediaOptions) =>
  extension?.length
    ? extension.map(ending => ending.toLowerCase().replace(/^\.?/, '.'))
    : mediaType.map(type => `${type}/*`)

/** A dialog takes the kinds as a hint only. SVG counts as a picture there, but it can hold a script. */
function isAccepted(file: File, accepted: string[]) {
  const name = file.name.toLowerCase()
  // Not every system knows the type of an iPhone's photos.
  const type = file.type || (/\.hei[cf]$/.test(name) ? 'image/heic' : '')
  if (type.includes('svg') || /\.svgz?$/.test(name)) return false
  return accepted.some(kind => (kind.startsWith('.') ? name.endsWith(kind) : type.startsWith(kind.replace('*', ''))))
}

/** Resolves no files when the user backs out. */
function askForFiles(accepted: string[], { count, sourceType }: ChooseMediaOptions) {
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', hidden: true, accept: accepted.join(), multiple: count !== 1 })
  if (sourceType?.length && !sourceType.includes('album')) input.setAttribute('capture', 'environment')
  // Safari forgets an input that is not in the document while its chooser is open.
  document.body.append(input)
  return new Promise<File[]>(resolve => {
    input.onchange = () => resolve([...(input.files ?? [])])
    input.oncancel = () => resolve([])
    // Older web views report no cancel. There, the next touch on the app tells that the chooser has gone.
    document.addEventListener('pointerdown', () => resolve([...(input.files ?? [])]), { capture: true, once: true })
    input.click()
  }).finally(() => input.remove())
}

/** Only photos are touched: screenshots and QR codes must stay sharp. What cannot be made smaller stays as it is. */
async function compress(file: File): Promise<Blob> {
  if (file.type !== 'image/jpeg' || file.size < LARGE_PHOTO_BYTES) return file
  try {
    const photo = await createImageBitmap(file)
    const scale = Math.min(1, LONGEST_SIDE_PX / Math.max(photo.width, photo.height))
    const canvas = document.createElement('canvas')
    Object.assign(canvas, { width: Math.round(photo.width * scale), height: Math.round(photo.height * scale) })
    const pen = canvas.getContext('2d')
    pen?.drawImage(photo, 0, 0, canvas.width, canvas.height)
    photo.close()
    const smaller = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, file.type, JPEG_QUALITY))
    return pen && smaller && smaller.size < file.size ? smaller : file
  } catch {
    return file
  }
}

/** The system's chooser, which a web view offers just as a browser does. A choice of nothing usable ends as a cancel. */
export async function chooseFiles(call: string, options: ChooseMediaOptions = {}) {
  const { count = 9, sizeType = ['original'] } = options
  const accepted = acceptedKinds(options)
  const given = await askForFiles(accepted, options)
  const usable = given.filter(file => isAccepted(file, accepted))
  if (usable.length < given.length) showToast('不支持该文件格式，请重新选择')
  const files = usable.slice(0, Math.max(1, count))
  if (!files.length) throw new KitError(call, 'cancel')

  const chosen: ChosenFile[] = []
  // One after another: nine decoded photos at once are more than a small phone can hold.
  for (const file of files) {
    const bytes = sizeType.includes('original') ? file : await compress(file)
    chosen.push({ path: holdFile(bytes, file.name), name: file.name, size: bytes.size, type: bytes.type })
  }
  return chosenMedia(chosen)
}
