/*
 * Pins down the labels, the disabled state and the prices of the activity buttons. The times are
 * plain numbers, with `now` passed in, so no clock is involved.
 */
import { expect, test } from 'vitest'
import { flashButton, groupButton, pointsPrice } from './offers'

/**
 * The end is exclusive: at 200 the activity is already over.
 */
const activity = { startTime: 100, endTime: 200 }

test.each([
  [50, 5, { label: '未开始', off: false }],
  [150, 5, { label: '立即开团', off: false }],
  [150, 0, { label: '已售罄', off: true }],
  [200, 5, { label: '已结束', off: false }],
])('the group button at %i with %i in stock', (now, stock, button) => {
  // Without a SKU the count is 0, so the sum is 0 and the goods' own 500 is shown.
  expect(groupButton(activity, { price: 500, stock }, undefined, now)).toEqual({ ...button, fen: 500 })
})

test('the group button sums the chosen pieces', () => {
  const goods = { price: 500, stock: 9 }
  // 700 × 3 = 2100: a SKU's price goes before the others.
  expect(groupButton(activity, goods, { price: 700, count: 3 }, 150).fen).toBe(2100)
  // A SKU price of 0 gives way to the activity's: 600 × 2 = 1200.
  expect(groupButton({ ...activity, price: 600 }, goods, { price: 0, count: 2 }, 150).fen).toBe(1200)
})

test.each([
  [true, 5, { label: '即将开始', off: true }],
  [false, 5, { label: '立即秒杀', off: false }],
  [false, 0, { label: '已售罄', off: true }],
])('the flash-sale button, before its start: %s, with %i in stock', (awaitsStart, stock, button) => {
  expect(flashButton(awaitsStart, { stock })).toEqual(button)
})

test('a chosen SKU that asks no cash does not take the activity’s', () => {
  expect(pointsPrice({ point: 1800, price: 990 }, { point: 2500, pointPrice: 0 })).toEqual({ point: 2500, fen: 0 })
})
