/*
 * Exercises quoting, creating and the later life of an order through the client API, against a
 * sandbox backend signed in anew before each test. draft() fills in a default order of one
 * headphones line to address 601, place() creates it, and pay() pays it by the pay order id that
 * place() returns. Expected amounts are in fen and rest on the seeded goods, coupons and
 * activities. Refusals are checked on the raw answer's msg, while granted() unwraps answers that
 * must succeed.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { granted, useStandIn } from '#sandbox/testing'
import { getUserInfo } from '@/tamsel/api/member/user'
import { getOrder, submitOrder } from '@/tamsel/api/pay/order'
import { getSpuDetail } from '@/tamsel/api/product/spu'
import { getCombinationRecordDetail } from '@/tamsel/api/promotion/combination'
import { getUnusedCouponCount } from '@/tamsel/api/promotion/coupon'
import { getCartList } from '@/tamsel/api/trade/cart'
import {
  cancelOrder,
  createOrder,
  deleteOrder,
  getOrderCount,
  getOrderDetail,
  getOrderPage,
  getSettlementProduct,
  type OrderDraft,
  receiveOrder,
  settlementOrder,
} from '@/tamsel/api/trade/order'

const backend = useStandIn()
beforeEach(() => backend.signIn())

/**
 * In milliseconds. Stepping the clock this far takes an unpaid order past its time to pay.
 */
const HALF_AN_HOUR = 30 * 60_000

const one = (skuId: number, count = 1) => ({ skuId, count })
const headphones = one(100101)
const tissues = one(64301)
/**
 * One piece bought with points alone, so nothing is left to pay in money.
 */
const mug = { items: [one(114501)], pointActivityId: 5001 }

/**
 * The given fields override the defaults, and an explicit undefined does too: addressId: undefined
 * removes the address rather than keeping 601.
 */
const draft = (fields: Partial<OrderDraft>): OrderDraft => ({
  items: [headphones],
  deliveryType: 1,
  addressId: 601,
  pointStatus: false,
  ...fields,
})

async function place(fields: Partial<OrderDraft> = {}) {
  const { id, payOrderId } = await granted(createOrder(draft(fields)))
  return { id, payOrderId: Number(payOrderId) }
}

/**
 * Takes the id of the pay order, which differs from that of the trade order.
 */
const pay = (id: number) => submitOrder({ id, channelCode: 'wallet' })

describe('settling', () => {
  // Each row names the draft's changes and just the price fields it is about. The tissues cost
  // 990, so freight of 600 makes 1590, and 1000 to the far address makes 1990. The headphones at
  // 47900 pass the free shipping threshold, so the member discount of 2000 leaves 45900, and the
  // coupon's 3000 then leaves 42900.
  test.each<[string, Partial<OrderDraft>, object]>([
    ['a small order pays freight', { items: [tissues] }, { deliveryPrice: 600, payPrice: 1590 }],
    ['more to a far address', { items: [tissues], addressId: 602 }, { deliveryPrice: 1000, payPrice: 1990 }],
    ['none for a pickup', { items: [tissues], deliveryType: 2 }, { deliveryPrice: 0, payPrice: 990 }],
    ['a member price', {}, { totalPrice: 47900, vipPrice: 2000, deliveryPrice: 0, payPrice: 45900 }],
    ['a coupon on top', { couponId: 701 }, { couponPrice: 3000, payPrice: 42900 }],
    ['a reduced price', { items: [one(101301, 2)] }, { discountPrice: 1820, payPrice: 15980 }],
    ['the highest reward rule reached', { items: [one(100301, 7)] }, { discountPrice: 2500, payPrice: 20530 }],
    ['a percentage of the goods covered', { items: [one(100202), tissues], couponId: 702 }, { couponPrice: 1948 }],
    ['a percentage up to its cap', { items: [one(100202, 3)], couponId: 702 }, { couponPrice: 5000 }],
    ['a flash sale', { items: [tissues], seckillActivityId: 4101 }, { totalPrice: 690, payPrice: 690 }],
  ])('%s', async (_, fields, price) => {
    expect((await granted(settlementOrder(draft(fields)))).price).toMatchObject(price)
  })

  test('takes the default address, and says why a coupon does not match', async () => {
    const settled = await granted(settlementOrder(draft({ items: [one(100801)], addressId: undefined })))
    expect(settled.address?.id).toBe(601)
    // toMatchObject compares array lengths, so this also fixes the number of coupons offered at
    // four. The first reason comes from a shortfall of 15100 fen, shown as 151.00 yuan.
    expect(settled.coupons).toMatchObject([
      { id: 701, match: false, mismatchReason: '还差 151.00 元可用' },
      { id: 702, match: false, mismatchReason: '订单中没有适用的商品' },
      { id: 703, match: false },
      { id: 704, match: true },
    ])
  })

  test('member prices are told to members only', async () => {
    const promotionPrice = async () => (await granted(getSettlementProduct(1001)))[0]?.skus[0]?.promotionPrice
    expect(await promotionPrice()).toBe(45900)
    // Clearing the storage drops the sign-in, so the next call is made as a guest.
    localStorage.clear()
    expect(await promotionPrice()).toBeUndefined()
  })
})

describe('creating', () => {
  // Each draft breaks one rule. The same SKU on two rows is refused as a duplicate, not added up
  // and checked against stock.
  test.each<[Partial<OrderDraft>, string]>([
    [{ items: [one(100302, 3)] }, '商品库存不足'],
    [{ items: [one(100302, 2), one(100302, 2)] }, '订单中有重复的商品'],
    [{ items: [one(110201)] }, '商品已下架'],
    [{ items: [one(110101)] }, '商品不支持所选的配送方式'],
    [{ addressId: undefined }, '请选择收货地址'],
    [{ addressId: 611 }, '收货地址不存在'],
    [{ couponId: 705 }, '优惠券不可用'],
    [{ items: [one(64301, 3)], seckillActivityId: 4101 }, '每单限购 2 件'],
  ])('refuses %j: %s', async (fields, msg) => {
    expect(await createOrder(draft(fields))).toMatchObject({ msg })
    // The seeded data already holds one unpaid order, so a count of 1 shows that the refused draft
    // left none behind.
    expect((await granted(getOrderCount())).unpaidCount).toBe(1)
  })

  test('cart rows and coupons go into one order only', async () => {
    // The row carries its cartId, which ties the order line to cart row 801. Ordering it removes
    // that row, and 802 and 803 remain.
    const items = [{ ...headphones, cartId: 801 }]
    await place({ items, couponId: 701 })
    expect(await createOrder(draft({ items }))).toMatchObject({ msg: '购物车中已没有该商品' })
    // This draft has no cartId, so the used coupon is the reason left for refusing it.
    expect(await createOrder(draft({ couponId: 701 }))).toMatchObject({ msg: '优惠券不可用' })
    expect((await granted(getCartList())).validList?.map(row => row.id)).toEqual([802, 803])
  })

  test('a limit per member counts the orders that stand', async () => {
    const flashSale = { items: [one(64301, 2)], seckillActivityId: 4101 }
    // The awaits in the array run one after the other, so the first order is complete before the
    // second is placed. Together they take 2 + 2 = 4 pieces, the whole limit per member.
    const [first] = [await place(flashSale), await place(flashSale)]
    expect(await createOrder(draft(flashSale))).toMatchObject({ msg: '每人限购 4 件' })
    // Cancelling frees 2 of the 4 pieces, so another order of 2 fits the limit again.
    await cancelOrder(first.id)
    expect(await createOrder(draft(flashSale))).toMatchObject({ code: 0 })
  })

  test('an order with nothing to pay has no pay order and is paid at once', async () => {
    const { id, payOrderId } = await place(mug)
    // An id of 0 means that there is no pay order, so pay() has nothing to act on and the order
    // must already count as paid.
    expect(payOrderId).toBe(0)
    expect(await granted(getOrderDetail(id))).toMatchObject({ status: 10, payStatus: true })
    expect((await granted(getUserInfo())).point).toBe(5680 - 1200)
  })

  test('discounts are shared out among the lines to the fen', async () => {
    const { id } = await place({ items: [one(100301), one(101402), one(101901)], couponId: 704 })
    const { items, payPrice } = await granted(getOrderDetail(id))
    // The goods come to 11270 before discounts, which is above the 9900 for free shipping. The
    // discounts of 1000 and 500 leave 9770, and no freight is added although that is below the
    // threshold.
    expect(payPrice).toBe(11270 - 1000 - 500)
    // Rounding each line's share by itself could lose or gain a fen, so the sum of the lines must
    // meet the order's price exactly.
    expect(items.reduce((sum, item) => sum + item.payPrice, 0)).toBe(payPrice)
  })
})

describe('an order', () => {
  // A snapshot of what an order can take: the teapot's stock, the number of unused coupons and the
  // points. Comparing snapshots shows whether everything came back.
  const holdings = async () => ({
    stock: (await granted(getSpuDetail(1008))).stock,
    coupons: await granted(getUnusedCouponCount()),
    points: (await granted(getUserInfo())).point,
  })
  const teapot = [one(100801)]

  test('is paid, shipped and received, in this order', async () => {
    const { id, payOrderId } = await place()
    // The 9180 is a fifth of the 45900 to be paid.
    expect(await granted(getOrder(payOrderId))).toMatchObject({ price: 45900, computeComboMaxDeductPrice: 9180 })
    await pay(payOrderId)
    // Cancelling is tried between payment and shipment, when the order is neither unpaid nor
    // closed. Receiving is refused at the same point, because the goods have not been shipped.
    expect(await cancelOrder(id)).toMatchObject({ msg: '订单已支付，不能取消' })
    expect(await receiveOrder(id)).toMatchObject({ msg: '订单尚未发货，不能确认收货' })
    await backend.control('shipOrder', { id })
    await granted(receiveOrder(id))
    // The time to pay runs out after the order was paid and received. Its status must stay 30
    // rather than being closed by the timer.
    await backend.stepTime(HALF_AN_HOUR)
    expect(await granted(getOrderDetail(id))).toMatchObject({ status: 30, payChannelName: '余额支付' })
  })

  // Each row gives the holdings expected while the order stands. The points row goes from 5680 to
  // 480, so the teapot costs 5200 points.
  test.each([
    ['a coupon', { items: teapot, couponId: 704 }, { coupons: 3 }],
    ['points', { items: teapot, pointActivityId: 5007 }, { points: 480 }],
  ])('gives stock and %s back once, however often it is cancelled', async (_, fields, taken) => {
    const before = await holdings()
    const { id, payOrderId } = await place(fields)
    expect(await holdings()).toEqual({ ...before, stock: before.stock - 1, ...taken })
    await granted(cancelOrder(id))
    // The repeated cancel must succeed without returning anything more. The clock step then checks
    // that the automatic closing does not give back a third time.
    await granted(cancelOrder(id))
    await backend.stepTime(HALF_AN_HOUR)
    expect(await holdings()).toEqual(before)
    // Cancelling also closes the pay order, so a late payment cannot revive the order.
    expect(await pay(payOrderId)).toMatchObject({ msg: '支付订单已关闭' })
  })

  test('closes by itself when the time to pay is over, and can then be deleted', async () => {
    const before = await holdings()
    const { id } = await place({ items: teapot, couponId: 704 })
    // Deleting is refused while the order is still unpaid. It works after the timer has closed the
    // order, and from then on the detail answers as if the order did not exist.
    expect(await deleteOrder(id)).toMatchObject({ msg: '只有已关闭的订单可以删除' })
    await backend.stepTime(HALF_AN_HOUR)
    expect(await holdings()).toEqual(before)
    await granted(deleteOrder(id))
    expect(await getOrderDetail(id)).toMatchObject({ msg: '订单不存在' })
  })

  test('takes its place in a group when it is paid', async () => {
    // The draft joins the group led by record 31001. The order's own group record is read after
    // payment, and its head must then count 2 members.
    const { id, payOrderId } = await place({
      items: [one(101001)],
      combinationActivityId: 3001,
      combinationHeadId: 31001,
    })
    await pay(payOrderId)
    const { combinationRecordId } = await granted(getOrderDetail(id))
    const { headRecord } = await granted(getCombinationRecordDetail(Number(combinationRecordId)))
    expect(headRecord).toMatchObject({ id: 31001, userCount: 2, status: 1 })
  })

  test('is hidden from other members', async () => {
    const { id, payOrderId } = await place()
    // Another member gets the same answers as for an id that does not exist, which does not reveal
    // that the order is there.
    await backend.signIn(10002)
    expect(await getOrderDetail(id)).toMatchObject({ msg: '订单不存在' })
    expect(await pay(payOrderId)).toMatchObject({ msg: '支付订单不存在' })
  })
})

test('the tabs of the seeded orders agree with the counters', async () => {
  // The total counts the whole filtered list, not the page, so a page size of 5 can still give 12.
  const total = async (status?: number, commentStatus: boolean | null = null) =>
    (await granted(getOrderPage({ pageNo: 1, pageSize: 5, status, commentStatus }))).total
  expect(await total()).toBe(12)
  // Each tab's total is compared with its counter, so the two ways of filtering cannot drift
  // apart. The after-sale counter is a fixed number because it counts order lines, which no tab
  // lists.
  expect(await granted(getOrderCount())).toEqual({
    unpaidCount: await total(0),
    undeliveredCount: await total(10),
    deliveredCount: await total(20),
    uncommentedCount: await total(30, false),
    afterSaleCount: 1,
  })
})
