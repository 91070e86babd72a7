import { expect, test } from 'vitest'
import type { PayOrder } from '@/tamsel/api/pay/order'
import { payOrderView } from './pay-order-view'

test.each<[Partial<PayOrder>, object]>([
  [
    {},
    {
      subject: 'Pelvanto订单',
      paidPrice: 5000,
      facts: { 支付时间: '--' },
      businessOrder: { path: '/pages/order/list' },
    },
  ],
  [{ status: 20 }, { status: { label: '已退款' } }],
  [{ status: 5 }, { status: { label: '处理中' } }],
  [{ channelPrice: 0 }, { price: 5000, paidPrice: 0 }],
  [{ channelOrderType: '15' }, { businessOrder: { path: '/pages/benefit/order-detail', params: { payOrderId: 9 } } }],
  [{ channelOrderType: 3 }, { businessOrder: { path: '/pages/movie/order-detail', params: { payOrderId: 9 } } }],
])('a pay order with %j', (fields, view) =>
  expect(payOrderView({ id: 9, no: 'P9', status: 10, price: 5000, ...fields })).toMatchObject(view),
)
