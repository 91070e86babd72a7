import { expect, test } from 'vitest'
import {
  amountParts,
  isAwaitingPayment,
  normalizeRightsOrderProduct,
  orderNotice,
  refundResult,
  rightsOrderStatus,
  type ShownOrder,
} from './order'

test.each<[ShownOrder, string, boolean]>([
  [{}, '处理中', false],
  [{ payStatus: 3, afterSaleStatus: 25 }, '退款失败，待核对', false],
  [{ payStatus: 0, afterSaleStatus: 20 }, '已退款', true],
  [{ orderStatus: 100, afterSaleStatus: 10 }, '退款处理中', false],
  [{ payStatus: 0, personalQrReview: true }, '已提交，等待审核', false],
  [{ payStatus: null, orderStatus: 40 }, '待支付', true],
  [{ payStatus: 2, orderStatus: 100 }, '已取消', false],
  [{ orderStatus: 20 }, '充值失败，退款中', false],
  [{ orderStatus: 30 }, '退款中', false],
  [{ orderStatus: 90 }, '部分成功', false],
])('%j reads %s; it can be paid: %s', (order, text, canBePaid) => {
  expect([rightsOrderStatus(order).text, isAwaitingPayment(order)]).toEqual([text, canBePaid])
})

test.each<[ShownOrder, string | undefined, string | undefined]>([
  [{ afterSaleStatus: 15 }, '系统退款中', '现金将原路退回，算力将全额返还，请以退款状态为准。'],
  [{ afterSaleStatus: 15, thirdErrorMsg: '', endMsg: '账号有误' }, '系统退款中', '账号有误'],
  [{ afterSaleStatus: 25 }, '退款失败，待核对', '退款状态异常，请联系客服核对处理结果。'],
  [{ afterSaleStatus: 20, refundDesc: '已退回' }, '订单提示', '已退回'],
  [{ afterSaleStatus: 20 }, undefined, undefined],
])('the notice of %j', (order, title, text) => expect(orderNotice(order)).toEqual(title && { title, text }))

test('cash of 0 is shown, a discount of 0 is not', () => {
  const order = { channelPrice: 0, platformDiscountAmount: 0, computeDeductPrice: 490, computeAmount: '4.900' }
  expect(amountParts(order)).toEqual({ cash: '0', discount: '', compute: '4.9 / 4.9 算力' })
})

test('an order names what was paid and what came back, not what the product costs today', () => {
  const paid = { paymentAmount: 490, orderAmount: 990, channelPrice: 400, product: { vipPrice: 590, facePrice: 1090 } }
  expect(normalizeRightsOrderProduct(paid as ShownOrder)).toMatchObject({ price: 490, marketPrice: 990 })
  const refunded = { ...paid, afterSaleStatus: 20, channelRefundPrice: 250, refundComputeAmount: 1.5 }
  expect([paid, refunded].map(order => refundResult(order as ShownOrder))).toEqual(['', '现金 ¥2.5，算力 1.5'])
})
