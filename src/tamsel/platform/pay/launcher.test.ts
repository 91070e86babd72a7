import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import type { PaymentAnswer } from '@/kit/host/payment'
import { messages } from '@/kit/messages/state'
import { definePages, getCurrentPages, redirectTo, reLaunch } from '@/kit/pages'
import { followHistory } from '@/kit/pages/history'
import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import type { PayOrder, PayOrderType, PayParams } from '@/tamsel/api/pay/order'
import { manifestPageList } from '@/tamsel/router/routes'
import { useProvider } from '../provider'
import { pay } from '.'
import { paymentMethodList } from './methods'
import { CASHIER_PAGE } from './routes'

const SUBMIT = '/pay/order/submit'
const backend = useStandIn()
const stack = () => getCurrentPages().map(page => page.url)

for (const { path, style } of manifestPageList) definePages({ [path]: { style, load: async () => ({ default: {} }) } })
followHistory(() => {})

let order: PayOrder
const payWith = (channel: PayChannelCode | '', params?: PayParams, orderType: PayOrderType = 11) =>
  pay(channel, orderType, order.id, 1, params)
const submitted = async () => (await backend.calls(SUBMIT)).map(call => call.body)
const answerSubmit = (answer: object) => backend.fail(SUBMIT, { answer })
const assets = () => backend.control('assets')

function sdkAnswers(answer: PaymentAnswer) {
  const requestPayment = vi.fn((_request, reply) => reply(answer))
  vi.stubGlobal('VoltaraPayment', { requestPayment })
  return requestPayment
}

/** Gives what the phone has been asked to open. */
function phoneOpens({ osName = 'android', ok = true } = {}) {
  const opened: string[] = []
  const opener = (way: string) => (url: string, reply: (answer: object) => void) => {
    opened.push(`${way} ${url}`)
    reply({ ok })
  }
  const device = { getDeviceInfo: () => ({ osName }), getAppInfo: () => undefined }
  vi.stubGlobal('VoltaraRuntime', { ...device, openUrl: opener('system'), openWeb: opener('in-app') })
  return opened
}

beforeEach(async () => {
  phoneOpens()
  await backend.signIn()
  await backend.control('assets', { balance: 10_000, beans: 1234, compute: '100' })
  await backend.control('setPayApp', {
    channelList: [
      'wallet',
      'compute',
      'wechat',
      'alipay_app',
      'alipay_wap',
      'jeepay_alipay_wap',
      'polling_alipay_jsapi',
    ],
  })
  order = await backend.control('createPayOrder', { price: 5000 })
  await reLaunch(CASHIER_PAGE)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
})

afterEach(() => {
  vi.runOnlyPendingTimers()
  vi.useRealTimers()
})

test('the wallet pays what the beans leave, once, however often the button is tapped', async () => {
  const params = { usePlimbit: true, plimbitDeductPrice: 1000, merchantOrderId: 77 }
  const outcomes = await Promise.all([payWith('wallet', params), payWith('wallet', params)])
  outcomes.push(await payWith('wallet', params))

  expect(outcomes.sort()).toEqual(['paid', 'stopped', 'stopped'])
  expect(await submitted()).toEqual([
    { id: order.id, appId: 1, channelCode: 'wallet', channelExtras: {}, usePlimbit: true, plimbitDeductPrice: 1000 },
  ])
  expect(await assets()).toEqual({ balance: 6000, beans: 234, compute: '100' })
  await expect.poll(stack).toEqual([`/pages/pay/result?id=${order.id}&orderType=11&payState=success`])
})

test.each<[PayChannelCode, object]>([
  ['wallet', { balance: 5000 }],
  ['compute', { compute: '47.5' }],
])('a %s payment whose answer was lost is found paid, and leads on as usual', async (channel, left) => {
  order = await backend.control('createPayOrder', { price: 5000, computeComboMaxRate: 100 })
  await backend.fail(SUBMIT, { drop: true })
  expect([await payWith(channel), backend.toast()]).toEqual(['paid', undefined])
  await expect.poll(stack).toEqual([`/pages/pay/result?id=${order.id}&orderType=11&payState=success`])
  expect(await assets()).toMatchObject(left)
})

test('while the order cannot be read either, nothing is called failed, and the next try takes no more', async () => {
  await backend.fail(SUBMIT, { drop: true })
  await backend.fail('/pay/order/get', { status: 500 })
  expect([await payWith('wallet'), backend.toast()]).toEqual(['handedOff', '支付结果待确认，请勿重复支付'])
  vi.runOnlyPendingTimers()

  expect([await payWith('wallet', { merchantOrderId: 77 }), backend.toast()]).toEqual(['paid', undefined])
  await expect.poll(stack).toEqual(['/pages/order/detail?id=77'])
  expect(await assets()).toMatchObject({ balance: 5000 })
})

test.each([
  [{ code: 1007007001, msg: '钱包余额不足' }, '钱包余额不足'],
  [{ code: 500, msg: '' }, '发起支付失败'],
  [{ code: 0, data: null }, '发起支付失败'],
])('the answer %j says %s and lets the user try again at once', async (answer, text) => {
  await answerSubmit(answer)
  expect([await payWith('wallet'), backend.toast(), stack()]).toEqual(['stopped', text, [CASHIER_PAGE]])
  expect(await payWith('wallet')).toBe('paid')
})

test.each<[PayChannelCode | '', string]>([
  ['', '请选择支付方式'],
  ['alipay', '当前支付方式暂不可用'],
  ['mch_wx', '当前支付方式暂不可用'],
  ['jeepay_kdb_alipay_wap', '当前支付方式暂不可用'],
])('%j submits nothing', async (channel, text) => {
  paymentMethodList([])
  expect([await payWith(channel), backend.toast(), await submitted()]).toEqual(['stopped', text, []])
})

test('a wrong WeChat account is said, and binding is offered', async () => {
  const bindNew = vi.spyOn(useProvider('wechat'), 'bindNew').mockResolvedValue(true)
  await answerSubmit({ code: 1, msg: '下单账号与支付账号不一致，请核实' })
  await payWith('wechat')
  expect(backend.toast()).toBe('下单账号与支付账号不一致，请核实')

  const [question] = messages.questions
  expect(question).toMatchObject({ options: { title: '微信支付', content: '请先绑定微信再使用微信支付' } })
  if (question?.kind === 'modal') question.confirm('')
  await expect.poll(() => bindNew).toHaveBeenCalled()
})

test.each<[PayChannelCode, string, string | undefined]>([
  ['alipay_app', '[paymentAlipay:62001]user cancel', '支付已手动取消'],
  ['wechat', 'cancel', undefined],
])('giving up in the SDK of %s leaves the cashier ready for another try', async (channel, reason, text) => {
  sdkAnswers({ ok: false, reason })
  expect([await payWith(channel), backend.toast(), stack()]).toEqual(['stopped', text, [CASHIER_PAGE]])
  sdkAnswers({ ok: true })
  expect(await payWith(channel)).toBe('paid')
})

test.each([
  ['8000', 'handedOff'],
  ['[paymentAlipay:6004]unknown', 'handedOff'],
  ['[paymentAlipay:6002]network', 'failed'],
  ['[paymentAlipay:4000]order 8000', 'failed'],
])('Alipay, answering %j, leaves the payment %s', async (reason, outcome) => {
  sdkAnswers({ ok: false, reason })
  expect(await payWith('alipay_app')).toBe(outcome)
  expect(backend.toast()).toBe(outcome === 'handedOff' ? '支付结果待确认，请勿重复支付' : undefined)
})

test("any other failure of the SDK opens the result, with a top-up's id for the next try", async () => {
  sdkAnswers({ ok: false, reason: 'declined' })
  expect(await payWith('alipay_app', { rechargeOrderId: 31 }, 1)).toBe('failed')
  await expect.poll(stack).toEqual([`/pages/pay/result?id=${order.id}&orderType=1&payState=fail&rechargeOrderId=31`])
})

test('an open SDK blocks its pay order for as long as it takes, and its answer replaces no other page', async () => {
  const requestPayment = vi.fn()
  vi.stubGlobal('VoltaraPayment', { requestPayment })
  const paying = payWith('alipay_app')
  const [, reply] = await vi.waitUntil(() => requestPayment.mock.lastCall, 10_000)
  vi.advanceTimersByTime(600_000)
  expect(await payWith('wallet')).toBe('stopped')

  await redirectTo('/pages/goods/list')
  reply({ ok: true })
  expect([await paying, backend.toast(), stack()]).toEqual(['paid', '支付成功', ['/pages/goods/list']])
})

test.each<[PayChannelCode, string, RegExp]>([
  ['alipay', 'android', /^in-app https:\/\/pay\./],
  ['jeepay_alipay_wap', 'ios', /^system https:\/\/pay\./],
  ['polling_alipay_jsapi', 'android', /^system alipays:/],
])('%s is handed off on %s, and can be tried again two seconds later', async (channel, osName, way) => {
  paymentMethodList(['alipay_wap'])
  const opened = phoneOpens({ osName })
  expect(await payWith(channel)).toBe('handedOff')
  vi.advanceTimersByTime(1999)
  expect(await payWith(channel)).toBe('stopped')
  expect([opened, stack()]).toEqual([[expect.stringMatching(way)], [CASHIER_PAGE]])
  vi.advanceTimersByTime(1)
  expect(await payWith(channel)).toBe('handedOff')
})

test.each<[PayChannelCode, string]>([
  ['alipay_wap', '未能打开支付宝，请稍后重试'],
  ['polling_alipay_jsapi', '未能打开支付宝，请确认已安装支付宝'],
])('a phone that cannot open %s frees the pay order at once', async (channel, text) => {
  phoneOpens({ ok: false })
  expect([await payWith(channel), backend.toast()]).toEqual(['stopped', text])
  expect(await payWith('wallet')).toBe('paid')
})

test.each<[PayChannelCode, string, string]>([
  ['alipay_app', '', '支付宝下单信息为空，请稍后重试'],
  ['alipay_wap', 'http://pay.test/', '支付宝支付地址为空，请稍后重试'],
  ['polling_alipay_jsapi', 'https://pay.test/?appId=1', '支付宝支付地址无效，请稍后重试'],
])('%s hands %j to nobody', async (channel, displayContent, text) => {
  const [opened, sdk] = [phoneOpens(), sdkAnswers({ ok: true })]
  await answerSubmit({ code: 0, data: { displayContent } })
  expect([await payWith(channel), backend.toast(), opened, sdk.mock.calls]).toEqual(['stopped', text, [], []])
})
