import { expect, test } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import type { EnabledChannel } from '@/tamsel/api/pay/channel'
import { withQuery } from '@/tamsel/helper/query'
import { appAlipayChannel, paymentMethodList } from './methods'
import { isAlipayStartLink, isPayPageAddress } from './pay-links'
import {
  alreadyPaidRoute,
  type PayRoute,
  payFailureRoute,
  payOrderListRoute,
  paySuccessRoute,
  walletRechargePayParams,
} from './routes'

const phone = useSimulatedPhone()

test.each<[EnabledChannel[], string[], string | undefined]>([
  [
    ['wallet', 'polling_alipay_jsapi', 'alipay_app', 'personal_qr'],
    ['polling_alipay_jsapi', 'alipay_app', 'personal_qr', 'wallet'],
    'alipay_app',
  ],
  [['alipay_wap', 'alipay_app'], ['alipay_app'], 'alipay_app'],
  [[{ channelCode: 'mock' }, { channelCode: 'alipay_wap' }], ['alipay_wap', 'mock'], 'alipay_wap'],
  [['jeepay_kdb_alipay_app'], ['jeepay_kdb_alipay_wap'], undefined],
  [['apple', 'wx_pub', 'wx_lite', 'jeepay_wx_pub', 'jeepay_kdb_alipay_wap', 'compute'], [], undefined],
])('the channels %j enable %j', (channels, enabled, alipay) => {
  const methods = paymentMethodList(channels)
  expect(methods.filter(method => !method.disabled).map(method => method.value)).toEqual(enabled)
  expect([appAlipayChannel(), methods.find(method => method.channelValue)?.channelValue]).toEqual([alipay, alipay])
})

test.each([
  ['H5', ['alipay_wap', 'jeepay_kdb_alipay_wap', 'wallet']],
  ['WechatOfficialAccount', ['jeepay_wx_pub', 'alipay_wap', 'jeepay_kdb_alipay_wap', 'wallet', 'jeepay_ysf_wx_pub']],
  ['WechatMiniProgram', ['wx_lite', 'alipay_wap', 'jeepay_kdb_alipay_wap', 'wallet', 'jeepay_ysf_wx_lite']],
  ['alipayMiniProgram', ['alipay_wap', 'wallet']],
])('of the same channels %s enables %j', (platform, enabled) => {
  phone.set('platform', platform)
  const methods = paymentMethodList([
    ...(['alipay_app', 'alipay_wap', 'polling_alipay_jsapi', 'jeepay_kdb_alipay_wap', 'wallet'] as const),
    ...(['wx_pub', 'wx_lite', 'jeepay_wx_pub', 'jeepay_wx_lite', 'jeepay_ysf_wx_pub', 'jeepay_ysf_wx_lite'] as const),
  ])
  expect(methods.filter(method => !method.disabled).map(method => method.value)).toEqual(enabled)
})

test.each([
  ['HTTPS://pay.test', true],
  ['https://pay.test/a?b=1#c', true],
  ['http://pay.test/', false],
  ['https:///a', false],
  ['https://pay.test/a b', false],
  ['javascript:alert(1)//https://pay.test', false],
])('%s as a pay page: %s', (address, passes) => expect(isPayPageAddress(address)).toBe(passes))

test.each([
  ['ALIPAYS://platformapi/startApp?page=1&appId=20#x', true],
  ['alipays://platformapi/startapp', false],
  ['alipays://platformapi/startapp?appid=20', false],
  ['alipays://platformapi/startapp?appId=&a=1', false],
  ['alipays://platformapi/startapp?a=1#&appId=20', false],
  ['alipays://platformapi/other?appId=20', false],
])("%s as Alipay's start link: %s", (link, passes) => expect(isAlipayStartLink(link)).toBe(passes))

test.each<[string, PayRoute]>([
  ['/pages/coupon/list', paySuccessRoute('coupon-package', 9)],
  ['/pages/active/privilege/pay-success?id=9&payOrderId=9', paySuccessRoute('4', 9)],
  ['/pages/pay/result?id=9&orderType=4&payState=fail', payFailureRoute(4, 9, '')],
  ['/pages/benefit/order-detail?payOrderId=9', alreadyPaidRoute('15', 9, 7)],
  ['/pages/order/detail?id=7', alreadyPaidRoute('goods', 9, 7)],
  ['/pages/pay/result?id=9&orderType=11&payState=success', alreadyPaidRoute(11, 9)],
  ['/pages/pay/result?id=9&orderType=1&payState=success', alreadyPaidRoute(1, 9, 7)],
  ['/pages/recharge/order-list?type=2', payOrderListRoute(1)],
  ['/pages/recharge/order-list?type=1', payOrderListRoute(' 2 ')],
  ['/pages/send/fastMail', payOrderListRoute(55)],
  ['/pages/benefit/order-list', payOrderListRoute('rights-product')],
  ['/pages/active/privilege/order-list', payOrderListRoute(16)],
  ['/pages/pay/recharge-log', payOrderListRoute('wallet-recharge')],
  ['/pages/order/list', payOrderListRoute(14)],
  ['/pages/order/list', payOrderListRoute(undefined)],
  ['/pages/order/list', payOrderListRoute(3, { pointOrder: true })],
])('a payment leads to %s', (url, { path, params }) => expect(withQuery(path, params)).toBe(url))

test.each([
  [
    { id: 3, rechargeOrderId: 4, payOrderId: 7 },
    { id: 7, orderType: 20, rechargeOrderId: 3 },
  ],
  [
    { rechargeOrderId: 4, payOrderId: 7 },
    { id: 7, orderType: 20, rechargeOrderId: 4 },
  ],
  [{ id: 3 }, null],
  [{ id: '', payOrderId: 7 }, null],
])('the wallet top-up %j opens the cashier with %j', (topUp, query) => {
  expect(walletRechargePayParams(topUp)).toEqual(query)
})
