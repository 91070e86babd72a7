/*
 * Checks where a goods poster puts its struck original price, and when it leaves it out.
 */
import { expect, test } from 'vitest'
import { buildPosterViews } from './poster-views'

/**
 * Every character measures 10. "￥59.00" ends at 14 + 60 = 74, so with the gap the usual place at
 * 0.3 × 350 = 105 still holds.
 */
const scene = { width: 350, link: '', nickname: '', avatar: '', measureText: (text: string) => text.length * 10 }

test.each([
  ['stands in its usual place', '59.00', '89.00', [105]],
  ['makes way for a long price', '9.90 + 300 积分', '89.00', [162]],
  ['keeps off the QR code', '1999.90 + 30000 积分', '2999.00', []],
  ['is left out when it is 0', '59.00', '0.00', []],
  ['is left out when there is none', '59.00', undefined, []],
])('the struck price %s', (_case, price, original_price, lefts) => {
  const views = buildPosterViews(scene, { type: 'goods', title: '跑鞋', image: '', price, original_price })
  expect(views.filter(view => view.type === 'text' && view.isStruck).map(view => view.left)).toEqual(lefts)
})
