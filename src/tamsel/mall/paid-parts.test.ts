/*
 * Checks how a price of 10000 fen is split between channel, compute and beans.
 */
import { expect, test } from 'vitest'
import { paidParts } from './paid-parts'

// Beans are the remainder: 10000 - 8000 leaves 2000. For `personal_qr` the missing 7 fen count as
// nothing, and the `compute` channel takes the whole price whatever `channelPrice` says.
test.each([
  ['money alone', { channelPrice: 10_000 }, [10_000, 0, 0]],
  ['nothing known', {}, [10_000, 0, 0]],
  ['compute and money', { channelPrice: 8000, computeDeductPrice: 2000, computeAmount: '20.000' }, [8000, 2000, 0]],
  ['compute alone', { channelCode: 'compute', channelPrice: 10_000, computeAmount: 105 }, [0, 10_000, 0]],
  ['beans and money', { channelCode: 'wallet', channelPrice: 8000 }, [8000, 0, 2000]],
  ['beans alone', { channelCode: 'plimbit', channelPrice: 0 }, [0, 0, 10_000]],
  ['a QR code that asks for a few fen less', { channelCode: 'personal_qr', channelPrice: 9993 }, [9993, 0, 0]],
])('100 yuan paid with %s', (_, payment, [channelPrice, computeDeductPrice, beanDeductPrice]) => {
  expect(paidParts(10_000, payment)).toMatchObject({ channelPrice, computeDeductPrice, beanDeductPrice })
})
