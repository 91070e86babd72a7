import { expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { getStorage, removeStorage } from '@/kit/storage'
import { submitOrder, submitPersonalQrProof } from '@/tamsel/api/pay/order'
import { cancelOrder, getOrderPage, type RightsOrder } from '@/tamsel/api/rights'
import { useUserStore } from '@/tamsel/stores/user'
import { choiceOf } from '../choice'
import { payRightsOrder } from '../navigation'
import { resolveRightsOrderId } from '../pay-success/order-id'
import { normalizeRightsProduct } from '../product'
import { LATEST_ORDER_KEY } from '../storage'
import { usePurchase } from './use-purchase'

vi.mock('../navigation')

const backend = useStandIn()
const CREATE = '/rights/order/create'
const [CARD, DIRECT, SOLD_OUT] = ['401001', '401002', '402003']
const SEEDED_ORDERS = 12

async function confirmPage(skuId: string, handover?: object) {
  vi.mocked(payRightsOrder).mockClear()
  await backend.signIn()
  const { result } = inPage(() => usePurchase({ skuId }), undefined, undefined, handover)
  await backend.settled()
  return result
}

async function newOrders() {
  const { list } = await granted(getOrderPage({ pageNo: 1, pageSize: 50 }))
  return list.slice(0, -SEEDED_ORDERS)
}

test('a lost answer and a return from the cashier make one order; another account makes another', async () => {
  const { choice, offer, submitRightsOrder } = await confirmPage(DIRECT)
  choice.account = '  '
  expect(offer.value.obstacle).toBe('请先输入充值账号')

  choice.account = ' first '
  await backend.fail(CREATE, { drop: true })
  await submitRightsOrder()
  await submitRightsOrder()
  await submitRightsOrder()
  choice.account = 'second'
  await submitRightsOrder()

  const orders = await newOrders()
  expect(orders.map(order => order.rechargeAccount)).toEqual(['second', 'first'])
  expect(payRightsOrder).toHaveBeenLastCalledWith({ id: orders[0]?.id, payOrderId: orders[0]?.payOrderId })
})

test.each<[string, number, (order: RightsOrder) => Promise<unknown>]>([
  ['has been paid', 2, ({ payOrderId }) => granted(submitOrder({ id: Number(payOrderId), channelCode: 'wallet' }))],
  ['has been cancelled', 2, ({ id }) => granted(cancelOrder({ id }))],
  ['has timed out', 2, () => backend.stepTime(30 * 60_000)],
  [
    'is under review',
    1,
    ({ payOrderId = '' }) => granted(submitPersonalQrProof({ payOrderId, paymentProofUrl: 'https://a.example/1.png' })),
  ],
  ['cannot be read', 1, () => backend.fail('/rights/order/get')],
])('once its order %s, the page has made %i when the member pays again', async (_, count, happen) => {
  const { submitRightsOrder } = await confirmPage(CARD)
  await submitRightsOrder()
  const [first] = await newOrders()
  await happen(first as RightsOrder)
  await submitRightsOrder()
  const [latest, ...others] = await newOrders()
  expect(others).toHaveLength(count - 1)
  expect(payRightsOrder).toHaveBeenLastCalledWith({ id: latest?.id, payOrderId: latest?.payOrderId })
})

test('a product that could not be read has no price until a retry brings it', async () => {
  await backend.fail('/rights/order/pre-create', { status: 500 })
  const { isUnread, offer, previewSilently } = await confirmPage(CARD)
  expect(isUnread.value).toBe(true)
  await previewSilently()
  expect([isUnread.value, offer.value.price]).toEqual([false, 490])
})

test('the product handed over holds over the query, and the preview over both', async () => {
  const { choice, offer } = await confirmPage(
    CARD,
    choiceOf(normalizeRightsProduct({ id: SOLD_OUT, type: 2, stock: 9 })),
  )
  choice.account = 'first'
  expect(offer.value).toMatchObject({ name: '橙子影视 会员季卡', obstacle: '暂不可购买' })
})

test.each([
  ['/rights/order/pre-create', { code: 1, msg: '商品已下架' }, '商品已下架', undefined],
  [CREATE, { code: 1, msg: '' }, '下单失败', undefined],
  [CREATE, { code: 0, data: { id: 5 } }, '未获取到支付单', undefined],
  [CREATE, { code: 0, data: 77 }, undefined, { payOrderId: 77 }],
])('%s answers %j', async (path, answer, toast, paid) => {
  const { submitRightsOrder } = await confirmPage(CARD)
  await backend.fail(path, { answer })
  await submitRightsOrder()
  expect([backend.toast(), vi.mocked(payRightsOrder).mock.lastCall?.[0]]).toEqual([toast, paid])
  expect(getStorage(LATEST_ORDER_KEY)).toBe('')
})

test('the result finds the order through its pay order, else takes the latest, but not for a lost line', async () => {
  await (await confirmPage(CARD)).submitRightsOrder()
  const [order] = await newOrders()
  expect(await resolveRightsOrderId({ id: '1' })).toBe(String(order?.id))
  await backend.fail('/pay/order/get', { status: 0 })
  await expect(resolveRightsOrderId({ id: '1' })).rejects.toThrow()
  removeStorage(LATEST_ORDER_KEY)
  expect(await resolveRightsOrderId({ id: String(order?.payOrderId) })).toBe(String(order?.id))
})

test('the next member cannot pay for the account of the one before', async () => {
  const { choice, offer } = await confirmPage(DIRECT)
  choice.account = 'first'
  await useUserStore().logout()
  await backend.settled()
  expect(offer.value.obstacle).toBe('请先输入充值账号')
})
