import { expect, test } from 'vitest'
import { parseCardSecret } from './card-secret'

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
