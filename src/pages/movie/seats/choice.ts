import { LOVE_SEAT, type MovieSeat, type MovieSeatMap } from '@/tamsel/api/movie'
import { MOST_SEATS } from '../selection'
import { hasPlace } from './layout'

/** Of the way from the first free row to the last: the best view is a little behind the middle. */
const BEST_ROW_SHARE = 0.6
/** Sitting one row off counts as much as sitting this many seats off. */
const ROW_WEIGHT = 2

export interface SeatChoice {
  seatIds: string[]
  /** Why the choice stayed as it was. */
  message: string
}

type MaxSeats = MovieSeatMap['maxSeats']

const idOf = (seat: MovieSeat) => String(seat.id)
const isFree = (seat: MovieSeat | undefined): seat is MovieSeat => seat?.status === 'AVAILABLE'
const isHalf = ({ loveSeat }: MovieSeat) => loveSeat === LOVE_SEAT.LEFT || loveSeat === LOVE_SEAT.RIGHT

export const seatLimitOf = (maxSeats: MaxSeats) =>
  Number.isInteger(Number(maxSeats)) && Number(maxSeats) > 0 ? Number(maxSeats) : MOST_SEATS

export const recommendedCounts = (maxSeats: MaxSeats) =>
  [2, 3, 4].filter(count => count <= Number(maxSeats || MOST_SEATS))

function partnerOf(half: MovieSeat, seats: MovieSeat[]) {
  const [step, otherHalf] = half.loveSeat === LOVE_SEAT.LEFT ? [1, LOVE_SEAT.RIGHT] : [-1, LOVE_SEAT.LEFT]
  return seats.find(
    ({ row, column, loveSeat }) =>
      String(row) === String(half.row) && column === half.column + step && loveSeat === otherHalf,
  )
}

/** A couple seat comes and goes whole. */
const groupOf = (seat: MovieSeat, seats: MovieSeat[]) => (isHalf(seat) ? [seat, partnerOf(seat, seats)] : [seat])

/** What is left of a choice once the hall has been read again. */
export function stillFree(seatIds: string[], seats: MovieSeat[]) {
  const free = seats.filter(seat => groupOf(seat, seats).every(isFree)).map(idOf)
  return seatIds.filter(id => free.includes(id))
}

export function toggleSeat(
  seat: MovieSeat | undefined,
  seats: MovieSeat[],
  seatIds: string[],
  limit: number,
): SeatChoice {
  if (!isFree(seat)) return { seatIds, message: '该座位不可选，请选择其他座位' }
  const group = groupOf(seat, seats)
  if (!group.every(isFree)) return { seatIds, message: '情侣座需成对选择，请选择其他座位' }

  const groupIds = group.map(idOf)
  if (seatIds.includes(idOf(seat))) return { seatIds: seatIds.filter(id => !groupIds.includes(id)), message: '' }
  const added = [...new Set([...seatIds, ...groupIds])]
  return added.length > limit ? { seatIds, message: `每单最多选择${limit}个座位` } : { seatIds: added, message: '' }
}

/** Every run of neighbours that crosses no aisle and splits no couple seat, row by row and from the left. */
function blocksOf(free: MovieSeat[], count: number) {
  const isWhole = (block: MovieSeat[]) =>
    block.length === count &&
    block.every((seat, index) => seat.column - index === block[0]?.column && (!isHalf(seat) || partnerOf(seat, block)))

  return [...new Set(free.map(seat => seat.row))].flatMap(row => {
    const inRow = free.filter(seat => seat.row === row).sort((one, other) => one.column - other.column)
    return inRow.map((_, start) => inRow.slice(start, start + count)).filter(isWhole)
  })
}

const pointBetween = (places: number[], share: number) =>
  Math.min(...places) + share * (Math.max(...places) - Math.min(...places))

/** The ids of the best block of `count` seats; none when there is no such block. */
export function recommendSeats(seats: MovieSeat[], count: number, limit: number) {
  if (!Number.isInteger(count) || count < 1 || count > limit) return []
  const free = seats.filter(seat => isFree(seat) && hasPlace(seat))
  const [rows, columns] = [free.map(seat => seat.row), free.map(seat => seat.column)]
  const [bestRow, centre] = [pointBetween(rows, BEST_ROW_SHARE), pointBetween(columns, 0.5)]

  function scoreOf(block: MovieSeat[]) {
    const mean = (place: 'row' | 'column') => block.reduce((sum, seat) => sum + seat[place], 0) / count
    return ROW_WEIGHT * Math.abs(mean('row') - bestRow) + Math.abs(mean('column') - centre)
  }

  const [best = []] = blocksOf(free, count).sort((one, other) => scoreOf(one) - scoreOf(other))
  return best.map(idOf)
}
