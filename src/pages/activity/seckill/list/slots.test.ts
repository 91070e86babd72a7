/*
 * Checks the slots of one day at three moments, and which of them the list opens with.
 */
import { expect, test } from 'vitest'
import { fromChinaTime } from '@/tamsel/helper/date'
import { openingSlot, slotsOfToday } from './slots'

const configs = [
  ['08:00', '10:00'],
  ['12:00', '14:00'],
  ['13:00', '23:59:59'],
].map(([startTime = '', endTime = ''], id) => ({ id, startTime, endTime, sliderPicUrls: [] }))

// At 13:30 the second and third slots overlap and both run, so the last, index 2, opens. At 11:30
// none runs, which falls back to 0.
test.each([
  [9, ['进行中', '即将开始', '即将开始'], 0],
  [11, ['已结束', '即将开始', '即将开始'], 0],
  [13, ['已结束', '进行中', '进行中'], 2],
])('at half past %i', (hour, statuses, opening) => {
  const slots = slotsOfToday(configs, fromChinaTime(`2026-03-01 ${String(hour).padStart(2, '0')}:30`))
  expect(slots.map(({ status }) => status)).toEqual(statuses)
  expect(openingSlot(slots)).toBe(opening)
  expect(slots[2]?.endsAt).toBe(fromChinaTime('2026-03-01 23:59:59'))
})
