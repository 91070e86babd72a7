import { expect, test } from 'vitest'
import '#sandbox/phone/testing'
import type { BenefitCheckout } from '@/tamsel/api/benefit'
import { type CheckoutFacts, checkoutMethods, keptChoice, quoteFault } from './benefit-quote'

const checkout: BenefitCheckout = {
  checkoutId: 9,
  paymentOptions: [
    { id: 1, paymentMode: 'FIXED', cashPrice: 6800, computeAmount: '0', channelCodes: ['mock', 'wallet', 'compute'] },
    {
      id: 2,
      paymentMode: 'RATIO',
      cashPrice: 4800,
      computeAmount: '20.50',
      channelCodes: ['alipay_app', 'personal_qr'],
    },
    { id: 3, paymentMode: 'FIXED', cashPrice: 0, computeAmount: '72' },
    { id: 4, paymentMode: 'FIXED', cashPrice: null, computeAmount: '1', channelCodes: ['wallet'] },
  ],
}

test('every valid option is listed by its channels, the quoted one at its quoted price', () => {
  const methods = checkoutMethods({ checkout, quote: { paymentOptionId: '2', cashPrice: 4300 } })
  expect(methods.map(({ value, title, cashPrice }) => [value, title, cashPrice])).toEqual([
    ['benefit-option:1:wallet', '余额支付', 6800],
    ['benefit-option:2:alipay_app', '支付宝支付 + 20.5 算力', 4300],
    ['benefit-option:3', '算力支付', 0],
  ])
})

test.each<[string, CheckoutFacts, number[]]>([
  ['an unknown balance', {}, [1]],
  ['a balance a trifle short', { availableCompute: '71.999999' }, [1, 2]],
  ['a locked option', { availableCompute: '72', lockedOptionId: '3' }, [3]],
  ['frozen compute', { checkout: { ...checkout, computeStatus: 'FROZEN' }, lockedOptionId: 2 }, [2]],
])('the options that can be chosen with %s', (_, facts, enabled) => {
  const methods = checkoutMethods({ checkout, ...facts })
  expect(methods.filter(({ disabled }) => !disabled).map(({ optionId }) => optionId)).toEqual(enabled)
})

test('a choice that is no longer possible is replaced only before the first quote', () => {
  const methods = checkoutMethods({ checkout })
  expect(keptChoice(methods, 'benefit-option:3', false)).toBe('benefit-option:1:wallet')
  expect(keptChoice(methods, 'benefit-option:3', true)).toBe('')
})

test.each([
  [{ paymentOptionId: '1', baseCashPrice: 500, cashPrice: '1' }, undefined],
  [{ paymentOptionId: 1, baseCashPrice: 0, cashPrice: 0 }, undefined],
  [{ paymentOptionId: 2, baseCashPrice: 500, cashPrice: 500 }, '报价方案不一致，请重试'],
  [{ paymentOptionId: 1, baseCashPrice: 500, cashPrice: 0 }, '现金报价无效'],
  [{ paymentOptionId: 1, baseCashPrice: 500, cashPrice: 1.5 }, '现金报价无效'],
])('the quote %j for option 1 is at fault: %s', (quote, fault) => {
  expect(quoteFault(quote, 1)).toBe(fault)
})
