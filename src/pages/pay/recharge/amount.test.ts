import { expect, test } from 'vitest'
import { topUpFault, topUpFen } from './amount'

test.each<readonly [string, number | string]>([
  ['10', 1000],
  ['1.005', 101],
  ['0.005', 1],
  ['0.004', '充值金额最低为0.01元'],
  ...['', '0', '0.00', '-5', 'abc'].map(typed => [typed, '请输入正确的充值金额'] as const),
])('"%s" gives %s', (typed, outcome) => {
  expect(topUpFault(typed) || topUpFen(typed)).toBe(outcome)
})
