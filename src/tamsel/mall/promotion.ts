import { type GoodsSpu, SETTLEMENT_PROMOTION, type SettlementProduct } from '@/tamsel/api/product/spu'
import type { RewardActivity, RewardRule } from '@/tamsel/api/promotion/reward-activity'
import { sameId } from '@/tamsel/helper/id'
import { ACTIVITY_STATUS } from './codes'
import { formatCouponAmount } from './coupon'

/** What cards and pickers call a reduced price, by its `promotionType`. */
export const PROMOTION_TAGS: Record<number, string> = {
  [SETTLEMENT_PROMOTION.LIMITED_TIME]: '限时优惠',
  [SETTLEMENT_PROMOTION.MEMBER]: '会员价',
}

export function activityStatus(startTime: number, endTime: number, now = Date.now()) {
  if (now < startTime) return ACTIVITY_STATUS.WAIT_START
  return now > endTime ? ACTIVITY_STATUS.END : ACTIVITY_STATUS.STARTED
}

type RewardRules = Partial<Pick<RewardActivity, 'rules' | 'conditionType'>> | null | undefined

const descriptions = (rules: readonly RewardRule[]) => rules.map(rule => rule.description).filter(Boolean)

export const rewardActivityRuleTexts = (activity: RewardRules) => descriptions(activity?.rules ?? [])

/** The rules by what they give, for the promotions popup. A kind that no rule gives has no group. */
export function rewardActivityRuleGroups(activity: RewardRules) {
  const rules = activity?.rules ?? []
  const threshold = ({ limit }: RewardRule) =>
    activity?.conditionType === 'COUNT' ? `满${limit}件` : `满${formatCouponAmount(limit)}元`
  return [
    { name: '满减', values: descriptions(rules.filter(rule => rule.discountPrice || !rule.freeDelivery)) },
    { name: '包邮', values: rules.filter(rule => rule.freeDelivery).map(rule => `${threshold(rule)}包邮`) },
  ].filter(({ values }) => values.length > 0)
}

function lowestPromotion({ skus }: SettlementProduct) {
  const promotions = (skus ?? []).flatMap(({ promotionType, promotionPrice }) =>
    promotionPrice ? { promotionType, promotionPrice } : [],
  )
  return promotions.sort((one, other) => one.promotionPrice - other.promotionPrice)[0]
}

/** Writes onto each goods record what its card shows: its lowest promotion price with the type, and its reward. */
export function mergeSettlementPromotions(
  goods: readonly Pick<GoodsSpu, 'id' | 'promotionType' | 'promotionPrice' | 'rewardActivity'>[],
  settlement: readonly SettlementProduct[] | null | undefined,
) {
  for (const item of goods) {
    const entry = settlement?.find(({ id }) => sameId(id, item.id))
    if (!entry) continue
    const promotion = lowestPromotion(entry)
    item.promotionType = promotion?.promotionType
    item.promotionPrice = promotion?.promotionPrice
    item.rewardActivity = entry.rewardActivity
  }
}
