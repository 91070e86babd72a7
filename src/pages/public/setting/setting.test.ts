import { expect, it } from 'vitest'
import { getStorageInfo, setStorage } from '@/kit/storage'
import { clearCache, formatCacheSize } from './cache'
import { checkText, versionText } from './versions'

it('clears what can be had again, and nothing else', () => {
  for (const key of ['searchHistory', 'eletricHistory', 'home_signature', 'token', 'cart-store']) setStorage(key, 1)
  clearCache()
  expect(getStorageInfo().keys.sort()).toEqual(['cart-store', 'token'])
})

it('writes sizes and versions', () => {
  expect([1023, 1536].map(formatCacheSize)).toEqual(['1023 KB', '1.5 MB'])
  expect([versionText('3.0.5', 0), versionText('', 509)]).toEqual(['3.0.5 (-)', '- (509)'])
})

it.each([
  ['latest', false, '已是最新'],
  ['latest', true, '有新版本，建议更新'],
  ['installed-pending', false, '点击检查'],
  ['disabled', false, '点击检查'],
] as const)('after "%s", with a pending update: %s', (state, isPending, text) => {
  expect(checkText(state, isPending)).toBe(text)
})
