import { computed, shallowRef } from 'vue'
import { dedupeRechargeAccounts, type NormalAccount } from '@/biz/recharge/account'
import { offerStorage, peekStorage } from '@/kit/storage'
import { sameId } from '@/tamsel/helper/id'
import { itemsOf } from '@/tamsel/helper/list'
import type { Id } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'

/** Spelt as installed apps have stored it. */
const KEY = 'eletricHistory'

/** Older versions did not say whose an entry is. The next member to top up takes those over. */
type StoredEntry = { memberId?: Id } | null

/** The accounts last topped up on this phone. They tell where somebody lives, so each member sees only their own. */
export function useElectricHistory() {
  const user = useUserStore()
  const stored = shallowRef(itemsOf<StoredEntry>(peekStorage(KEY)))

  const isOwn = (entry: StoredEntry) => !entry?.memberId || sameId(entry.memberId, user.memberId)
  const history = computed(() => dedupeRechargeAccounts(stored.value.filter(isOwn)))

  function remember(account: NormalAccount) {
    const { memberId } = user
    const own = dedupeRechargeAccounts([account, ...history.value]).map(entry => ({ ...entry, memberId }))
    stored.value = [...own, ...stored.value.filter(entry => !isOwn(entry))]
    offerStorage(KEY, stored.value)
  }

  return { history, remember }
}
