/*
 * Checks the choosing, recommending and drawing of seats on halls written as rows of signs. The
 * hall helper turns such rows into seats whose ids name their place, so that expectations can be
 * read off the drawing. No page or backend is needed, as the functions work on plain lists.
 */
import { expect, test } from 'vitest'
import type { MovieSeat } from '@/tamsel/api/movie'
import { recommendedCounts, recommendSeats, seatLimitOf, toggleSeat } from './choice'
import { layOutHall } from './layout'

const STATUS: Record<string, string> = { '.': 'EMPTY', x: 'SOLD', '}': 'SOLD' }
/**
 * "}" stands in both tables: it is the right half of a couple seat and sold, which leaves its free
 * left half without a usable partner.
 */
const HALF: Record<string, number> = { '[': 1, ']': 2, '}': 2 }

/** "o" is a seat, "[]" a couple seat, "x" and "}" are sold, "." is an aisle. Row a, column 3 is "a3". */
const hall = (...rows: string[]): MovieSeat[] =>
  rows.flatMap((signs, row) =>
    [...signs].map((sign, index) => {
      const id = `${'abcdef'[row]}${index + 1}`
      return {
        id,
        name: id,
        row: row + 1,
        column: index + 1,
        status: STATUS[sign] ?? 'AVAILABLE',
        loveSeat: HALF[sign],
      }
    }),
  )

test.each([
  ['a3', [], ['a3', 'a2'], ''],
  ['a2', ['a3', 'a2'], [], ''],
  ['a2', ['a1'], ['a1'], '每单最多选择2个座位'],
  ['a4', [], [], '情侣座需成对选择，请选择其他座位'],
  ['a7', [], [], '情侣座需成对选择，请选择其他座位'],
  ['a6', ['a1'], ['a1'], '该座位不可选，请选择其他座位'],
])('with a limit of two, a tap on %s turns %j into %j', (id, before, seatIds, message) => {
  // a2 and a3 are a free pair, the partner of a4 is sold, and a7 has no partner at all. With a1
  // chosen, the pair would make three seats, one above the limit, so nothing is added.
  const seats = hall('o[][}x[')
  const tapped = seats.find(seat => seat.id === id)
  expect(toggleSeat(tapped, seats, before, 2)).toEqual({ seatIds, message })
})

// For six rows of four, the best row is 1 + 0.6 × 5 = 4 and the centre 2.5, so d2 and d3 score 0.
// Three seats of four lie 0.5 off the centre either way; the sort is stable, so the left block
// stays first.
test.each([
  ['a little behind the middle', ['oooo', 'oooo', 'oooo', 'oooo', 'oooo', 'oooo'], 2, 'd2 d3'],
  ['the left of two equals', ['oooo'], 3, 'a1 a2 a3'],
  ['never across an aisle or a sold seat', ['ooo....', 'oo.oxoo'], 3, 'a1 a2 a3'],
  ['never half a couple seat', ['[][]'], 2, 'a1 a2'],
  ['nothing among couple seats for three', ['[][][]'], 3, ''],
  ['nothing above the limit', ['oooooo'], 5, ''],
  ['nothing in a full house', ['xx'], 2, ''],
])('recommends %s', (_, rows, count, ids) => {
  expect(recommendSeats(hall(...rows), count, 4).join(' ')).toBe(ids)
})

// An unusable maximum falls back to four seats. 'many' still offers no counts, because no number
// is at most NaN.
test.each([
  [undefined, 4, [2, 3, 4]],
  [0, 4, [2, 3, 4]],
  ['2', 2, [2]],
  [6, 6, [2, 3, 4]],
  ['many', 4, []],
])('maxSeats %j limits to %i and offers %j', (maxSeats, limit, counts) => {
  expect([seatLimitOf(maxSeats), recommendedCounts(maxSeats)]).toEqual([limit, counts])
})

test('aisles leave gaps but do not widen the hall; a narrow hall starts centred, a wide one at the edge', () => {
  const narrow = layOutHall(hall('......', '..o.o.'), 390)
  // Columns 3 to 5 span three cells of 28 px: 3 × 28 + 44 = 128 wide, and (390 − 128) / 2 = 131
  // from the edge. The empty first row takes no height, so row 2 lies at the top margin.
  expect(narrow).toMatchObject({ width: 128, height: 215, startX: 131, rowLabels: [{ row: 2, top: 108 }] })
  expect(narrow.boxes.map(box => box.left)).toEqual([22, 78])
  // Thirty columns would get 11 px each; the least cell of 16 makes the hall 524 px wide, more
  // than the area, so it starts at 0.
  expect(layOutHall(hall('o'.repeat(30)), 390)).toMatchObject({ cell: 16, width: 524, startX: 0 })
})
