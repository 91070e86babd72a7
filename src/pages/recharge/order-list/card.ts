// What an order's card says and offers.
import { isExpired, isUnderReview, type Statuses } from '@/biz/recharge/order'
import type { StateTone } from '@/components/status-chip.vue'
import {
  RECHARGE_AFTER_SALE_STATUS as AFTER_SALE,
  RECHARGE_ORDER_STATUS as ORDER,
  RECHARGE_PAY_STATUS as PAY,
  type RechargeOrder,
} from '@/tamsel/api/recharge'
import { padTwoDigits } from '@/tamsel/composables/use-countdown'

interface Chip {
  text: string
  tone: StateTone
}

const UNDER_WAY: Chip = { text: '充值中', tone: 'blue' }

const PAID_CHIPS: Record<number, Chip> = {
  [ORDER.NOT_STARTED]: UNDER_WAY,
  [ORDER.TO_SUBMIT]: UNDER_WAY,
  [ORDER.SUBMITTING]: UNDER_WAY,
  [ORDER.RECHARGING]: UNDER_WAY,
  [ORDER.FAILED]: { text: '充值失败', tone: 'red' },
  [ORDER.CANCELLING]: { text: '撤单中', tone: 'blue' },
  [ORDER.PARTLY_CREDITED]: { text: '部分充值成功', tone: 'green' },
  [ORDER.CREDITED]: { text: '充值成功', tone: 'green' },
  [ORDER.REFUNDING]: { text: '退款中', tone: 'amber' },
  [ORDER.REFUNDED]: { text: '订单已退款', tone: 'grey' },
}

function paymentChip(order: Statuses): Chip | undefined {
  if (isUnderReview(order)) return { text: '待审核', tone: 'amber' }
  if (order.payStatus === PAY.UNPAID) return { text: '待付款', tone: 'amber' }
  return isExpired(order) ? { text: '已过期', tone: 'grey' } : undefined
}

export const stateChips = (order: Statuses) =>
  [paymentChip(order), order.payStatus === PAY.PAID ? PAID_CHIPS[order.orderStatus] : undefined].flatMap(
    chip => chip ?? [],
  )

export const awaitsPayment = ({ payStatus, orderStatus }: Statuses) =>
  payStatus === PAY.UNPAID && orderStatus === ORDER.NOT_STARTED

/** What an order becomes when its countdown ends; the backend is not asked. */
export const EXPIRED: Statuses = { payStatus: PAY.CLOSED, orderStatus: ORDER.CLOSED }

/** The minutes go beyond 59: 6000 → "100:00". */
export const countdownText = (seconds: number) =>
  `${padTwoDigits(Math.floor(seconds / 60))}:${padTwoDigits(seconds % 60)}`

export interface AfterSaleButton {
  text: string
  opens: 'application' | 'ticket' | 'order'
  /** The money is on its way back without a ticket. */
  isAutomatic?: true
}

const APPLY: AfterSaleButton = { text: '提交售后', opens: 'application' }
const ARRIVING: number[] = [ORDER.RECHARGING, ORDER.CREDITED]
const FALLEN_SHORT: number[] = [ORDER.FAILED, ORDER.PARTLY_CREDITED, ORDER.CANCELLING]

export function afterSaleButton(
  order: Pick<RechargeOrder, 'orderStatus' | 'afterSaleStatus' | 'isAfterSale'>,
): AfterSaleButton | undefined {
  const { orderStatus, afterSaleStatus, isAfterSale } = order
  const isArriving = ARRIVING.includes(orderStatus)
  if (!isArriving && !FALLEN_SHORT.includes(orderStatus)) return undefined
  if (afterSaleStatus === AFTER_SALE.REFUNDED) return { text: '订单已退款', opens: 'order' }
  if (afterSaleStatus === AFTER_SALE.IN_PROGRESS) return { text: '售后中', opens: 'ticket' }
  if (isArriving)
    return afterSaleStatus === AFTER_SALE.NONE || afterSaleStatus === AFTER_SALE.CLOSED ? APPLY : undefined
  if (orderStatus === ORDER.FAILED || isAfterSale !== 0) return APPLY
  return { text: '订单退款中', opens: 'order', isAutomatic: true }
}
