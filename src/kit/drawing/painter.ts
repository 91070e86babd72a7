// Paints pictures, texts and QR codes into a picture file. Lengths are px from the top left corner.
import { localAddress } from '../address'
import { KitError } from '../error'
import { fetchBytes, holdFile } from '../files'
import { qrCodePath } from './qr-code'
import { wrapText } from './wrap-text'

/** Pixels per px, on every phone alike: the file is looked at, and scanned, on other screens. */
const SHARPNESS = 3
const PICTURE_TIMEOUT_MS = 15_000

export interface Lettering {
  fontSize: number
  /** The app's face for numbers, in place of the one for text. */
  isNumber?: boolean
}

interface Box {
  left: number
  top: number
  width: number
  height: number
}

export interface PaintedImage extends Box {
  type: 'image'
  /** It fills its box, and is cut where the shapes differ. */
  src: string
  borderRadius?: number
  /** Left out when it does not load; any other picture then fails the painting. */
  isOptional?: boolean
}

export interface PaintedText extends Lettering {
  type: 'text'
  text: string
  /** Where the text begins, or its middle when it is centred. */
  left: number
  top: number
  color: string
  textAlign?: 'left' | 'center'
  lineHeight?: number
  maxWidth?: number
  maxLines?: number
  isStruck?: boolean
}

export interface PaintedQrCode extends Box {
  type: 'qrcode'
  text: string
}

export type PaintedElement = PaintedImage | PaintedText | PaintedQrCode

export interface Painting {
  width: number
  /** It grows beyond this to hold its background and its lowest element. */
  minHeight: number
  /** Drawn at the full width, over white, which stays when it does not load. */
  background: string
  /** Later ones lie over earlier ones. */
  elements: PaintedElement[]
}

type Brush = CanvasRenderingContext2D

function newBrush(width = 1, height = 1) {
  const brush = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')
  if (!brush) throw new KitError('paint', 'no canvas')
  return brush
}

function fontOf({ fontSize, isNumber }: Lettering) {
  const family = getComputedStyle(document.documentElement).getPropertyValue(isNumber ? '--font-num' : '--font')
  return `${isNumber ? 600 : 400} ${fontSize}px ${family}`
}

/**
 * A canvas does not wait for a face: await this before measuring or painting numbers. A face that has failed once does so
 * until the app is loaded anew, so the next one in line is good enough.
 */
export const loadPainterFonts = () =>
  document.fonts
    .load(fontOf({ fontSize: 16, isNumber: true }), '0')
    .catch(error => console.warn('[Painter] The face for numbers is missing', error))

export function measureText(text: string, lettering: Lettering) {
  return Object.assign(newBrush(), { font: fontOf(lettering) }).measureText(text).width
}

async function loadPicture(src: string, isOptional = false) {
  const loading = new AbortController()
  const deadline = setTimeout(() => loading.abort(), PICTURE_TIMEOUT_MS)
  try {
    // Past the cache: a copy that an <img> left there may lack the header that lets us read it.
    const options: RequestInit = { cache: 'reload', signal: loading.signal }
    const load = async () => createImageBitmap(await fetchBytes(localAddress(src), options))
    return await load().catch(load)
  } catch (cause) {
    if (!isOptional) throw new KitError('paint', 'picture not loaded', { cause })
    console.warn('[Painter] A picture is left out', cause)
    return undefined
  } finally {
    clearTimeout(deadline)
  }
}

const lineHeightOf = ({ lineHeight, fontSize }: PaintedText) => lineHeight ?? fontSize * 1.2

const bottomOf = (element: PaintedElement) =>
  element.top + (element.type === 'text' ? lineHeightOf(element) * (element.maxLines ?? 1) : element.height)

const heightAt = (width: number, picture: ImageBitmap) => (width * picture.height) / picture.width

/** Below a background that is too short, its last row of pixels runs on. */
function drawBackground(brush: Brush, picture: ImageBitmap) {
  const { width, height } = brush.canvas
  const end = Math.floor(heightAt(width, picture))
  brush.drawImage(picture, 0, 0, width, end)
  if (end < height) brush.drawImage(picture, 0, picture.height - 1, picture.width, 1, 0, end, width, height - end)
}

function drawImage(brush: Brush, { left, top, width, height, borderRadius = 0 }: PaintedImage, picture: ImageBitmap) {
  const [right, bottom] = [left + width, top + height]
  brush.beginPath()
  brush.moveTo(left + borderRadius, top)
  brush.arcTo(right, top, right, bottom, borderRadius)
  brush.arcTo(right, bottom, left, bottom, borderRadius)
  brush.arcTo(left, bottom, left, top, borderRadius)
  brush.arcTo(left, top, right, top, borderRadius)
  brush.clip()

  const zoom = Math.max(width / picture.width, height / picture.height)
  brush.translate(left + width / 2, top + height / 2)
  brush.scale(zoom, zoom)
  brush.drawImage(picture, -picture.width / 2, -picture.height / 2)
}

function drawText(brush: Brush, element: PaintedText) {
  const { text, left, top, color, textAlign = 'left', maxWidth = Infinity, maxLines = 1, isStruck } = element
  Object.assign(brush, { font: fontOf(element), fillStyle: color, textBaseline: 'middle' })
  const widthOf = (line: string) => brush.measureText(line).width

  for (const [row, line] of wrapText(text, maxLines, line => widthOf(line) <= maxWidth).entries()) {
    const start = textAlign === 'center' ? left - widthOf(line) / 2 : left
    const middle = top + (row + 0.5) * lineHeightOf(element)
    brush.fillText(line, start, middle)
    if (isStruck) brush.fillRect(start, middle - 1, widthOf(line), 2 / SHARPNESS)
  }
}

function drawQrCode(brush: Brush, { text, left, top, width, height }: PaintedQrCode) {
  const { side, path } = qrCodePath(text)
  brush.translate(left, top)
  brush.scale(width / side, height / side)
  brush.fillStyle = '#fff'
  brush.fillRect(0, 0, side, side)
  brush.fillStyle = '#000'
  brush.fill(new Path2D(path))
}

function drawElement(brush: Brush, element: PaintedElement, picture?: ImageBitmap) {
  brush.save()
  if (element.type === 'text') drawText(brush, element)
  else if (element.type === 'qrcode') drawQrCode(brush, element)
  else if (picture) drawImage(brush, element, picture)
  brush.restore()
}

/** Resolves the path of a PNG file, which is the caller's to remove. */
export async function paint({ width, minHeight, background, elements }: Painting) {
  const [ground, ...pictures] = await Promise.all([
    loadPicture(background, true),
    ...elements.map(element => (element.type === 'image' ? loadPicture(element.src, element.isOptional) : undefined)),
  ])
  const height = Math.max(minHeight, ground ? heightAt(width, ground) : 0, ...elements.map(bottomOf))
  const brush = newBrush(Math.round(width * SHARPNESS), Math.round(height * SHARPNESS))

  Object.assign(brush, { fillStyle: '#fff', imageSmoothingQuality: 'high' })
  brush.fillRect(0, 0, brush.canvas.width, brush.canvas.height)
  if (ground) drawBackground(brush, ground)
  brush.scale(SHARPNESS, SHARPNESS)
  for (const [index, element] of elements.entries()) drawElement(brush, element, pictures[index])

  const bytes = await new Promise<Blob | null>(resolve => brush.canvas.toBlob(resolve))
  if (!bytes) throw new KitError('paint', 'out of memory')
  return holdFile(bytes, 'painting.png')
}
