import { reactive, ref, shallowRef } from 'vue'
import { pictureOrFallback, withFallbackPicture } from '@/biz/storefront/fallback-catalogue'
import { isFavoriteExists } from '@/tamsel/api/product/favorite'
import { type GoodsSku, type GoodsSpu, getSettlementProduct, getSpuDetail } from '@/tamsel/api/product/spu'
import { type GoodsActivity, getActivityListBySpuId } from '@/tamsel/api/promotion/activity'
import { getCouponTemplateList, PRODUCT_SCOPE, takeCoupon } from '@/tamsel/api/promotion/coupon'
import { getRewardActivity } from '@/tamsel/api/promotion/reward-activity'
import { onMemberChange } from '@/tamsel/composables/on-member-change'
import { useAction } from '@/tamsel/composables/use-action'
import { useCountdown } from '@/tamsel/composables/use-countdown'
import { useLoad } from '@/tamsel/composables/use-load'
import { useTimer } from '@/tamsel/composables/use-timer'
import { sleep } from '@/tamsel/helper/async'
import { toast } from '@/tamsel/helper/toast'
import { currentTone, dataOf, quietly, succeeds, unwrap } from '@/tamsel/request'
import { readPastWrites } from '@/tamsel/request/writes'
import { useUserStore } from '@/tamsel/stores/user'
import { cheapestReducedSku, type GoodsOffers, mergeSkuPromotions } from './promotions'

const MOST_COUPONS = 10
const COUPON_RELOAD_MS = 1000
/** How long the goods wait for what is offered with them: drawn later, it would push down what is being read. */
const OFFERS_WAIT_MS = 300

const withSafePictures = (goods: GoodsSpu): GoodsSpu => ({
  ...withFallbackPicture(goods),
  sliderPicUrls: (goods.sliderPicUrls ?? []).map(pictureOrFallback),
})

/** Its `first` answer is asked for at once, beside the goods, and used for them if the member is still the same. */
function settlementReader(goodsId: string) {
  const ask = () => dataOf(getSettlementProduct(goodsId))
  const user = useUserStore()
  const wasSignedIn = user.isLogin
  const first = goodsId ? ask() : undefined
  let early = first
  const read = async () => {
    const answer = user.isLogin === wasSignedIn ? early : undefined
    early = undefined
    return (await answer) ?? ask()
  }
  return { first, read }
}

/** A goods item and all that is offered with it. Only the item itself is needed: whatever else fails is left out. */
export function useGoodsDetail(goodsId: string) {
  const settlement = settlementReader(goodsId)
  const user = useUserStore()
  const couponReload = useTimer()

  const goods = useLoad(readGoods, { onLoaded: loadMemberTerms })
  const selectedSku = shallowRef<GoodsSku>()
  const settlementSku = shallowRef<GoodsSku>()
  const offers = reactive<GoodsOffers>({ couponInfo: [] })
  const activityList = ref<GoodsActivity[]>([])

  async function readGoods(): Promise<GoodsSpu | undefined> {
    if (!goodsId) return undefined
    void loadActivities()
    const offered = Promise.all([settlement.first, loadCoupons()])
    const found = await unwrap(getSpuDetail(goodsId))
    await Promise.race([offered, sleep(OFFERS_WAIT_MS)])
    return found && { ...withSafePictures(found), favorite: goods.data?.favorite }
  }

  async function applySettlementPromotions({ skus }: GoodsSpu) {
    const alike = currentTone()
    const [entry, ...others] = (await settlement.read()) ?? []
    if (!entry || others.length > 0) return
    mergeSkuPromotions(skus ?? [], entry.skus ?? [])
    // A SKU that the picker holds is reported again with its promotion, and keeps the banner.
    if (!selectedSku.value) settlementSku.value = cheapestReducedSku(skus ?? [])

    const { rewardActivity } = entry
    if (!rewardActivity) return
    offers.rewardActivity = rewardActivity
    const reward = await alike(() => dataOf(getRewardActivity(rewardActivity.id)))
    if (reward) Object.assign(offers.rewardActivity, { startTime: reward.startTime, endTime: reward.endTime })
  }

  async function loadFavorite(item: GoodsSpu) {
    if (!user.isLogin) item.favorite = false
    else item.favorite = (await dataOf(readPastWrites(() => isFavoriteExists(goodsId)))) ?? item.favorite ?? false
  }

  async function loadMemberTerms(): Promise<void> {
    if (goods.data) await Promise.all([applySettlementPromotions(goods.data), loadFavorite(goods.data)])
  }

  async function loadCoupons() {
    const coupons = await dataOf(getCouponTemplateList(goodsId, PRODUCT_SCOPE.PRODUCT, MOST_COUPONS))
    if (coupons) offers.couponInfo = coupons
  }

  async function loadActivities() {
    activityList.value = (await dataOf(getActivityListBySpuId(goodsId))) ?? activityList.value
  }

  function holdSku(sku: GoodsSku | undefined) {
    selectedSku.value = sku
    settlementSku.value = sku
  }

  const { run: claimCoupon } = useAction(async (templateId: number) => {
    if (await succeeds(takeCoupon(templateId))) toast('领取成功')
    // Also after a refusal or a lost answer, which may mean that there is none left to take.
    couponReload.after(COUPON_RELOAD_MS, loadCoupons)
  })

  // A reduced price that runs out under the open page gives way to the next one.
  useCountdown(
    () => settlementSku.value?.promotionEndTime ?? undefined,
    () => quietly(loadMemberTerms),
  )

  // The login popup opens and closes over the page, which is not loaded again for it.
  onMemberChange(() => goods.data && Promise.all([loadMemberTerms(), loadCoupons()]))

  return { goods, selectedSku, settlementSku, offers, activityList, holdSku, claimCoupon }
}
