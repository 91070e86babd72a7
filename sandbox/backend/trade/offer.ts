/*
 * Works out the terms on which an activity sells a SKU in a draft. offerOf picks a builder by the
 * activity id the draft carries; the builder fetches the activity and its row for the SKU through
 * lookUp, then maps both to the common Offer shape. A missing activity or a SKU outside it is
 * refused on the way. Whether the activity is running is merely reported in isOpen, and enforcing
 * it is left to the caller.
 */
import type { OrderDraft } from '@/tamsel/api/trade/order'
import type { Id } from '@/tamsel/request'
import { findById, refuse } from '../core/area'
import type { World } from '../core/world'
import { activities, isRunning } from '../promotion/activities'

export const ORDER_KIND = { NORMAL: 0, SECKILL: 1, COMBINATION: 3, POINT: 4 }

/** The terms on which an activity sells one SKU. */
export interface Offer {
  type: number
  activityId: number
  isOpen: boolean
  /** Of one piece. */
  price: number
  /**
   * Points charged for one piece, beside its price. The quote multiplies them by the count.
   */
  point?: number
  /** The activity's own counts of pieces left, which a sale lowers beside the goods' stock. */
  stocks: { stock: number }[]
  /**
   * Both limits stay undefined for a group offer, which sets none.
   */
  limitPerOrder?: number
  limitPerMember?: number
}

function lookUp<Activity extends { id: number; products: { skuId: number }[] }>(
  list: Activity[],
  activityId: Id,
  skuId: Id,
): [Activity, Activity['products'][number]] {
  const activity = findById(list, activityId) ?? refuse(1013008000, '活动不存在')
  // Number() lets a SKU id given as text, such as '64301', match the numeric skuId.
  const product = activity.products.find(product => product.skuId === Number(skuId))
  return [activity, product ?? refuse(1013008001, '该规格不参与活动')]
}

/**
 * The stocks entries are the activity and its product row themselves, not copies, so lowering a
 * count through the offer lowers it there too.
 */
function seckillOffer(world: World, activityId: Id, skuId: Id): Offer {
  const [activity, product] = lookUp(activities(world).seckill, activityId, skuId)
  return {
    type: ORDER_KIND.SECKILL,
    activityId: activity.id,
    isOpen: isRunning(world, activity),
    price: product.seckillPrice,
    stocks: [activity, product],
    limitPerOrder: activity.singleLimitCount,
    limitPerMember: activity.totalLimitCount,
  }
}

function groupOffer(world: World, activityId: Id, skuId: Id): Offer {
  const [activity, { combinationPrice: price }] = lookUp(activities(world).combination, activityId, skuId)
  return {
    type: ORDER_KIND.COMBINATION,
    activityId: activity.id,
    isOpen: isRunning(world, activity),
    price,
    stocks: [],
  }
}

/**
 * The limit per order comes from the activity, but the limit per member comes from the product
 * row.
 */
function pointOffer(world: World, activityId: Id, skuId: Id): Offer {
  const [activity, product] = lookUp(activities(world).point, activityId, skuId)
  return {
    type: ORDER_KIND.POINT,
    activityId: activity.id,
    isOpen: true,
    price: product.price,
    point: product.point,
    stocks: [activity, product],
    limitPerOrder: activity.singleLimitCount,
    limitPerMember: product.count,
  }
}

/** The offer under which a draft buys a SKU; none for a normal order. */
export function offerOf(world: World, draft: OrderDraft, skuId: Id) {
  // The first id set decides, so a flash sale wins over a group and a group over points. With no
  // id set the result is undefined, and the SKU's own price applies.
  if (draft.seckillActivityId) return seckillOffer(world, draft.seckillActivityId, skuId)
  if (draft.combinationActivityId) return groupOffer(world, draft.combinationActivityId, skuId)
  if (draft.pointActivityId) return pointOffer(world, draft.pointActivityId, skuId)
}
