import { expect, test } from 'vitest'
import { type AlipayInvokeQuery, payDataOf, qrPicture } from './pay-data'

const PLAIN = { id: '7', channelCode: 'alipay_wap', channelExtras: {} }

type Case = [Partial<AlipayInvokeQuery>, object | undefined]

test.each<Case>([
  [{}, PLAIN],
  [
    { usePlimbit: 'true', plimbitDeductPrice: '10.9' },
    { ...PLAIN, usePlimbit: true, plimbitDeductPrice: 10 },
  ],
  [{ usePlimbit: '1', plimbitDeductPrice: '0' }, PLAIN],
  [{ usePlimbit: '1', plimbitDeductPrice: 'Infinity' }, PLAIN],
  [{ plimbitDeductPrice: '10' }, PLAIN],
  [
    { useCompute: '1', computeDeductPrice: '9180' },
    { ...PLAIN, useCompute: true, computeDeductPrice: 9180 },
  ],
  [{ useCompute: '1', computeDeductPrice: '-1' }, PLAIN],
  [{ id: '' }, undefined],
  ...['wallet', ' Wallet', 'compute', 'plimbit', 'mock', 'personal_qr'].map(
    (payment): Case => [{ payment }, undefined],
  ),
])('a link with %j submits %j', (query, payData) => expect(payDataOf({ id: '7', ...query })).toEqual(payData))

test('a long code is picture data, unless it is an address', () => {
  const long = 'A'.repeat(201)
  expect([long, `https://a.test/${long}`].map(qrPicture)).toEqual([
    `data:image/gif;base64,${long}`,
    `https://a.test/${long}`,
  ])
})
