import { reactive } from 'vue'
import { maskRechargeAccount } from '@/biz/recharge/account'
import { getRechargeOrderAccount, type RechargeOrder } from '@/tamsel/api/recharge'
import { dataOf, type Id } from '@/tamsel/request'

export type AccountReveal = ReturnType<typeof useAccountReveal>

/** The whole accounts that a page has fetched, and which of them it shows. Both end with the page. */
export function useAccountReveal() {
  const fullAccounts = reactive(new Map<Id, string>())
  const shown = reactive(new Set<Id>())

  const isShown = ({ id }: RechargeOrder) => shown.has(id)

  function textOf({ id, rechargeAccount, appRechargeUserOrderDetailRespVO: details }: RechargeOrder) {
    return maskRechargeAccount(fullAccounts.get(id) || rechargeAccount || details?.rechargeAccount, shown.has(id))
  }

  async function toggleAccount({ id }: RechargeOrder) {
    if (shown.delete(id)) return
    const account = fullAccounts.get(id) ?? (await dataOf(getRechargeOrderAccount(id)))
    if (!account) return
    fullAccounts.set(id, account)
    shown.add(id)
  }

  return { isShown, textOf, toggleAccount, maskAll: () => shown.clear() }
}
