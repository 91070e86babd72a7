import { expect, test } from 'vitest'
import { afterSaleLink } from './after-sale-link'
import { buildPaymentDetail } from './payment-detail'

test.each([
  [null, { computeDeductPrice: 1500 }, { isComboPay: true, channelPrice: 2500, paymentName: '算力+支付宝支付' }],
  ['余额', { computeDeductPrice: 1500.9 }, { computeDeductPrice: 1500, paymentName: '算力+余额' }],
  ['余额', { computeDeductPrice: 1500, channelPrice: 0 }, { channelPrice: 0 }],
  ['余额', { computeDeductPrice: 5000, channelPrice: null }, { channelPrice: 0 }],
  ['余额', { computeDeductPrice: -1 }, { isComboPay: false, channelPrice: 4000, paymentName: '余额' }],
  [null, { computeDeductPrice: 1 }, { channelLabel: '支付宝实付' }],
  ['支付宝 App 支付', { computeDeductPrice: 1 }, { channelLabel: '支付宝实付' }],
  ['余额', { computeDeductPrice: 1 }, { channelLabel: '实付现金' }],
  [null, {}, { isComboPay: false, paymentName: '-' }],
])('40 yuan paid through %s with %o', (payChannelName, payOrder, detail) =>
  expect(buildPaymentDetail({ payPrice: 4000, payChannelName }, payOrder)).toMatchObject(detail),
)

test.each([
  [12.5, '12.5'],
  ['300.000', '300'],
  ['0.1234565', '0.123457'],
  ['123456789012.000001', '123456789012.000001'],
  ['-2', '0'],
  ['many', '0'],
  [null, '0'],
])('the compute amount %j reads %s', (computeAmount, text) =>
  expect(buildPaymentDetail({ payPrice: 0 }, { computeAmount }).computeAmount).toBe(text),
)

test.each([
  [0, 0, undefined],
  [10, 0, { label: '申请售后', query: { orderId: 1, itemId: 2 } }],
  [30, 0, { label: '申请售后' }],
  [30, null, { label: '申请售后' }],
  [40, 0, undefined],
  [20, 10, { label: '退款中', query: { id: 3 } }],
  [40, 20, { label: '退款成功', query: { id: 3 } }],
])('in an order of state %i, a line of after-sale state %j leads to %o', (status, afterSaleStatus, link) =>
  expect(afterSaleLink({ id: 1, status }, { id: 2, afterSaleStatus, afterSaleId: 3 })).toEqual(
    link && expect.objectContaining(link),
  ),
)
