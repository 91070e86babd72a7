/*
 * Follows top-ups from precheck through payment to delivery and refund, and judges them by the
 * order's answer and by the wallet balance. The helpers chain the calls in the order they depend
 * on: a token is needed to create the order, and its pay order id to pay. Stepping the world's
 * time triggers delivery and the automatic refund.
 */
import { beforeEach, expect, test } from 'vitest'
import { granted, useStandIn } from '#sandbox/testing'
import { submitOrder } from '@/tamsel/api/pay/order'
import { afterSaleAdd, createRechargeOrder, getOrderInfo, precheckRechargeOrder } from '@/tamsel/api/recharge'
import { succeeds } from '@/tamsel/request'

const backend = useStandIn()
const MINUTE = 60_000
const BALANCE = 100_000

const balance = async () => (await backend.control<{ balance: number }>('assets')).balance

async function prechecked(rechargeAccount: string) {
  // Product 7002 has a denomination of 50 yuan and costs 4750 fen, from which the amounts below
  // follow.
  const request = { clientRequestNo: 'recharge-1', productId: 7002, rechargeAccount }
  return { ...request, preOrderToken: await granted(precheckRechargeOrder(request)) }
}

async function paidOrder(phone: string) {
  const { orderId = 0, payOrderId = 0 } = await granted(createRechargeOrder(await prechecked(phone)))
  await granted(submitOrder({ id: payOrderId, channelCode: 'wallet', channelExtras: {} }))
  return { orderNo: orderId }
}

beforeEach(async () => {
  await backend.signIn()
  // A fixed starting balance lets each test read the final cost as a plain difference.
  await backend.control('assets', { balance: BALANCE })
})

test('a token serves only its own request, and that makes one order', async () => {
  const request = await prechecked('13800138000')
  expect(await succeeds(createRechargeOrder({ ...request, rechargeAccount: '13800138001' }))).toBe(false)
  // The first call spends the token, so the second succeeds only because its request number leads
  // to the existing order.
  expect(await granted(createRechargeOrder(request))).toEqual(await granted(createRechargeOrder(request)))
  expect(await succeeds(createRechargeOrder({ ...request, clientRequestNo: 'recharge-2' }))).toBe(false)
})

// The cost is what stays paid after 72 hours. Ending in 7, half arrives and half of 4750 comes
// back; in 8, everything comes back; in 9, the order is still being cancelled, which brings no
// automatic refund.
test.each([
  ['0', { orderStatus: 100, successPrice: 50 }, 4750],
  ['7', { orderStatus: 90, successPrice: 25, refundPrice: 23.75 }, 2375],
  ['8', { orderStatus: 20, successPrice: 0, refundPrice: 47.5 }, 0],
  ['9', { orderStatus: 30 }, 4750],
])('a number that ends in %s ends as %j, and costs %i fen in the end', async (digit, ending, cost) => {
  const order = await paidOrder(`1380013800${digit}`)
  expect(await granted(getOrderInfo(order))).toMatchObject({ payStatus: 1, orderStatus: 10 })
  await backend.stepTime(MINUTE)
  expect(await granted(getOrderInfo(order))).toMatchObject(ending)
  await backend.stepTime(72 * 60 * MINUTE)
  expect(await balance()).toBe(BALANCE - cost)
})

test('an order has one open ticket, and is refunded once', async () => {
  const ticket = { ...(await paidOrder('13800138000')), reason: '未到账', contact: '', video: '' }
  await backend.control('endRechargeOrder', { orderStatus: 90, successPrice: 10 })
  expect([await succeeds(afterSaleAdd(ticket)), await succeeds(afterSaleAdd(ticket))]).toEqual([true, false])
  await backend.control('closeRechargeTicket', { refund: true })
  await backend.stepTime(72 * 60 * MINUTE)
  // 10 of 50 yuan arrived, so 0.8 × 4750 = 3800 fen came back and 950 stayed paid. The 72 hours
  // stepped before this would reveal a second, automatic refund.
  expect(await balance()).toBe(BALANCE - 950)
})
