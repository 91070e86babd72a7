import { isElectricity } from '@/biz/recharge/kinds'
import {
  creditingNote,
  DEFAULT_CREDITING_HOURS,
  isExpired,
  isUnderReview,
  rechargeOrderStatusText,
} from '@/biz/recharge/order'
import { uncreditedAmount } from '@/biz/recharge/payment'
import { numberOf } from '@/biz/recharge/pricing'
import {
  RECHARGE_ORDER_STATUS as ORDER,
  RECHARGE_PAY_STATUS as PAY,
  RECHARGE_AFTER_SALE_STATUS,
  type RechargeOrder,
} from '@/tamsel/api/recharge'
import { formatDateText } from '@/tamsel/helper/date'

export const RECHARGE_DETAIL_STATE = {
  UNPAID: 0,
  RECHARGING: 1,
  CREDITED: 2,
  REFUNDED: 3,
  PARTLY_CREDITED: 4,
  PARTLY_REFUNDED: 5,
  FAILED: 6,
  FAILED_REFUNDED: 7,
  EXPIRED: 8,
  IN_REVIEW: 9,
} as const

const STATE = RECHARGE_DETAIL_STATE

export interface DetailState {
  detailType?: number
  stateText: string
  /** Stands beside the state. */
  stateTips?: string
  /** Stands under it. */
  note?: string
  refund?: 'due' | 'made'
}

export const COUNTDOWN_ENDED: DetailState = { detailType: STATE.EXPIRED, stateText: '订单已过期' }

function paidState(order: RechargeOrder): DetailState {
  const isRefunded = order.afterSaleStatus === RECHARGE_AFTER_SALE_STATUS.REFUNDED
  const refund = isRefunded ? 'made' : 'due'
  const endTime = formatDateText(order.thirdTime || order.updateTime)

  if (order.orderStatus === ORDER.FAILED) {
    const stateTips = order.thirdErrorMsg || '（充值失败,订单已取消）'
    const detailType = isRefunded ? STATE.FAILED_REFUNDED : STATE.FAILED
    return { detailType, stateText: '充值失败', stateTips, note: `失败时间：${endTime}`, refund }
  }
  if (order.orderStatus === ORDER.PARTLY_CREDITED) {
    const stateTips = `（成功到账 ${numberOf(order.successPrice)}元，未成功 ${uncreditedAmount(order)}元）`
    const detailType = isRefunded ? STATE.PARTLY_REFUNDED : STATE.PARTLY_CREDITED
    return { detailType, stateText: '部分充值完成', stateTips, note: `完成时间：${endTime}`, refund }
  }
  if (order.orderStatus === ORDER.REFUNDING || order.orderStatus === ORDER.REFUNDED)
    return { stateText: rechargeOrderStatusText(order.orderStatus) }
  if (order.orderStatus !== ORDER.CREDITED) {
    const hours = isElectricity(order.orderType) ? order.creditingTime : DEFAULT_CREDITING_HOURS
    return { detailType: STATE.RECHARGING, stateText: '充值中', note: creditingNote(hours) }
  }
  return isRefunded
    ? {
        detailType: STATE.REFUNDED,
        stateText: '订单 已退款',
        note: `退款时间：${formatDateText(order.updateTime)}`,
        refund,
      }
    : { detailType: STATE.CREDITED, stateText: '充值成功', note: `成功时间：${endTime}` }
}

export function detailState(order: RechargeOrder): DetailState {
  if (isUnderReview(order))
    return {
      detailType: STATE.IN_REVIEW,
      stateText: '待审核',
      note: '已提交付款凭证，等待审核；审核期间请勿重复充值。',
    }
  if (isExpired(order)) return { detailType: STATE.EXPIRED, stateText: '已超时' }
  if (order.payStatus === PAY.UNPAID) return { detailType: STATE.UNPAID, stateText: '待支付' }
  return order.payStatus === PAY.PAID ? paidState(order) : { stateText: '' }
}

/** Money may have been sent to the collection code too late; its proof can be handed in until it has been given back. */
export const canSupplementPersonalQrPayment = (order: RechargeOrder, reviewStatus: string) =>
  isExpired(order) && Boolean(order.payOrderId) && reviewStatus !== 'BALANCE_REFUNDED'
