import { readonly, ref } from 'vue'
import { getStorage, setStorage } from '@/kit/storage'

const HISTORY_KEY = 'searchHistory'
const LONGEST_HISTORY = 10

function readHistory() {
  try {
    const stored = getStorage(HISTORY_KEY)
    return Array.isArray(stored) ? stored.filter(keyword => typeof keyword === 'string') : []
  } catch {
    return []
  }
}

/** Searching goes on when the storage is full or blocked. */
function writeHistory(keywords: string[]) {
  try {
    setStorage(HISTORY_KEY, keywords.length > 0 ? keywords : undefined)
  } catch (error) {
    console.warn('[Search] The history was not saved', error)
  }
}

/** The keywords last searched for on this phone, the newest first, each once. */
export function useSearchHistory() {
  const historyList = ref(readHistory())

  function keep(keywords: string[]) {
    historyList.value = keywords
    writeHistory(keywords)
  }

  return {
    historyList: readonly(historyList),
    remember: (keyword: string) => keep([...new Set([keyword, ...historyList.value])].slice(0, LONGEST_HISTORY)),
    forgetAll: () => keep([]),
  }
}
