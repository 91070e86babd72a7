import { afterEach, expect, test, vi } from 'vitest'
import { getStorage, setStorage } from '@/kit/storage'
import { useSearchHistory } from './use-search-history'

afterEach(() => vi.restoreAllMocks())

test.each([
  ['a known keyword moves to the front', [...'abc'], 'c', 'cab'],
  ['the eleventh drops the oldest', [...'abcdefghij'], 'k', 'kabcdefghi'],
  ['what is no list is no history', { a: 1 }, 'k', 'k'],
])('%s', (_name, stored, keyword, kept) => {
  setStorage('searchHistory', stored)
  useSearchHistory('searchHistory').remember(keyword)
  expect(getStorage('searchHistory')).toEqual([...kept])
})

test('a full storage does not stop a search', () => {
  localStorage.clear()
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(Storage.prototype, 'setItem').mockThrow(new Error('full'))
  const { historyList, remember } = useSearchHistory('searchHistory')
  remember('耳机')
  expect(historyList.value).toEqual(['耳机'])
})
