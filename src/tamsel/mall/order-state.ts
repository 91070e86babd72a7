// What a mall order's state is called, and what its buyer can do in it.
import { COMBINATION_RECORD_STATUS } from '@/tamsel/api/promotion/combination'
import { MALL_ORDER_STATUS, ORDER_DELIVERY_TYPE, type OrderButton, type TradeOrder } from '@/tamsel/api/trade/order'
import { PROMOTION_TYPE, unknownCodeText } from './codes'

type OrderState = Pick<TradeOrder, 'status'> &
  Partial<Pick<TradeOrder, 'type' | 'deliveryType' | 'commentStatus' | 'combinationRecordId' | 'buttons'>>

const { UNPAID, UNDELIVERED, DELIVERED, RECEIVED, CLOSED } = MALL_ORDER_STATUS

function wordsFor({ status, deliveryType, commentStatus }: OrderState): [text: string, description: string] {
  switch (status) {
    case UNPAID:
      return ['待付款', '请尽快完成支付，超时订单将自动关闭']
    case UNDELIVERED:
      return deliveryType === ORDER_DELIVERY_TYPE.PICK_UP
        ? ['待自提', '请到门店出示核销码领取商品']
        : ['待发货', '商家正在备货，请耐心等待']
    case DELIVERED:
      return ['待收货', '商品已发出，收到后请确认收货']
    case RECEIVED:
      return commentStatus ? ['已完成', '交易已完成，感谢您的支持'] : ['待评价', '已收到商品，说说您的使用感受吧']
    case CLOSED:
      return ['已关闭', '订单已关闭，如有需要请重新下单']
    default:
      return [unknownCodeText(status), '如有疑问请联系客服']
  }
}

export const orderStatusText = (order: OrderState) => wordsFor(order)[0]

export const orderStatusDescription = (order: OrderState) => wordsFor(order)[1]

/** The colour of a state chip, for an order or a group-buy record. Their only common code, 0, is a wait in both. */
export function orderStatusClass({ status }: { status: number }) {
  switch (status) {
    case UNPAID:
    case UNDELIVERED:
    case DELIVERED:
      return 'warning-color'
    case RECEIVED:
    case COMBINATION_RECORD_STATUS.SUCCEEDED:
      return 'success-color'
    case COMBINATION_RECORD_STATUS.FAILED:
      return 'danger-color'
    default:
      return 'info-color'
  }
}

function buttonsOfState({ status, commentStatus }: OrderState): OrderButton[] {
  switch (status) {
    case UNPAID:
      return ['cancel', 'pay']
    case DELIVERED:
      return ['express', 'confirm']
    case RECEIVED:
      return commentStatus ? ['express'] : ['express', 'comment']
    case CLOSED:
      return ['delete']
    default:
      return []
  }
}

/** Apply it again whenever the status changes. A group order has no group to show until it has been given a place. */
export function attachOrderButtons(order: OrderState) {
  const hasGroup = order.type === PROMOTION_TYPE.COMBINATION.type && order.combinationRecordId
  order.buttons = hasGroup ? [...buttonsOfState(order), 'combination'] : buttonsOfState(order)
}
