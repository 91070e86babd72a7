import { expect, test } from 'vitest'
import { isScannedLink } from './scan'

test.each([
  ['https://a.b', true],
  ['  http://a.b\n', true],
  ['ftp://files', true],
  ['http://a', false],
  ['http://a    ', false],
  ['见 https://voltara.example', false],
  ['javascript:alert(1)//http://', false],
])('%j is a link: %s', (text, isLink) => {
  expect(isScannedLink(text)).toBe(isLink)
})
