import {
  MALL_ORDER_STATUS,
  ORDER_ITEM_AFTER_SALE_STATUS,
  type TradeOrder,
  type TradeOrderItem,
} from '@/tamsel/api/trade/order'

const { NONE, REFUNDING, REFUNDED } = ORDER_ITEM_AFTER_SALE_STATUS
const REFUNDABLE: number[] = [MALL_ORDER_STATUS.UNDELIVERED, MALL_ORDER_STATUS.DELIVERED, MALL_ORDER_STATUS.RECEIVED]

/** A line's button: to the after-sale that it has, else to the application while the order allows one. */
export function afterSaleLink(
  order: Pick<TradeOrder, 'id' | 'status'>,
  { id, afterSaleStatus, afterSaleId }: Pick<TradeOrderItem, 'id' | 'afterSaleStatus' | 'afterSaleId'>,
) {
  if (afterSaleStatus === REFUNDING || afterSaleStatus === REFUNDED) {
    const label = afterSaleStatus === REFUNDING ? '退款中' : '退款成功'
    return { label, variant: 'soft', path: '/pages/order/aftersale/detail', query: { id: afterSaleId } } as const
  }
  if ((afterSaleStatus ?? NONE) !== NONE || !REFUNDABLE.includes(order.status)) return undefined
  const query = { orderId: order.id, itemId: id }
  return { label: '申请售后', variant: 'plain', path: '/pages/order/aftersale/apply', query } as const
}
