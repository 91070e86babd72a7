import type { CreatedRightsOrder, RightsOrderRequest } from '@/tamsel/api/rights'
import { randomText } from '@/tamsel/helper/id'
import { firstPresent } from '@/tamsel/helper/text'
import type { Id } from '@/tamsel/request'
import type { Choice } from '../choice'
import { toNumberOr } from '../values'

const LONGEST_REQUEST_NO = 64

function obstacleOf({ productId, sku, stock, type, account }: Choice) {
  if (type === 'direct' && !account.trim()) return '请先输入充值账号'
  return (productId || sku.id) && stock > 0 ? '' : '暂不可购买'
}

/** What the confirm page shows of a choice. An order is always for one piece, so these are its totals too. */
export function offerOf(choice: Choice) {
  const { sku } = choice
  const price = toNumberOr(sku.price)
  const officialPrice = toNumberOr(firstPresent(sku.marketPrice, sku.facePrice, sku.price))
  const hours = toNumberOr(firstPresent(sku.raw?.thirdCardWarrantyHour, sku.thirdCardWarrantyHour))
  return {
    name: sku.title || sku.productTitle || `迅雷黄金会员-${sku.name || '1个月'}`,
    picture: sku.image || sku.picUrl || sku.raw?.picUrl,
    price,
    officialPrice,
    discount: Math.max(0, officialPrice - price),
    saving: toNumberOr(sku.save),
    warranty: hours > 0 ? `卡密质保：购买后 ${hours} 小时` : '卡密质保：以订单详情为准',
    /** Why it cannot be bought; empty when it can. */
    obstacle: obstacleOf(choice),
  }
}

export type Offer = ReturnType<typeof offerOf>

export const orderRequestOf = ({ productId, type, account }: Choice): RightsOrderRequest => ({
  productId,
  number: 1,
  ...(type === 'direct' && { rechargeAccount: account.trim() }),
})

export const newRightsClientRequestNo = (productId: Id) =>
  `rights-${productId || 'product'}-${Date.now()}-${randomText(8)}`.slice(0, LONGEST_REQUEST_NO)

/** A bare number or text is the pay order's id; a record that names no pay order has none. */
export function createdIds(created: CreatedRightsOrder | Id | null | undefined) {
  if (typeof created === 'number' || typeof created === 'string') return { payOrderId: created }
  return {
    id: created?.id || created?.orderId,
    payOrderId: created?.payOrderId || created?.payOrderIdStr || created?.payOrderNo,
  }
}
