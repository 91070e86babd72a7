import { afterEach, expect, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import {
  currentMonthRange,
  currentWeekRange,
  getBrokerageRecordPage,
  getBrokerageUserRankPageByUserCount,
  getRankByPrice,
} from './brokerage'

const backend = useStandIn()
const page = { pageNo: 1, pageSize: 8 }
const times = ['2026-01-01 00:00:00', '2026-01-31 23:59:59'] as const

// Undoes `setSystemTime`, so a pinned date does not leak into the next case.
afterEach(() => vi.useRealTimers())

test.each([
  ['a status without a value', () => getBrokerageRecordPage({ ...page, status: undefined }), 'pageNo=1&pageSize=8'],
  ['the status 0', () => getBrokerageRecordPage({ ...page, status: 0 }), 'pageNo=1&pageSize=8&status=0'],
  [
    'a ranking period',
    () => getBrokerageUserRankPageByUserCount({ ...page, 'times[0]': times[0], 'times[1]': times[1] }),
    'pageNo=1&pageSize=8&times%5B0%5D=2026-01-01 00:00:00&times%5B1%5D=2026-01-31 23:59:59',
  ],
  [
    'the period of the own rank',
    () => getRankByPrice({ times }),
    'times=2026-01-01 00:00:00&times=2026-01-31 23:59:59',
  ],
])('writes the query for %s', async (_, send, query) => {
  await backend.signIn()
  const fetching = vi.spyOn(globalThis, 'fetch')
  await send()
  // Compares raw text, so key order and escaping count: brackets in keys are encoded, while spaces
  // and colons in values stay as they are.
  expect(String(fetching.mock.lastCall?.[0]).split('?')[1]).toBe(query)
})

test.each([
  ['2026-01-31T18:00', '2026-01-01T00:00', '2026-01-31T23:59:59.999'],
  ['2028-02-10T09:00', '2028-02-01T00:00', '2028-02-29T23:59:59.999'],
  ['2026-12-26T11:00', '2026-12-01T00:00', '2026-12-31T23:59:59.999'],
])('on %s the month runs from %s to %s', (today, start, end) => {
  vi.setSystemTime(new Date(today))
  expect(currentMonthRange()).toEqual([new Date(start), new Date(end)])
})

// Friday 2027-01-01 steps back (5 + 6) % 7 = 4 days, to day -3 of January, which `Date` reads as
// 28 December.
test.each([
  ['2026-12-21T00:00', '2026-12-21T00:00', '2026-12-27T23:59:59.999'],
  ['2026-12-27T23:30', '2026-12-21T00:00', '2026-12-27T23:59:59.999'],
  ['2027-01-01T09:00', '2026-12-28T00:00', '2027-01-03T23:59:59.999'],
])('on %s the week runs from %s to %s', (today, start, end) => {
  vi.setSystemTime(new Date(today))
  expect(currentWeekRange()).toEqual([new Date(start), new Date(end)])
})
