// Sizes are in units, 750 to the screen's width.
import { clamp } from '@/tamsel/helper/number'

const GRID_WIDTH = 646
const GAP = 12
const HEIGHT_LIMITS = { 1: [360, 860], 2: [260, 480], 3: [200, 320] } as const

export const imageGridColumns = (count: number) => (count <= 1 ? 1 : count <= 4 ? 2 : 3)

/** `shape` is the picture's height over its width; it counts as square until it has loaded. */
export function resultImageHeight(count: number, shape = 1) {
  const columns = imageGridColumns(count)
  const [least, most] = HEIGHT_LIMITS[columns]
  const width = (GRID_WIDTH - GAP * (columns - 1)) / columns
  return clamp(Math.round(width * shape), least, most)
}
