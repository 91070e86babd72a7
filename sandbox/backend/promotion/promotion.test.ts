import { describe, expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { getActivityListBySpuId } from '@/tamsel/api/promotion/activity'
import { getArticle } from '@/tamsel/api/promotion/article'
import { getCombinationRecordDetail, getCombinationRecordPage } from '@/tamsel/api/promotion/combination'
import {
  getCouponPage,
  getCouponTemplate,
  getCouponTemplateList,
  getUnusedCouponCount,
  MEMBER_COUPON_STATUS,
  PRODUCT_SCOPE,
  takeCoupon,
} from '@/tamsel/api/promotion/coupon'
import { getNowSeckillActivity, getSeckillActivityPage } from '@/tamsel/api/promotion/seckill'
import { PROMOTION_TYPE } from '@/tamsel/mall/codes'
import { dataOf, succeeds } from '@/tamsel/request'
import { clockOn } from '../core/clock'

const backend = useStandIn()

/**
 * One page of 100 is meant to hold the full result, so the id lists below can be compared whole.
 */
const ALL = { pageNo: 1, pageSize: 100 }
const DAY_MS = 24 * 3_600_000
/**
 * The coupon tests count from zero: after three coupons are taken, exactly three must be unused.
 */
const MEMBER_WITH_NOTHING = 10003

const idsOf = (list: { id: number }[] = []) => list.map(({ id }) => id)

describe('coupons', () => {
  const THREE_EACH_FOR_THREE_DAYS = 8005
  const LAST_ONE = 8004

  test('a member takes no more than the limit, also when tapping in a rush', async () => {
    await backend.signIn(MEMBER_WITH_NOTHING)
    // All four requests are sent before any answer is awaited, so the limit has to hold between
    // overlapping calls. Three must report success, and it does not matter which three.
    const answers = await Promise.all([1, 2, 3, 4].map(() => takeCoupon(THREE_EACH_FOR_THREE_DAYS)))
    expect(answers.filter(answer => answer && answer.msg === '领取成功')).toHaveLength(3)
    expect(await dataOf(getUnusedCouponCount())).toBe(3)
    expect(await dataOf(getCouponTemplate(THREE_EACH_FOR_THREE_DAYS))).toMatchObject({ canTake: false })
  })

  test('the last coupon goes to one member only', async () => {
    await backend.signIn()
    expect(await succeeds(takeCoupon(LAST_ONE))).toBe(true)
    // Stock is shared by all members while the limit is per member, so a second member is needed
    // to show that the refusal comes from the stock.
    await backend.signIn(MEMBER_WITH_NOTHING)
    expect(await succeeds(takeCoupon(LAST_ONE))).toBe(false)
    expect(backend.toast()).toBe('优惠券已被领完')
  })

  test('an unused coupon expires with its term', async () => {
    await backend.signIn(MEMBER_WITH_NOTHING)
    await takeCoupon(THREE_EACH_FOR_THREE_DAYS)
    // One millisecond past three days is the first moment at which the coupon must count as
    // expired rather than unused.
    await backend.stepTime(3 * DAY_MS + 1)
    expect(await dataOf(getUnusedCouponCount())).toBe(0)
    expect(await dataOf(getCouponPage({ ...ALL, status: MEMBER_COUPON_STATUS.EXPIRED }))).toMatchObject({ total: 1 })
  })

  test.each([
    [1001, [8001, 8002, 8007, 8009]],
    [1022, [8001, 8002, 8004, 8007]],
  ])('goods %i are offered the coupons whose scope covers them', async (spuId, ids) => {
    // `toEqual` checks the order as well as the ids. 8009 is offered only for goods 1001 and 8004
    // only for goods 1022, which shows that scope decides.
    expect(idsOf(await dataOf(getCouponTemplateList(spuId, PRODUCT_SCOPE.PRODUCT, 10)))).toEqual(ids)
  })
})

describe('activities', () => {
  test.each([
    ['a running flash sale', 643, [{ id: 4101, type: PROMOTION_TYPE.SECKILL.type }]],
    ['a running group buy', 1010, [{ id: 3001, type: PROMOTION_TYPE.COMBINATION.type }]],
    ['none that has not begun', 1007, []],
    ['none that is over', 1058, []],
  ])('goods name %s', async (_, spuId, expected) => {
    // For arrays `toMatchObject` also compares the length, so `[]` passes only when no activity at
    // all is returned.
    expect(await dataOf(getActivityListBySpuId(spuId))).toMatchObject(expected)
  })

  test('a time slot lists its own flash sales that are not over, ready for a card', async () => {
    const page = await dataOf(getSeckillActivityPage({ ...ALL, configId: 4002 }))
    // 4108 is absent because it belongs to another slot; the next test finds it in the one that
    // starts at 16:00.
    expect(idsOf(page?.list)).toEqual([4101, 4102, 4103, 4104, 4105, 4106, 4107, 4109])
    expect(page?.list[0]).toMatchObject({ picUrl: expect.stringContaining('tissue'), marketPrice: 1290 })
  })

  test('the flash sale running now is that of the slot of the hour', async () => {
    // 17:00 lies inside the slot that starts at 16:00 and not on its edge, so the slot must be
    // found by range and not by an equal start time.
    await backend.stepTime(clockOn(Date.now(), '17:00') - Date.now())
    const running = await dataOf(getNowSeckillActivity())
    expect(running?.config?.startTime).toBe('16:00')
    expect(idsOf(running?.activities)).toContain(4108)
  })

  test("any member's record leads to the whole group", async () => {
    // 31011 is an ordinary member's record and not the head's. The answer must still put 31009 at
    // the head and list the other three apart from it, which makes the `userCount` of 4 in a group
    // of 5.
    const group = await dataOf(getCombinationRecordDetail(31011))
    expect(group?.headRecord).toMatchObject({ id: 31009, userSize: 5, userCount: 4 })
    expect(idsOf(group?.memberRecords)).toEqual([31010, 31011, 31012])
    expect(group?.orderId).toBeUndefined()
  })

  test("a member's own group leads to their order, which nobody else is told", async () => {
    await backend.signIn()
    const [own] = (await dataOf(getCombinationRecordPage(ALL)))?.list ?? []
    expect(own?.orderId).toBeDefined()
    expect(await dataOf(getCombinationRecordDetail(own?.id ?? 0))).toMatchObject({ orderId: own?.orderId })

    await backend.signIn(MEMBER_WITH_NOTHING)
    // The whole answer is searched as text, so the key may not appear at any depth, not even in
    // the records of the group.
    expect(JSON.stringify(await getCombinationRecordDetail(own?.id ?? 0))).not.toContain('orderId')
  })
})

test('an article is found by its id, else by its title', async () => {
  // The title given here belongs to article 901, yet 902 comes back: the id wins when both are
  // given.
  expect(await dataOf(getArticle(902, '常见问题'))).toMatchObject({ title: '关于我们' })
  expect(await dataOf(getArticle(undefined, '常见问题'))).toMatchObject({ id: 901 })
})
