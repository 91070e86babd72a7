import { dropCopies } from '@/biz/copies'
import { getStorageInfo, removeStorage } from '@/kit/storage'

/** What goes besides the copies. The session, the persisted stores and drafts stay. */
const CACHE_KEYS = ['searchHistory', 'eletricHistory', 'rechargeSelectedCoupon', 'activity:manager-verify-result']

const isCacheKey = (key: string) => CACHE_KEYS.includes(key) || key.endsWith('_signature')

export const formatCacheSize = (kb: number) => (kb >= 1024 ? `${(kb / 1024).toFixed(1)} MB` : `${Math.round(kb)} KB`)

export function cacheSizeText() {
  try {
    return formatCacheSize(getStorageInfo().currentSize)
  } catch {
    return formatCacheSize(0)
  }
}

export function clearCache() {
  for (const key of getStorageInfo().keys.filter(isCacheKey)) removeStorage(key)
  dropCopies()
}
