import { expect, test } from 'vitest'
import { formatFenAmount, formatRightsTime, normalizeRightsImageUrl, rightsDescriptionLines } from './values'

test.each([
  [990, '9.9'],
  [900, '9'],
  [999, '9.99'],
  [5, '0.05'],
  [10_000, '100'],
  ['free', '0'],
])('%s fen read %s', (fen, text) => expect(formatFenAmount(fen)).toBe(text))

test.each([
  [null, ''],
  [String(new Date(2026, 2, 4, 5, 6, 7).getTime()), '2026-03-04 05:06:07'],
  [new Date(2026, 2, 4, 5, 6, 7).getTime() / 1000, '2026-03-04 05:06:07'],
  ['2026-3-4 5:06:07', '2026-03-04 05:06:07'],
  ['2026-03-04T05:06:07', '2026-03-04 05:06:07'],
  ['长期有效', '长期有效'],
])('the time %s reads "%s"', (time, text) => expect(formatRightsTime(time)).toBe(text))

test.each([
  [' //img.example/a b.png ', 'https://img.example/a%20b.png'],
  ['https://img.example/a%20图.png', 'https://img.example/a%20%E5%9B%BE.png'],
  ['https://img.example/100%.png', 'https://img.example/100%25.png'],
  ['https://img.example/\ud800 .png', 'https://img.example/\ud800 .png'],
])('the picture address %j', (given, address) => expect(normalizeRightsImageUrl(given)).toBe(address))

test.each([
  ['<p>3、先兑换。</p>\n7.再使用', ['1、先兑换', '2、再使用']],
  ['9.9元开通。2.24小时到账。2026.12.31前有效', ['1、9.9元开通', '2、24小时到账', '3、2026.12.31前有效']],
  ['<p> </p><img src="a">', ['暂无商品说明，请以商品页面及实际履约结果为准。']],
])('the description %j', (text, lines) => expect(rightsDescriptionLines(text)).toEqual(lines))
