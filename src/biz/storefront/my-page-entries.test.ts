/*
 * Checks which configured entries reach the user centre, and in which order.
 */
import { expect, test } from 'vitest'
import { normalizeMyPageEntries } from './my-page-entries'

const config = (entryCode: string, fields: object = {}) => ({
  entryCode,
  title: entryCode,
  action: { type: 'INTERNAL', internalPath: '/pages/coupon/list' },
  ...fields,
})
const labels = (configs: unknown) => normalizeMyPageEntries(configs).map(({ label }) => label)

// B has no sort key and takes its position 1, which ties with D's '1'. The sort is stable, so B
// stays in front.
test('an entry without a sort key stands by its position, and null sorts as 0', () => {
  expect(
    labels([config('A', { sort: 5 }), config('B'), config('C', { sort: null }), config('D', { sort: '1' })]),
  ).toEqual(['C', 'B', 'D', 'A'])
})

test('the first usable entry of a code stays, and one that leads nowhere is not usable', () => {
  // Unusable entries go before duplicates do, so the third one stands for A. The last has the
  // lowest sort key but comes too late, as duplicates are dropped before sorting.
  const configs = [
    null,
    config('A', { action: { type: 'NONE' } }),
    config('A', { title: '先' }),
    config('A', { sort: -1 }),
  ]
  expect(labels(configs)).toEqual(['先'])
  expect(labels({ list: configs })).toEqual([])
})

test('a web page that talks to the app is opened from this scene', () => {
  const action = { type: 'h5', h5Url: 'https://m.voltara.example/day', bridgeEnabled: true }
  expect(normalizeMyPageEntries([config('DAY', { action })])).toMatchObject([
    { bridgeEnabled: true, sceneCode: 'MY_PAGE' },
  ])
})
