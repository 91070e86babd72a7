import { expect, test } from 'vitest'
import { withQuery } from '@/tamsel/helper/query'
import { nextSteps, type Payment } from './next-steps'
import type { PayResult } from './use-pay-result'

test.each<[PayResult, Partial<Payment>, number | undefined, string[]]>([
  ['unpaid', {}, 5, []],
  ['paid', {}, 1, ['查看订单 /pages/recharge/order-list?type=2']],
  ['paid', { orderType: 'recharge' }, undefined, ['查看订单 /pages/pay/recharge-log']],
  ['paid', { orderType: 'movie' }, undefined, ['查看订单 /pages/movie/order-detail?payOrderId=9']],
  ['paid', { pointOrder: true }, 2, ['查看订单 /pages/order/list']],
  ['paid', {}, 5, ['继续寄件 /pages/send/fastMail']],
  ['paid', {}, 55, ['查看订单 /pages/send/fastMail']],
  ['failed', { pointOrder: true }, 11, ['重新支付 /pages/pay/index?id=9&orderType=goods&pointOrder=1']],
  ['failed', { orderType: 1 }, 1, ['重新支付 /pages/pay/index?id=9&orderType=1&rechargeOrderId=70']],
  ['failed', { orderType: 1, rechargeOrderId: 3 }, 1, ['重新支付 /pages/pay/index?id=9&orderType=1&rechargeOrderId=3']],
  ['failed', { orderType: 5 }, 5, ['重新支付 /pages/pay/index?id=9&orderType=5', '返回寄件 /pages/send/fastMail']],
  ['closed', {}, 5, ['返回寄件 /pages/send/fastMail']],
  ['closed', {}, 11, []],
])('%s, opened with %j, of type %s', (result, query, channelOrderType, offered) => {
  const payment = { id: 9, orderType: 'goods', pointOrder: false, ...query }
  const steps = nextSteps(result, payment, { channelOrderType, merchantOrderId: 70 })
  expect(steps.map(({ label, path, params }) => `${label} ${withQuery(path, params)}`)).toEqual(offered)
})
