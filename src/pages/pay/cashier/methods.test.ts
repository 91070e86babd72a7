import { expect, test } from 'vitest'
import '#sandbox/phone/testing'
import { normalizePersonalQrConfig } from '@/biz/personal-qr/config'
import { computeTerms } from './compute'
import { defaultPayment, type MethodFacts, methodNotes, payOrderMethods } from './methods'
import { canPay, cashDue, type PaymentChoice, planPayment, transferAmount } from './payment-plan'

const OVERVIEW = { enabled: true, availableCompute: '52.5', remainingQuota: '50', feeRate: '0.05' }

/** An order of ￥50.00 that compute may pay in full, by a member who can just afford every way. */
function factsOf(changes: Partial<MethodFacts> = {}, computeComboMaxRate = 100): MethodFacts {
  const { orderType = 11 } = changes
  return {
    orderType,
    channels: ['mock', 'wallet', 'alipay_app', { channelCode: 'compute' }],
    personalQr: normalizePersonalQrConfig({ qrCodeUrl: 'https://img.test/qr.png' }),
    walletBalance: 5000,
    compute: computeTerms({ orderType, order: { price: 5000, computeComboMaxRate } }),
    overview: OVERVIEW,
    hasBusinessOrder: true,
    ...changes,
  }
}

const NO_CODE = { personalQr: normalizePersonalQrConfig({ enabled: true }) }
const COMBINED = 'compute_alipay compute_wallet compute_personal_qr'
const REGULAR = 'alipay_app wallet mock personal_qr'

test.each<[string, MethodFacts, listed: string, chosen: string]>([
  ['everything', factsOf(), `compute ${COMBINED} ${REGULAR}`, 'alipay_app'],
  ['compute for a part', factsOf({}, 10), `${COMBINED} ${REGULAR}`, 'alipay_app'],
  ['compute switched off', factsOf({ overview: { enabled: false } }), REGULAR, 'alipay_app'],
  ['no business order', factsOf({ hasBusinessOrder: false }), REGULAR, 'alipay_app'],
  ['a wallet top-up', factsOf({ orderType: 20 }, 0), REGULAR, ''],
  ['a benefit', factsOf({ orderType: 'benefit', ...NO_CODE }, 0), 'alipay_app wallet', 'alipay_app'],
  ['no code to show', factsOf({ channels: ['personal_qr', 'mock', 'wallet'], ...NO_CODE }), 'wallet mock', 'wallet'],
  ['a privilege order', factsOf({ orderType: 4, channels: [] }), 'compute_personal_qr personal_qr', 'personal_qr'],
  [
    'a wallet that needs the help of compute',
    factsOf({ channels: ['wallet', 'compute'], walletBalance: 4500, ...NO_CODE }, 10),
    'compute_wallet (wallet)',
    'compute_wallet',
  ],
])('%s', (_, facts, listed, chosen) => {
  const methods = payOrderMethods(facts)
  expect(methods.map(({ value, disabled }) => (disabled ? `(${value})` : value)).join(' ')).toBe(listed)
  expect(defaultPayment(methods, facts.orderType, false)).toBe(chosen)
})

test.each([
  [{}, ['可用算力 52.5，本月剩余额度50']],
  [{ remainingQuota: '0', quotaLimited: false }, ['可用算力 52.5']],
  [{ availableCompute: '52.499999' }, ['可用算力 52.49，本月剩余额度50', '算力不足，需52.5']],
  [{ remainingQuota: '49.99', availableCompute: 0 }, ['可用算力 0，本月剩余额度49.99', '本月剩余额度不足，仅剩49.99']],
])('with the overview %j pure compute reads %j', (changes, notes) => {
  const [pure] = payOrderMethods(factsOf({ overview: { ...OVERVIEW, ...changes } }))
  expect(pure && methodNotes(pure, { isLoading: false, wallet: 0 })).toEqual(notes)
  expect(pure?.disabled).toBe(notes.length > 1)
})

function choose(value: string, { beans = 0, compute = 5000, orderType = 11, overview = OVERVIEW } = {}) {
  const facts = factsOf({ orderType, overview })
  const methods = payOrderMethods(facts)
  return {
    methods,
    method: methods.find(method => method.value === value),
    beanDeduction: beans,
    computeDeduction: compute,
    compute: facts.compute,
    merchantOrderId: 30,
    rechargeOrderId: 40,
  }
}

const launch = (channel: string, params: object) => ({ action: 'launch', channel, params })
const refuse = (reason: string) => ({ action: 'refuse', reason })
const ORDER = { merchantOrderId: 30 }
const BOTH_IDS = { ...ORDER, rechargeOrderId: 40 }
const beans = (plimbitDeductPrice: number) => ({ usePlimbit: true, plimbitDeductPrice })
const COMPUTE = { useCompute: true, computeDeductPrice: 800 }
const POOR = { ...OVERVIEW, availableCompute: '1' }

test.each<[string, PaymentChoice, due: number, plan: object]>([
  ['Alipay', choose('alipay_app'), 5000, launch('alipay_app', { usePlimbit: false, ...BOTH_IDS })],
  ['wallet and beans', choose('wallet', { beans: 1000 }), 4000, launch('wallet', { ...beans(1000), ...ORDER })],
  ['beans alone', choose('', { beans: 5000 }), 0, launch('plimbit', { ...beans(5000), ...ORDER })],
  ['beans alone, no proof', choose('personal_qr', { beans: 5000 }), 0, launch('plimbit', { ...beans(5000), ...ORDER })],
  ['nothing', choose('', { beans: 1000 }), 4000, refuse('请选择支付方式')],
  ['pure compute, beans resting', choose('compute', { beans: 5000 }), 5000, launch('compute', BOTH_IDS)],
  [
    'compute and Alipay',
    choose('compute_alipay', { compute: 800, beans: 1000 }),
    4200,
    launch('alipay_app', { ...COMPUTE, ...BOTH_IDS }),
  ],
  ['compute and wallet', choose('compute_wallet', { compute: 800 }), 4200, launch('wallet', { ...COMPUTE, ...ORDER })],
  ['a combination without compute', choose('compute_alipay', { compute: 0 }), 5000, launch('alipay_app', BOTH_IDS)],
  ['too little compute', choose('compute_alipay', { compute: 49 }), 4951, refuse('请输入至少￥0.50算力抵扣')],
  ['too much', choose('compute_alipay', { compute: 5001 }), 0, refuse('算力抵扣金额超出订单范围')],
  ['a combination filled up', choose('compute_wallet'), 0, launch('compute', BOTH_IDS)],
  ['filled up beyond the balance', choose('compute_wallet', { overview: POOR }), 0, refuse('算力不足，需52.5')],
  ['filled up outside the mall', choose('compute_wallet', { orderType: 1 }), 0, refuse('该商品未配置纯算力支付')],
  ['a transfer', choose('personal_qr'), 5000, { action: 'prove', params: {} }],
  [
    'compute and a transfer',
    choose('compute_personal_qr', { compute: 800 }),
    4200,
    { action: 'prove', params: COMPUTE },
  ],
  ['no transfer left', choose('compute_personal_qr'), 0, launch('compute', { rechargeOrderId: 40 })],
])('paying with %s', (_, choice, due, plan) => {
  expect([cashDue(choice), planPayment(choice)]).toEqual([due, plan])
})

test.each<[string, PaymentChoice, boolean]>([
  ['no method chosen yet', choose(''), true],
  ['a disabled method', choose('compute', { overview: POOR }), false],
  ['compute below the minimum', choose('compute_alipay', { compute: 49 }), false],
  ['no method to be had', { ...choose(''), methods: [] }, false],
  ['no method needed', { ...choose('', { beans: 5000 }), methods: [] }, true],
])('the pay button with %s', (_, choice, enabled) => {
  expect(canPay(choice)).toBe(enabled)
})

test('a transfer is for what the channel asks, else for the price without beans', () => {
  const withBeans = choose('personal_qr', { beans: 1000 })
  expect([transferAmount(withBeans, 4999), transferAmount(withBeans, 0)]).toEqual([4999, 5000])
  expect(transferAmount(choose('compute_personal_qr', { compute: 800 }), 4999)).toBe(4200)
})
