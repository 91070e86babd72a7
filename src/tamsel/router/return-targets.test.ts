/*
 * Runs each return-target sanitiser on raw addresses and compares the text it gives back. What
 * passes comes out rebuilt: decoded, without unknown fields and with the known ones in a fixed
 * order. What does not pass comes out as the empty text, not as an exception.
 */
import { expect, test } from 'vitest'
import {
  sanitizeBenefitRedirect,
  sanitizeLoginFrom,
  sanitizeModuleRedirect,
  sanitizeMovieRedirect,
  sanitizeRechargeRedirect,
} from './return-targets'

/**
 * Lacks `showId`, without which the seats page is refused; one row adds it and passes.
 */
const SEATS = '/pages/movie/seats?cityId=1&cinemaId=2&filmId=3&date=2026-01-01'

// A repeated field is refused even when both values agree, while an unknown one is only dropped.
// 'constructor' is tried as a page and as a field because plain objects inherit that name, so a
// bare lookup would find it.
test.each([
  [sanitizeRechargeRedirect, '%2Fpages%2Frecharge%2Findex%3Ftype%3D2', '/pages/recharge/index?type=2'],
  [sanitizeRechargeRedirect, '/pages/recharge/index?x=1', '/pages/recharge/index'],
  [sanitizeRechargeRedirect, '/pages/recharge/index?type=3', ''],
  [sanitizeRechargeRedirect, '/pages/recharge/index?type=1&type=1', ''],
  [sanitizeRechargeRedirect, '/pages/recharge/index?%zz=1', ''],
  [sanitizeBenefitRedirect, '/pages/recharge/index?type=1', '/pages/recharge/index?type=1'],
  [sanitizeBenefitRedirect, '/pages/benefit/detail?skuId=5&id=9&foo=1', '/pages/benefit/detail?id=9&skuId=5'],
  [sanitizeBenefitRedirect, '/pages/benefit/detail?id=&constructor=1', '/pages/benefit/detail'],
  [sanitizeBenefitRedirect, '/pages/benefit/detail?id=a=%26b', '/pages/benefit/detail?id=a%3D%26b'],
  [sanitizeBenefitRedirect, '/pages/benefit/detail?id=1&id=1', ''],
  [sanitizeBenefitRedirect, `/pages/benefit/detail?id=${'9'.repeat(257)}`, ''],
  [sanitizeBenefitRedirect, '/pages/benefit/detail?id=1#x', ''],
  [sanitizeBenefitRedirect, '/pages/benefit/detail?id=1?x', ''],
  [sanitizeBenefitRedirect, 'constructor', ''],
  [sanitizeMovieRedirect, `${SEATS}&showId=a-1`, `${SEATS}&showId=a-1`],
  [sanitizeMovieRedirect, SEATS, ''],
  [sanitizeMovieRedirect, '/pages/movie/order-detail?payOrderId=12', '/pages/movie/order-detail?payOrderId=12'],
  [sanitizeMovieRedirect, '/pages/movie/order-detail', ''],
  [sanitizeMovieRedirect, '/pages/movie/confirm?x=1', '/pages/movie/confirm'],
  [sanitizeModuleRedirect, 'module%3Aai-video', 'module:ai-video'],
  [sanitizeModuleRedirect, 'module:AI', ''],
  [sanitizeModuleRedirect, `module:${'a'.repeat(33)}`, ''],
  [sanitizeLoginFrom, '//pages/goods/index?id=1', '/pages/goods/index'],
  [sanitizeLoginFrom, '/pages/../admin', ''],
  [sanitizeLoginFrom, 'https://evil.test/pages/a', ''],
  [sanitizeLoginFrom, undefined, ''],
])('case %#: %o of %s gives "%s"', (sanitize, target, clean) => {
  // `toBe` compares the exact text, so encoding counts: the value 'a=%26b' must return as
  // 'a%3D%26b'.
  expect(sanitize(target)).toBe(clean)
})
