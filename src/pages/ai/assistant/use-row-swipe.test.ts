/*
 * Plays made-up touches into the row swipe on fake timers and checks two answers after each: which
 * row is revealed, and whether the tap that follows is taken.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useRowSwipe } from './use-row-swipe'

afterEach(() => vi.useRealTimers())

function rows() {
  vi.useFakeTimers()
  const swipe = inPage(useRowSwipe).result
  function drag(id: number, right: number, down = 0) {
    const row = swipe.listenersOf(id)
    row.touchstartPassive({ touches: [{ clientX: 200, clientY: 300 }] })
    row.touchmovePassive({ touches: [{ clientX: 200 + right, clientY: 300 + down }] })
    row.touchend()
  }
  return { ...swipe, drag }
}

test.each([
  [-20, 0, undefined, false],
  [-30, 0, undefined, true],
  [-40, 0, 1, true],
  [-40, 60, undefined, false],
  [40, 0, undefined, true],
])('a move of %i, %i reveals row %s, and takes the tap at its end: %s', (right, down, revealed, isTaken) => {
  const { drag, revealedId, takesTap } = rows()
  drag(1, right, down)
  // One millisecond short of the 60 that a swipe holds its tap, so the swipe still answers for it.
  vi.advanceTimersByTime(59)
  expect([takesTap(), revealedId.value]).toEqual([isTaken, revealed])
})

test.each([
  ['a swipe back', 1, 40, false],
  ['a tap on it, which opens nothing', 1, 0, true],
  ['a tap on another row, which opens that', 2, 0, false],
])('a revealed row is hidden by %s', (_, id, right, isTaken) => {
  const { drag, revealedId, takesTap } = rows()
  drag(1, -40)
  drag(id, right)
  // Now the swipe's hold is over, so takesTap depends on whether the second drag left a row
  // revealed.
  vi.advanceTimersByTime(60)
  expect([takesTap(), revealedId.value]).toEqual([isTaken, undefined])
})
