/*
 * Checks which stored install ids survive, how header text is cut down and which settings a native
 * host may be given.
 */
import { expect, test } from 'vitest'
import { getStorage, setStorage } from '@/kit/storage'
import { getInstallId, sanitizeHeaderValue } from './device'
import { buildHostRuntimeConfig } from './native-host/config'

// Fifteen characters are one too few, the second text fails by its blank, and the third is 8 × 8 =
// 64 characters, the longest allowed.
test.each([
  ['x'.repeat(15), false],
  ['sixteen characters', false],
  ['a.b_c:d-'.repeat(8), true],
])('a stored install id "%s" is kept: %s', (stored, isKept) => {
  setStorage('mrw_app_install_id', stored)
  const id = getInstallId()
  expect(id === stored).toBe(isKept)
  expect(getStorage('mrw_app_install_id')).toBe(id)
})

test('a header value loses what a header cannot carry, then its blanks, then its excess', () => {
  // Cleaning leaves " N12 Pro Max", trimming drops the first blank, and seven characters of the
  // rest are "N12 Pro".
  expect(sanitizeHeaderValue('青鸟 N12\r\n Pro Max', 7)).toBe('N12 Pro')
})

test.each([
  ['https://a.test', 'wss://a.test', '1', true],
  ['http://a.test', 'wss://a.test', 1, false],
  ['https://a.test', 'ws://a.test', 1, false],
  ['https://a.test', 'wss://a.test', 0, false],
  ['https://a.test', 'wss://a.test', 1.5, false],
  ['https://a.test', 'wss://a.test', 2 ** 31, false],
])('the host may be told %s, %s and tenant %s: %s', (api, socket, tenant, isValid) => {
  expect(buildHostRuntimeConfig(getInstallId(), api, socket, tenant) !== null).toBe(isValid)
})
