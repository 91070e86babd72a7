import { expect, test } from 'vitest'
import { topUpAmount } from './amount'

test.each<readonly [string, object]>([
  ['10', { fen: 1000 }],
  ['1.005', { fen: 101 }],
  ['0.005', { fen: 1 }],
  ['0.004', { refusal: '充值金额最低为0.01元' }],
  ...['', '0', '0.00', '-5', 'abc'].map(typed => [typed, { refusal: '请输入正确的充值金额' }] as const),
])('"%s"', (typed, amount) => {
  expect(topUpAmount(typed)).toEqual(amount)
})
