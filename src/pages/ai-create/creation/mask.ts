// The mask says which part of a picture is to be removed: white there, black everywhere else.

import type { Size } from '@/kit/media/image-info'
import { type Box, exportStrokes, type Point, type Stroke } from '@/kit/strokes'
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

export const isStepFrom = (last: Point, next: Point) => Math.hypot(next.x - last.x, next.y - last.y) >= SHORTEST_STEP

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

export async function uploadMask(strokes: Stroke[], picture: Size, stage: Size) {
  const path = await exportStrokes(strokes, { ...maskFrame(picture, stage), colour: MASK_COLOUR, ground: '#000000' })
  if (!path) throw new Error('涂抹图片导出失败')
  return uploadAndRemove(path)
}
