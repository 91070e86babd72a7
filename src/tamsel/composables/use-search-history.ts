import { readonly, ref } from 'vue'
import { offerStorage, peekStorage } from '@/kit/storage'
import { itemsOf, unique } from '@/tamsel/helper/list'

const LONGEST_HISTORY = 10

/**
 * The keywords last searched for on this phone, the newest first, each once. Searching goes on when the storage is full
 * or blocked. Forgetting them removes the key, unless it `keepsKey`.
 */
export function useSearchHistory(storageKey: string, { keepsKey = false } = {}) {
  const historyList = ref(itemsOf(peekStorage(storageKey)).filter(keyword => typeof keyword === 'string'))

  function keep(keywords: string[]) {
    historyList.value = keywords
    offerStorage(storageKey, keywords.length > 0 || keepsKey ? keywords : undefined)
  }

  return {
    historyList: readonly(historyList),
    remember: (keyword: string) => keep(unique([keyword, ...historyList.value]).slice(0, LONGEST_HISTORY)),
    forgetAll: () => keep([]),
  }
}
