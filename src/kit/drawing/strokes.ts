// What a finger has painted, on a canvas or into a file.
import { holdFile } from '../files'
import type { Size } from '../media/image-info'

export interface Point {
  x: number
  y: number
}

export interface Stroke {
  brushSize: number
  points: Point[]
}

export type Box = Point & Size

/** Empties the canvas, gives it this many pixels and lets it show the `view`. Strokes are drawn in the view's lengths. */
export function prepareCanvas(canvas: HTMLCanvasElement, pixels: Size, view: Box, colour: string) {
  const pen = Object.assign(canvas, pixels).getContext('2d')
  pen?.scale(pixels.width / view.width, pixels.height / view.height)
  pen?.translate(-view.x, -view.y)
  return pen && Object.assign(pen, { strokeStyle: colour, lineCap: 'round', lineJoin: 'round' } as const)
}

export function drawStroke(pen: CanvasRenderingContext2D, { brushSize, points: [start, ...rest] }: Stroke) {
  if (!start) return
  pen.lineWidth = brushSize
  pen.beginPath()
  pen.moveTo(start.x, start.y)
  // A line without length is not drawn at all; a tiny one is a dot.
  for (const { x, y } of rest.length > 0 ? rest : [{ x: start.x + 0.1, y: start.y + 0.1 }]) pen.lineTo(x, y)
  pen.stroke()
}

interface StrokeExport {
  view: Box
  pixels: Size
  colour: string
  ground: string
}

/** The path of a PNG file, which is the caller's to remove; nothing when the phone cannot hold a picture this large. */
export async function exportStrokes(strokes: Stroke[], { view, pixels, colour, ground }: StrokeExport) {
  const canvas = document.createElement('canvas')
  const pen = prepareCanvas(canvas, pixels, view, colour)
  if (!pen) return undefined
  pen.fillStyle = ground
  pen.fillRect(view.x - 1, view.y - 1, view.width + 2, view.height + 2)
  for (const stroke of strokes) drawStroke(pen, stroke)
  const bytes = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve))
  return bytes ? holdFile(bytes, 'strokes.png') : undefined
}
