import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { openInAppWeb } from '@/kit/device'
import { definePages, getCurrentPages, reLaunch } from '@/kit/pages'
import { followHistory } from '@/kit/pages/history'
import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import type { PayOrder, PayParams } from '@/tamsel/api/pay/order'
import { manifestPageList } from '@/tamsel/router/routes'
import type { PlatformName } from '../name'
import { pay } from '.'
import { CASHIER_PAGE } from './routes'

vi.mock('@/kit/device', async original => ({ ...(await original()), openInAppWeb: vi.fn(async () => {}) }))

const SUBMIT = '/pay/order/submit'
const backend = useStandIn()
const phone = useSimulatedPhone()

for (const { path, style } of manifestPageList) definePages({ [path]: { style, load: async () => ({ default: {} }) } })
followHistory(() => {})

let order: PayOrder
const topUrl = () => getCurrentPages().at(-1)?.url
const bodiesOf = async (path: string) => (await backend.calls(path)).map(call => call.body)

function payOn(platform: PlatformName, channel: PayChannelCode, params?: PayParams) {
  phone.set('platform', platform)
  return pay(channel, 11, order.id, 1, params)
}

beforeEach(async () => {
  await backend.signIn()
  await backend.control('setPayApp', {
    channelList: ['wechat', 'wx_pub', 'wx_lite', 'jeepay_wx_pub', 'jeepay_ysf_wx_pub', 'alipay_wap'],
  })
  order = await backend.control('createPayOrder')
  await reLaunch(CASHIER_PAGE)
  vi.mocked(openInAppWeb).mockClear()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
})

afterEach(() => {
  vi.runOnlyPendingTimers()
  vi.useRealTimers()
})

test.each<[PlatformName, PayChannelCode, PayChannelCode, string]>([
  ['H5', 'alipay', 'alipay_wap', 'alipay'],
  ['H5', 'wechat', 'wechat', 'wechat'],
  ['WechatOfficialAccount', 'jeepay_wx_pub', 'jeepay_wx_pub', 'wechat'],
  ['WechatOfficialAccount', 'jeepay_ysf_wx_pub', 'jeepay_ysf_wx_pub', 'wechat'],
])('on %s, %s is submitted as %s and opens the pay page of %s', async (platform, payment, channelCode, site) => {
  expect(await payOn(platform, payment)).toBe('handedOff')
  expect(await bodiesOf(SUBMIT)).toMatchObject([{ channelCode }])
  expect(openInAppWeb).toHaveBeenCalledWith(expect.stringContaining(`https://pay.voltara.example/${site}?`))
})

test.each<[PayChannelCode, string, string]>([
  ['alipay_wap', 'javascript:alert(1)', '支付宝支付地址为空，请稍后重试'],
  ['jeepay_wx_pub', '{"data":{"url":"http://pay.test"}}', '微信支付地址为空，请稍后重试'],
  ['jeepay_wx_pub', '<html>', '发起支付失败，请稍后重试'],
])('a browser follows %s nowhere for %s', async (channel, displayContent, text) => {
  await backend.fail(SUBMIT, { answer: { code: 0, data: { displayContent } } })
  expect([await payOn('WechatOfficialAccount', channel), backend.toast()]).toEqual(['stopped', text])
  expect(openInAppWeb).not.toHaveBeenCalled()
})

test.each<[PlatformName, PayChannelCode, string]>([
  ['H5', 'alipay_app', '当前支付方式暂不可用'],
  ['H5', 'mch_wx', '当前支付方式暂不可用'],
  ['alipayMiniProgram', 'wallet', '当前支付方式暂不可用'],
  ['WechatMiniProgram', 'jeepay_wx_lite', '当前微信支付渠道配置不可用，请联系平台处理'],
])('on %s, %s submits nothing', async (platform, channel, text) => {
  expect([await payOn(platform, channel), backend.toast(), await bodiesOf(SUBMIT)]).toEqual(['stopped', text, []])
})

test.each<[PayParams, string]>([
  [{ usePlimbit: true, plimbitDeductPrice: 0 }, ''],
  [
    { useCompute: true, computeDeductPrice: 20, usePlimbit: true, plimbitDeductPrice: 10 },
    '&usePlimbit=1&plimbitDeductPrice=10&useCompute=1&computeDeductPrice=20',
  ],
])('the page of the link to copy is told of the deductions %j', async (params, query) => {
  await payOn('WechatMiniProgram', 'alipay_wap', params)
  await expect
    .poll(topUrl)
    .toBe(`/pages/pay/alipay_invoke/index?id=${order.id}&payment=alipay_wap&orderType=11&appId=1${query}`)
  expect(await bodiesOf(SUBMIT)).toEqual([])
})

test.each([
  ['ok', 'paid'],
  ['cancel', 'stopped'],
  ['fail', 'failed'],
])("when the bridge of WeChat's browser says %s, the attempt has %s", async (word, outcome) => {
  phone.script('requestPayment', { answer: { err_msg: `get_brand_wcpay_request:${word}` } })
  expect(await payOn('WechatOfficialAccount', 'wechat')).toBe(outcome)
  expect(phone.calls('requestPayment')).toMatchObject([
    { appId: expect.any(String), package: expect.stringContaining(order.no ?? '?') },
  ])
})

describe('in the WeChat mini program', () => {
  test.each([
    [{ errMsg: 'requestPayment:fail cancel' }, 'stopped', '支付已手动取消'],
    [
      { errMsg: 'requestPayment:fail', errCode: 0, permissionMsg: ' ', detail: '无权限' },
      'failed',
      'requestPayment:fail；0；无权限',
    ],
    [{}, 'failed', '微信支付拉起失败'],
  ])('the answer %j ends as %s', async (answer, outcome, text) => {
    phone.script('requestPayment', { answer })
    expect([await payOn('WechatMiniProgram', 'wx_lite'), backend.toast()]).toEqual([outcome, text])
  })

  test('neither an openid nor a signed value goes back to the backend', async () => {
    phone.script('requestPayment', { answer: { errMsg: 'requestPayment:ok' } })
    expect(await payOn('WechatMiniProgram', 'wechat', { channelExtras: { openid: 'x', scene: 'y' } })).toBe('paid')
    expect(await bodiesOf(SUBMIT)).toEqual([
      { id: order.id, appId: 1, channelCode: 'wx_lite', channelExtras: { scene: 'y' } },
    ])
    const fields = { timeStamp: true, nonceStr: true, packageValue: true, paySign: true }
    const logged = { payOrderId: order.id, errCode: '', signType: 'RSA', fields }
    await expect
      .poll(() => bodiesOf('/pay/order/client-pay-log'))
      .toEqual([
        { ...logged, event: 'invoke', errMsg: '' },
        { ...logged, event: 'success', errMsg: 'requestPayment:ok' },
      ])
  })

  test('nothing is submitted for a payer whom WeChat cannot name', async () => {
    phone.script('login', { answer: { errMsg: 'login:fail' } })
    await payOn('WechatMiniProgram', 'wx_lite')
    expect([backend.toast(), await bodiesOf(SUBMIT)]).toEqual(['微信身份刷新失败，请稍后重试', []])
  })
})
