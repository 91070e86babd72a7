import { createHash } from 'node:crypto'
import type { MovieSeat } from '@/tamsel/api/movie'
import type { Screening } from './programme'

export const LOVE_SEAT = { LEFT: 1, RIGHT: 2 }

const COUPLE_SURCHARGE_FEN = 500
const HALVES: Record<string, number> = { '[': LOVE_SEAT.LEFT, ']': LOVE_SEAT.RIGHT, '}': LOVE_SEAT.RIGHT }
const FIXED_STATUS: Record<string, string> = { '.': 'EMPTY', x: 'BROKEN', '}': 'SOLD' }

export type Seat = MovieSeat & { id: string; priceFen: number }

/** Other people come in twos and like the middle. The same show always has the same seats sold. */
function isSoldElsewhere({ show, plan }: Screening, row: number, column: number) {
  const pair = Math.ceil(column / 2)
  const offCentre = Math.hypot(row / plan.length - 0.6, (pair * 2 - 1) / (plan[0]?.length ?? 1) - 0.5)
  const luck = createHash('sha256').update(`${show.id} ${row} ${pair}`).digest().readUInt8() / 256
  return luck < 0.6 - 1.4 * offCentre
}

/** Every place of the hall's grid, row by row. `held` are the seats of this backend's own orders. */
export function seatsOf(screening: Screening, held: string[] = []): Seat[] {
  return screening.plan.flatMap((signs, rowIndex) =>
    [...signs].map((sign, columnIndex) => {
      const [row, column] = [rowIndex + 1, columnIndex + 1]
      const id = `${row}-${column}`
      const isSold = held.includes(id) || (sign === 'o' && isSoldElsewhere(screening, row, column))
      return {
        id,
        name: sign === '.' ? '' : `${row}排${signs.slice(0, column).replaceAll('.', '').length}座`,
        row,
        column,
        status: FIXED_STATUS[sign] ?? (isSold ? 'SOLD' : 'AVAILABLE'),
        loveSeat: HALVES[sign] ?? 0,
        priceFen: screening.show.priceFen + (sign in HALVES ? COUPLE_SURCHARGE_FEN : 0),
      }
    }),
  )
}
