import { expect, test } from 'vitest'
import type { CashierQuery, PayOrderType } from '@/tamsel/api/pay/order'
import { withQuery } from '@/tamsel/helper/query'
import { readCashierQuery, settledOrderType } from './query'
import { afterPaymentRoute, foundPaidRoute, type OrderIdentity } from './routes'

const payOrder = (query: object) => ({ mode: 'payOrder', query })

test.each<[CashierQuery, object]>([
  [{ id: '7' }, payOrder({ id: '7', orderType: '11', pointOrder: false })],
  [{ id: '7', pageType: '2' }, payOrder({ orderType: '3' })],
  [{ id: '7', pageType: '2', orderType: '1', pointOrder: '1' }, payOrder({ orderType: '1', pointOrder: true })],
  [
    { orderType: 'benefit', checkoutId: 5 },
    { mode: 'checkout', checkoutId: '5' },
  ],
  [{ orderType: '15', checkoutId: 5 }, payOrder({ orderType: 'benefit' })],
  [
    { orderType: '15', benefitOrderId: '9' },
    { mode: 'benefitCompute', benefitOrderId: '9' },
  ],
  [{ orderType: 'benefit', benefitOrderId: '9', id: '7' }, payOrder({ id: '7' })],
  [{ orderType: 'benefit', benefitOrderId: '9x' }, payOrder({ id: undefined })],
])('the query %j asks for %j', (query, task) => {
  expect(readCashierQuery(query)).toMatchObject(task)
})

test.each<[PayOrderType, PayOrderType | null, PayOrderType]>([
  ['11', 2, 2],
  ['11', 15, 'benefit'],
  ['goods', null, 'goods'],
  ['coupon-package', 14, 'coupon-package'],
  ['benefit', 11, 'benefit'],
])('asked as %j and known to the backend as %j, an order is %j', (asked, known, settled) => {
  expect(settledOrderType(asked, known)).toBe(settled)
})

const RESULT = '/pages/pay/result?id=7&orderType='

test.each<[Omit<OrderIdentity, 'id'>, watched: string, found?: string]>([
  [{ orderType: 11, merchantOrderId: 30 }, '/pages/order/detail?id=30'],
  [{ orderType: 11, pointOrder: true }, `${RESULT}11&pointOrder=1`],
  [{ orderType: 1, merchantOrderId: 30 }, `${RESULT}1`],
  [{ orderType: 20 }, `${RESULT}recharge&payState=success`],
  [{ orderType: 'wallet-recharge' }, `${RESULT}wallet-recharge`],
  [{ orderType: 'benefit' }, '/pages/benefit/order-detail?payOrderId=7'],
  [{ orderType: 'coupon-package' }, `${RESULT}coupon-package`, '/pages/coupon/list'],
  [{ orderType: 4 }, `${RESULT}4`, '/pages/active/privilege/pay-success?id=7&payOrderId=7'],
])('a paid order %j leads to %s', (...[order, watched, found = watched]) => {
  const routes = [afterPaymentRoute, foundPaidRoute].map(routeOf => routeOf({ id: 7, ...order }))
  expect(routes.map(({ path, params }) => withQuery(path, params))).toEqual([watched, found])
})
