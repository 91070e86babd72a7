import type { MovieSeat } from '@/tamsel/api/movie'
import { clamp } from '@/tamsel/helper/number'

/** In px: the room beside, above and below the seats. */
const MARGIN = { side: 22, top: 108, bottom: 70 }

export const hasPlace = ({ row, column }: MovieSeat) => Number.isFinite(row) && Number.isFinite(column)

export const drawnSeats = (seats: MovieSeat[]) => seats.filter(seat => seat.status !== 'EMPTY' && hasPlace(seat))

function spanOf(places: number[]) {
  if (places.length === 0) return { first: 0, count: 0 }
  const first = Math.min(...places)
  return { first, count: Math.max(...places) - first + 1 }
}

/** Where everything of a hall lies in an area this wide, in px and before any zoom. */
export function layOutHall(seats: MovieSeat[], areaWidth: number) {
  const drawn = drawnSeats(seats)
  const rows = spanOf(drawn.map(seat => seat.row))
  const columns = spanOf(drawn.map(seat => seat.column))
  const cell = clamp(Math.floor((areaWidth - 2 * MARGIN.side) / Math.max(columns.count, 1)), 16, 28)
  const rowPitch = Math.max(28, cell + 9)
  const width = columns.count * cell + 2 * MARGIN.side
  const screenWidth = clamp(0.68 * width, 220, 320)
  const topOf = (row: number) => MARGIN.top + (row - rows.first) * rowPitch

  return {
    cell,
    rowPitch,
    pictureSize: Math.max(14, cell - 6),
    width,
    height: MARGIN.top + rows.count * rowPitch + MARGIN.bottom,
    /** A hall narrower than the area starts in its middle. */
    startX: Math.max(0, (areaWidth - width) / 2),
    screen: { left: (width - screenWidth) / 2, width: screenWidth },
    boxes: drawn.map(seat => ({
      seat,
      left: MARGIN.side + (seat.column - columns.first) * cell,
      top: topOf(seat.row),
    })),
    rowLabels: [...new Set(drawn.map(seat => seat.row))].sort((a, b) => a - b).map(row => ({ row, top: topOf(row) })),
  }
}

export type HallLayout = ReturnType<typeof layOutHall>
