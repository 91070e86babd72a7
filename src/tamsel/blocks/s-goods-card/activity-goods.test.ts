import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { type ActivityGoods, type ActivityKind, FLASH_SALE, GROUP_BUY, POINTS_MALL } from './activity-goods'

const GROUP_LIST = '/promotion/combination-activity/list-by-ids'

const backend = useStandIn()

/**
 * Drains the async generator, so the detail requests have all finished before a case looks at the
 * cards or the toast.
 */
async function cardsOf(kind: ActivityKind, activityIds: number[]) {
  const cards: ActivityGoods[] = []
  for await (const card of kind.goodsOf(activityIds)) cards.push(card)
  return cards
}

test('each activity has a card of its own at the lower price, even when they share their goods', async () => {
  // The index serves as the id. A price of 0 and one of 999999 both fall back to the goods' own
  // 3290, and the cards follow the answer's order, not the requested 2, 1, 0.
  const data = [990, 0, 999_999].map((combinationPrice, id) => ({ id, spuId: 1003, name: `团${id}`, combinationPrice }))
  await backend.fail(GROUP_LIST, { answer: { code: 0, data } })
  expect(await cardsOf(GROUP_BUY, [2, 1, 0])).toMatchObject([
    { activityId: 0, name: '团0', price: 990 },
    { activityId: 1, name: '团1', price: 3290 },
    { activityId: 2, name: '团2', price: 3290 },
  ])
})

test('points goods carry the points, the cash on top and the stock of their activity', async () => {
  expect(await cardsOf(POINTS_MALL, [5002])).toMatchObject([
    { id: 1012, activityId: 5002, activityType: 4, point: 1800, pointPrice: 990, pointStock: 41, pointTotalStock: 150 },
  ])
})

test('goods that do not arrive are left out quietly', async () => {
  await backend.fail('/product/spu/get-detail')
  // The failed detail request costs only the card of 4102; the loop goes on to 4103.
  expect(await cardsOf(FLASH_SALE, [4102, 4103])).toMatchObject([{ activityId: 4103, price: 19390 }])
  expect(backend.toast()).toBeUndefined()
})

test('activities that do not arrive leave the block empty, and say so', async () => {
  await backend.fail(GROUP_LIST, { answer: { code: 1013010000, msg: '拼团活动不存在' } })
  expect(await cardsOf(GROUP_BUY, [3001])).toEqual([])
  expect(backend.toast()).toBe('拼团活动不存在')
})
