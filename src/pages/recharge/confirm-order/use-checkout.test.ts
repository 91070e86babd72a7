import { beforeEach, expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { normalizeUserCoupon } from '@/biz/recharge/coupon'
import { storeCoupon, storedCoupon } from '@/biz/recharge/stored-coupon'
import { redirectTo } from '@/kit/pages'
import type { NewRechargeOrder } from '@/tamsel/api/recharge'
import { type RechargeOrderDraft, useOrderStore } from '@/tamsel/stores/order'
import { useUserStore } from '@/tamsel/stores/user'
import { useCheckout } from './use-checkout'

vi.mock('@/kit/pages', async original => ({ ...(await original()), redirectTo: vi.fn(), reportFailedMove: vi.fn() }))

const backend = useStandIn()
const PRECHECK = '/recharge/order/precheck'
const CREATE = '/recharge/order/create'
const PHONE = { ordertype: 2, id: 7002, cash: 50, noramlPrice: 47.5, discountText: '', phone: '138 0013 8000' } as const

const created = async () => (await backend.calls(CREATE)).map(({ body }) => body as NewRechargeOrder)

async function openCheckout(changes: Partial<RechargeOrderDraft> = {}) {
  await backend.signIn()
  useOrderStore().setOrderData({ ...PHONE, ...changes })
  return inPage(useCheckout)
}

beforeEach(() => void vi.mocked(redirectTo).mockReset().mockResolvedValue())

test('electricity is ordered with its details, and reaches the cashier as type 2', async () => {
  const meter = { account: ' 3301 ', cardType: '国家电网', city: '杭州市', type: '3', typeName: '' }
  const { result } = await openCheckout({ ...meter, ordertype: 1, id: 7102, phone: '' })
  await result.submitOrder()
  expect(await created()).toMatchObject([{ rechargeAccount: '3301', accountType: '3', city: '杭州市' }])
  expect(redirectTo).toHaveBeenCalledWith(expect.stringMatching(/pay\/index\?id=\d+&orderType=2&rechargeOrderId=\d+$/))
})

test.each([
  [PRECHECK, { status: 0 }, '充值信息预校验失败'],
  [PRECHECK, { answer: { code: 0, data: null } }, '预校验未返回下单凭证'],
  [CREATE, { answer: { code: 9, msg: '' } }, '创建充值订单失败'],
  [CREATE, { answer: { code: 0, result: { orderId: 1 } } }, '创建订单未返回完整的订单信息'],
])('%s meeting %j says "%s", and the next try has a new number', async (path, fault, text) => {
  const { result } = await openCheckout({ rechargeRealName: '林知夏', needRechargeRealNameVerify: true })
  await backend.fail(path, { ...fault, times: 4 })
  await result.submitOrder()
  expect(backend.toast()).toBe(text)
  expect(redirectTo).not.toHaveBeenCalled()

  await backend.mend()
  await result.submitOrder()
  const [first] = await backend.calls(PRECHECK)
  const order = (await created()).at(-1)
  expect(order).toMatchObject({ rechargeAccount: '13800138000', telName: '林知夏' })
  expect(first?.body).not.toMatchObject({ clientRequestNo: order?.clientRequestNo })
  expect(redirectTo).toHaveBeenCalledOnce()
})

test('an incomplete draft sends nothing', async () => {
  const { result } = await openCheckout({ phone: '1380013800' })
  await result.submitOrder()
  expect(backend.toast()).toBe('充值信息不完整，请返回重新选择')
  expect(await backend.calls(PRECHECK)).toEqual([])
})

test('a refusal that names the coupon drops it', async () => {
  const coupon = normalizeUserCoupon({ couponUserId: '7', amount: 5 }, 0)
  storeCoupon({ ...coupon, orderAmount: 47.5, rechargeMobile: '13800138000' })
  const { result } = await openCheckout()
  expect(result.totalPrice).toBe(42.5)
  await backend.fail(CREATE, { answer: { code: 9, msg: '优惠券已失效' } })
  await result.submitOrder()
  expect([result.totalPrice, storedCoupon()]).toEqual([47.5, undefined])

  await result.submitOrder()
  expect((await created()).map(({ couponIds }) => couponIds)).toEqual([[7], undefined])
})

test('a cashier that does not open is tried again without a second order', async () => {
  const { result } = await openCheckout()
  vi.mocked(redirectTo).mockRejectedValueOnce(new Error('offline'))
  await result.submitOrder()
  await result.submitOrder()
  expect(await created()).toHaveLength(1)
  expect(redirectTo).toHaveBeenCalledTimes(2)
})

test('a session that has ended says nothing of the top-up, which is ordered after the next login', async () => {
  const { result } = await openCheckout()
  await backend.expireTokens(true)
  await result.submitOrder()
  expect([backend.toast(), await created()]).toEqual([undefined, []])

  await backend.signIn()
  await result.submitOrder()
  expect(await created()).toMatchObject([{ rechargeAccount: '13800138000' }])
})

test("a member who signs in over the checkout cannot order the former one's top-up", async () => {
  const { result } = await openCheckout()
  useUserStore().logout()
  await backend.signIn(10002)
  await result.submitOrder()
  expect([result.draft, await created()]).toEqual([{}, []])
})

test("a cashier that did not open leads no other member to the former one's order", async () => {
  const { result } = await openCheckout()
  vi.mocked(redirectTo).mockRejectedValueOnce(new Error('offline'))
  await result.submitOrder()
  await backend.signIn(10002)
  await result.submitOrder()
  expect(redirectTo).toHaveBeenCalledOnce()
})

test('an order that is answered after the user has left replaces no page', async () => {
  const { result, close } = await openCheckout()
  const submission = result.submitOrder()
  close()
  await submission
  expect(redirectTo).not.toHaveBeenCalled()
})
