import { computed, reactive, ref } from 'vue'
import { canPayBenefitCompute } from '@/biz/benefit/payment'
import { onShow, usePage } from '@/kit/pages'
import type { BenefitOrder } from '@/tamsel/api/benefit'
import { decimalOf, whole } from '@/tamsel/helper/number'
import { toast } from '@/tamsel/helper/toast'
import { quietly } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'

/**
 * What the member can pay with. Loading fails silently, and leaves what was known. `isHeld` says that the backend has set
 * beans or compute aside for the order at hand: the balances lack them then, though they can still pay it.
 */
export function useBalances(isHeld = () => false) {
  const page = usePage()
  const user = useUserStore()
  const isLoading = ref(false)
  const availableCompute = ref<string>()

  /** Resolves the available compute as of now, if it could be found out. */
  async function readAssets() {
    const fresh = decimalOf((await user.getInfo())?.energyAssets?.computeAvailable)?.toFixed()
    availableCompute.value = fresh ?? availableCompute.value
    return fresh
  }

  async function loadAssets() {
    isLoading.value = true
    const fresh = await readAssets()
    isLoading.value = false
    return fresh
  }

  /**
   * Looks at the balance once more before a benefit order is paid in compute, and tells the user if it falls short.
   * Whoever has left the cashier meanwhile pays nothing, as with money.
   */
  async function ensureCompute(order: BenefitOrder) {
    const available = order.computeStatus === 'FROZEN' ? undefined : await loadAssets()
    const isCovered = canPayBenefitCompute(order, available)
    if (!isCovered) toast(available === undefined ? '算力余额查询失败，请重试' : '可用算力不足')
    return isCovered && page.isTop
  }

  // Whoever was short of something may be back from topping it up.
  onShow(() => isLoading.value || quietly(() => Promise.all([isHeld() || readAssets(), user.getWallet()])))

  return reactive({
    isLoading,
    availableCompute,
    /** Absent until it is known. */
    wallet: computed(() => (user.userWallet.balance === undefined ? undefined : whole(user.userWallet.balance))),
    beans: computed(() => whole(user.userInfo.earning?.diamond ?? user.userInfo.point)),
    /** Loads the balances side by side with the order, and waits for all three. */
    loadWith: (order: Promise<unknown>) => Promise.allSettled([loadAssets(), user.getWallet(), order]),
    ensureCompute,
  })
}
