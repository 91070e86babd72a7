/*
 * Checks the state of an activity, the texts and groups of reward rules, and the merging of
 * settlement prices into goods. The first three return values, while the merge changes the goods
 * passed in, so its test inspects the input array afterwards.
 */
import { expect, test } from 'vitest'
import {
  activityStatus,
  mergeSettlementPromotions,
  rewardActivityRuleGroups,
  rewardActivityRuleTexts,
} from './promotion'

// Both ends belong to the activity, so 100 to 100 is running at 100. The start is compared first,
// which is why 101 to 50 has yet to begin.
test.each([
  [101, 200, '即将开始'],
  [101, 50, '即将开始'],
  [100, 100, '进行中'],
  [50, 99, '已结束'],
])('at 100, an activity from %i to %i is %s', (start, end, status) => {
  expect(activityStatus(start, end, 100)).toBe(status)
})

test.each([{}, null, undefined])('the reward activity %j has no rules to show', activity => {
  expect([...rewardActivityRuleTexts(activity), ...rewardActivityRuleGroups(activity)]).toEqual([])
})

test('reward rules are grouped by what they give', () => {
  // The third rule lands in both groups. Its free-delivery text is built from the limit, 29900 fen
  // giving 299, not from its description.
  const rules = [
    { limit: 5900, discountPrice: 0, freeDelivery: true, description: '满59元免运费' },
    { limit: 9900, discountPrice: 1000, description: '满99元减10元' },
    { limit: 29_900, discountPrice: 4500, freeDelivery: true, description: '满299元减45元，包邮' },
  ]
  expect(rewardActivityRuleGroups({ conditionType: 'AMOUNT', rules })).toEqual([
    { name: '满减', values: ['满99元减10元', '满299元减45元，包邮'] },
    { name: '包邮', values: ['满59元包邮', '满299元包邮'] },
  ])
  const byPieces = [{ limit: 2, discountPrice: 0, freeDelivery: true, description: '' }]
  expect(rewardActivityRuleGroups({ conditionType: 'COUNT', rules: byPieces })).toEqual([
    { name: '包邮', values: ['满2件包邮'] },
  ])
})

test('a card gets the lowest promotion of its own goods, and loses one that has ended', () => {
  // For goods 1 the zero price is skipped and 900 beats 1000. Goods 2 has an entry without a
  // price, so its old promotion is cleared; goods 3 has no entry and stays untouched.
  const goods = [{ id: 1 }, { id: 2, promotionType: 4, promotionPrice: 500 }, { id: 3 }]
  mergeSettlementPromotions(goods, [
    { id: 2, skus: [{ id: 21, promotionType: null, promotionPrice: null }] },
    {
      id: 1,
      rewardActivity: { id: 6001 },
      skus: [
        { id: 11, promotionType: 4, promotionPrice: 0 },
        { id: 12, promotionType: 4, promotionPrice: 1000 },
        { id: 13, promotionType: 6, promotionPrice: 900 },
      ],
    },
  ])
  expect(goods).toEqual([
    { id: 1, promotionType: 6, promotionPrice: 900, rewardActivity: { id: 6001 } },
    { id: 2 },
    { id: 3 },
  ])
})
