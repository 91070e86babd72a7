import { expect, test } from 'vitest'
import { amountText, signedYuan } from './amounts'

test.each([
  [0, '+0.00', '0.00'],
  [-1250, '-12.50', '-12.50'],
])('%i fen read %s as a movement and %s as an amount', (fen, movement, amount) =>
  expect([signedYuan(fen), amountText(fen)]).toEqual([movement, amount]),
)

test('an amount that has not come is no zero', () => expect(amountText(undefined)).toBe('--'))
