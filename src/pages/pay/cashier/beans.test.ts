import { expect, test } from 'vitest'
import type { PlimbitSettings } from '@/tamsel/api/pay/channel'
import {
  type BeanTerms,
  beanDeduction,
  beanTerms,
  customCountFault,
  settledCount,
  takesBeans,
  typedCount,
} from './beans'

const termsWith = (settings: PlimbitSettings, balance = 1234, price = 5000) =>
  beanTerms(price, balance, [settings, { comboPayEnabled: 'true' }])

test.each<[string, BeanTerms, Partial<BeanTerms>]>([
  ['a fifth of the price by default', termsWith({}), { cap: 1000, usable: 1000, largestSpend: 1000 }],
  ['no more than the balance', termsWith({}, 250), { cap: 1000, usable: 250, largestCustomSpend: 200 }],
  ['1000 a yuan counts as 100', termsWith({ comboPayPlimbitPerYuan: 1000 }), { perYuan: 100, usable: 1000 }],
  ['so does a rate below 0', termsWith({ comboPayPlimbitPerYuan: -5 }), { perYuan: 100 }],
  ['fen round down, beans up', termsWith({ comboPayPlimbitPerYuan: 150 }, 200), { usable: 133, largestSpend: 200 }],
  ['a cap of 0 is a cap', termsWith({ maxPlimbitDeductPrice: 0 }), { cap: 0 }],
  ['no cap is none', termsWith({ maxPlimbitDeductPrice: null, comboPayMaxRate: 250 }), { cap: 5000 }],
  ['the order switches off what the pay app allows', termsWith({ comboPayEnabled: false }), { usable: 0 }],
])('%s', (_, terms, expected) => {
  expect(terms).toMatchObject(expected)
})

test('top-ups, film tickets, benefits and points orders take no beans', () => {
  expect([1, '2', 3, 'benefit', 4, '11', 'goods'].filter(type => takesBeans(type))).toEqual([4, '11', 'goods'])
  expect(takesBeans(11, true)).toBe(false)
})

test.each([
  ['150', '150', '100', 0, '请输入100的倍数'],
  ['300', '300', '300', 300, undefined],
  ['9900', '1000', '1000', 1000, undefined],
  ['-3', '', '', 0, '请输入抵扣Plimbit数量'],
])('the count %j shows as %j, settles at %j and is worth %i fen', (count, typed, settled, fen, fault) => {
  const terms = termsWith({})
  expect([typedCount(count, terms), settledCount(count, terms)]).toEqual([typed, settled])
  expect([beanDeduction('custom', count, terms), customCountFault(count, terms)]).toEqual([fen, fault])
})

test('beans that are worth less than a fen cannot be confirmed', () => {
  expect(customCountFault('100', termsWith({ comboPayPlimbitPerYuan: 20_000 }))).toBe('当前Plimbit数量不可抵扣')
})
