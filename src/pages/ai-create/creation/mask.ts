// The mask says which part of a picture is to be removed: white there, black everywhere else.

import { type Box, exportStrokes, type Point, type Stroke } from '@/kit/drawing/strokes'
import type { Size } from '@/kit/media/image-info'
import { range } from '@/tamsel/helper/list'
import { clamp } from '@/tamsel/helper/number'
import { uploadAndRemove } from './upload'

export const MASK_BRUSHES = [
  { label: '细笔', width: 18 },
  { label: '中笔', width: 30 },
  { label: '粗笔', width: 46 },
]

export const MASK_COLOUR = '#ffffff'
export const UNKNOWN_SIZE: Size = { width: 0, height: 0 }

const STAGE = { width: 690, lowest: 360, highest: 820 }
const SHORTEST_STEP = 2

/** In units. A picture that is flatter or taller than the stage can be stands inside it, between margins. */
export const maskStageHeight = ({ width, height }: Size) =>
  Math.round(clamp((STAGE.width * (height || 1)) / (width || 1), STAGE.lowest, STAGE.highest))

/** A finger that leaves the stage paints along its border. */
export const onStage = ({ x, y }: Point, stage: Size) => ({ x: clamp(x, 0, stage.width), y: clamp(y, 0, stage.height) })

const distance = (one: Point, other: Point) => Math.hypot(other.x - one.x, other.y - one.y)

export const isStepFrom = (last: Point, next: Point) => distance(last, next) >= SHORTEST_STEP

/** The part of the stage that the mask shows, and its pixels: the picture's own, without the margins beside it. */
export function maskFrame(picture: Size, stage: Size): { view: Box; pixels: Size } {
  if (!picture.width || !picture.height) {
    const pixels = { width: Math.round(stage.width * 2) || 1024, height: Math.round(stage.height * 2) || 1024 }
    return { view: { x: 0, y: 0, ...stage }, pixels }
  }
  const scale = Math.min(stage.width / picture.width, stage.height / picture.height)
  const [width, height] = [picture.width * scale, picture.height * scale]
  return { view: { x: (stage.width - width) / 2, y: (stage.height - height) / 2, width, height }, pixels: picture }
}

const nearestIn = ({ x, y, width, height }: Box, point: Point) => ({
  x: clamp(point.x, x, x + width),
  y: clamp(point.y, y, y + height),
})

/** Looks between the points too: a quick finger can leave none on a narrow picture that it crosses. */
function reaches(view: Box, { brushSize, points }: Stroke) {
  return points.some((to, at) => {
    const from = points[at - 1] ?? to
    const steps = Math.ceil(distance(from, to) / SHORTEST_STEP)
    return range(0, steps).some(step => {
      const share = steps && step / steps
      const point = { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share }
      return distance(point, nearestIn(view, point)) < brushSize / 2
    })
  })
}

/** Strokes that lie wholly in the margins are none: the mask would be black. */
export function maskOf(strokes: Stroke[], picture: Size, stage: Size) {
  const frame = maskFrame(picture, stage)
  return { ...frame, strokes: strokes.filter(stroke => reaches(frame.view, stroke)) }
}

export async function uploadMask({ strokes, view, pixels }: ReturnType<typeof maskOf>) {
  const draw = (pixels: Size) => exportStrokes(strokes, { view, pixels, colour: MASK_COLOUR, ground: '#000000' })
  const half = { width: Math.round(pixels.width / 2), height: Math.round(pixels.height / 2) }
  // An iPhone's canvas holds no more than 16 megapixels, and many of its own photos have more.
  const path = (await draw(pixels)) ?? (await draw(half))
  if (!path) throw new Error('涂抹图片导出失败')
  return uploadAndRemove(path)
}
