import { expect, test } from 'vitest'
import type { PayOrder, PayOrderType } from '@/tamsel/api/pay/order'
import {
  type ComputeTerms,
  computeDeduction,
  computeQuotaQuery,
  computeTerms,
  pureComputeCost,
  settledYuan,
  sliderPercent,
  yuanAtPercent,
} from './compute'

const termsOf = (orderType: PayOrderType, order: Partial<PayOrder> = {}, availableCompute = '0.29') =>
  computeTerms({ orderType, order: { price: 5050, ...order }, overview: { comboMaxRate: '10' }, availableCompute })

test.each<[string, ComputeTerms, Partial<ComputeTerms>]>([
  ["the member's rate", termsOf(11), { cap: 505, minimum: 51, largestPercent: 10, capText: '最高抵扣订单金额的10%' }],
  ["the order's rate first", termsOf(11, { computeComboMaxRate: 0 }), { cap: 0, largestPercent: 0 }],
  ['a cap of 0', termsOf(11, { computeComboMaxDeductPrice: 0 }), { cap: 0 }],
  ['a cap in fen', termsOf(1, { computeComboMaxDeductPrice: 800 }), { minimum: 100, capText: '最高抵扣￥8.00' }],
  [
    'a fixed deduction',
    termsOf(11, { computeComboMaxDeductPrice: 800, computeComboMinDeductPrice: 800 }),
    { isFixed: true, largestPercent: 0, capText: '固定抵扣￥8.00' },
  ],
  ['pure compute in the mall', termsOf('goods', { computeComboMaxRate: 100 }), { allowsPure: true }],
  ['and nowhere else', termsOf(1, { computeComboMaxRate: 100 }), { allowsPure: false, largestPercent: 0 }],
  ['a privilege order, to the last fen of the balance', termsOf('rights'), { cap: 29, minimum: 1 }],
])('terms: %s', (_, terms, expected) => {
  expect(terms).toMatchObject(expected)
})

test.each([
  ['', 505, '5.05'],
  ['1.005', 101, '1.01'],
  ['2', 200, '2'],
  ['2,5', 250, '2.50'],
  ['0.1', 10, '0.51'],
  ['99', 505, '5.05'],
  ['1.2.3', 0, '0.51'],
])('%j yuan deduct %i fen and settle at %j', (customYuan, fen, settled) => {
  const terms = termsOf(11)
  expect([computeDeduction({ mode: 'custom', customYuan }, terms), settledYuan(customYuan, terms)]).toEqual([
    fen,
    settled,
  ])
})

test('the slider stays where it is put, and never asks for less than the minimum', () => {
  const terms = termsOf(11)
  expect(yuanAtPercent(1, terms)).toBe('0.51')
  for (const percent of [1, 3, 10])
    expect(sliderPercent({ mode: 'custom', customYuan: yuanAtPercent(percent, terms) }, terms)).toBe(percent)
})

test('the fee is exact', () => {
  expect(Object.values(pureComputeCost(1010, 0.07)).map(String)).toEqual(['10.1', '7', '0.707', '10.807'])
})

test.each([
  ['2', '30', { quotaType: 'RECHARGE' }],
  [11, '30', { quotaType: 'MALL', merchantOrderId: 30 }],
  [11, 'T30', { quotaType: 'MALL' }],
  [16, '30', { quotaType: 'MALL' }],
  ['goods', '30', undefined],
  [4, '30', undefined],
])('an order of type %j numbered %j asks for the quota %j', (orderType, merchantOrderId, query) => {
  expect(computeQuotaQuery(orderType, merchantOrderId)).toEqual(query)
})
