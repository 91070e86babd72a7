/*
 * Checks which incomplete or repeated choices are refused, and with which message.
 */
import { expect, test } from 'vitest'
import { validateMovieSelection } from './selection'

const SHOW = { cityId: '5', cinemaId: '301', filmId: '2001', date: '2026-03-01', showId: 's1' }

// Ids are compared as text, so 1 and '1' are one seat; five seats exceed MOST_SEATS by one.
test.each([
  [{ showId: ' ', seatIds: [1] }, '场次信息不完整，请重新选择场次'],
  [{ seatIds: [] }, '请重新选择座位'],
  [{ seatIds: [1, 2, 3, 4, 5] }, '请重新选择座位'],
  [{ seatIds: [1, ''] }, '请重新选择座位'],
  [{ seatIds: [1, '1'] }, '请重新选择座位'],
])('%j is refused', (change, message) => {
  expect(() => validateMovieSelection({ ...SHOW, ...change })).toThrow(message)
})
