import { expect, test } from 'vitest'
import { type Glide, glideOn, isAtRest, type Range } from './glide'

const RANGE: Range = [-400, 400]

function restingPlace(start: Glide, frameMs = 16) {
  let glide = start
  for (let frame = 0; frame < 500 && !isAtRest(glide, RANGE); frame++) glide = glideOn(glide, RANGE, frameMs)
  return isAtRest(glide, RANGE) ? glide.position : Number.NaN
}

test('a flick carries on and comes to rest, about as far on a slow screen as on a quick one', () => {
  const [quick, slow] = [8, 33].map(frameMs => restingPlace({ position: 0, speed: 1 }, frameMs))
  expect(quick).toBeGreaterThan(200)
  expect(Math.abs(Number(quick) - Number(slow))).toBeLessThan(20)
})

test.each([
  [{ position: 0, speed: -6 }, -400],
  [{ position: 900, speed: 0 }, 400],
  [{ position: 120, speed: 0 }, 120],
])('%o ends within its range, at %i', (start, end) => {
  expect(restingPlace(start)).toBeCloseTo(end, 0)
})
