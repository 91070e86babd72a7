import { expect, test } from 'vitest'
import { parseCardSecret, warrantyEnd } from './card-secret'

test.each([
  [null, '', ''],
  [12, '', ''],
  [' \n', '', ''],
  ['AB-12', '卡密 AB-12', ''],
  ['12345678901234567890', '卡密 12345678901234567890', ''],
  ['null', '卡密 null', ''],
  ['{"pin":"7"}', '卡密 {"pin":"7"}', ''],
  ['{"pwd":"x","cardNo":"","code":0}', '卡号 0, 卡密 x', ''],
  ['{"cardNo":88123456789012345678,"pwd":"a\\"1:2"}', '卡号 88123456789012345678, 卡密 a"1:2', ''],
  ['{"qrCode":"a.png"}', '', 'a.png'],
  [{ link: 'https://a.example', image: 'a.png' }, '链接 https://a.example', 'a.png'],
])('the secret %j', (thirdCard, text, picture) => {
  const { lines, qrUrl } = parseCardSecret(thirdCard)
  expect([lines.map(({ label, value }) => `${label} ${value}`).join(', '), qrUrl]).toEqual([text, picture])
})

test('a card is under warranty until its own date, not until the day it was bought', () => {
  const order = { createTime: '2026-03-01 09:00:00', expireTime: '2026-03-31 09:00:00' } as object
  expect([warrantyEnd(order), warrantyEnd({ ...order, thirdCardWarrantyPeriod: '2026-03-04 09:00:00' })]).toEqual([
    '2026-03-31 09:00:00',
    '2026-03-04 09:00:00',
  ])
})
