import type { StateTone } from '@/components/status-chip.vue'
import {
  RIGHTS_AFTER_SALE_STATUS as AFTER_SALE,
  RIGHTS_ORDER_STATUS as ORDER,
  RIGHTS_PAY_STATUS as PAY,
  type RightsOrder,
} from '@/tamsel/api/rights'
import { firstPresent, textOf } from '@/tamsel/helper/text'
import { kindOf, UNNAMED_PRODUCT } from './product'
import { formatFenAmount, toNumberOr } from './values'

/** An order, or the empty record that stands for one that has not loaded. */
export type ShownOrder = Partial<RightsOrder>

type Tone = 'success' | 'pending' | 'running' | 'warn' | 'danger' | 'gray'

/** An absent code is none of them; null and the empty text read as 0. */
const is = (code: unknown, ...codes: number[]) => codes.includes(Number(code))

/** Also while a payment proof is under review. */
export const isUnpaid = (order: ShownOrder) => is(order.payStatus, PAY.UNPAID)
export const isAwaitingPayment = (order: ShownOrder) => isUnpaid(order) && !order.personalQrReview
export const isRecharging = (order: ShownOrder) => is(order.orderStatus, ORDER.RECHARGING)
export const isDone = (order: ShownOrder) => is(order.orderStatus, ORDER.DONE)
const isRefunding = (order: ShownOrder) => is(order.afterSaleStatus, AFTER_SALE.REQUESTED, AFTER_SALE.REFUNDING)
const wasRefunded = (order: ShownOrder) => is(order.afterSaleStatus, AFTER_SALE.REFUNDED)
const hasRefundFailed = (order: ShownOrder) => is(order.afterSaleStatus, AFTER_SALE.REFUND_FAILED)

/** The first row that fits holds. An order's buttons do not follow it. */
const STATUS_ROWS: [fits: (order: ShownOrder) => boolean, text: string, tone: Tone][] = [
  [hasRefundFailed, '退款失败，待核对', 'danger'],
  [order => wasRefunded(order) || is(order.payStatus, PAY.REFUNDED), '已退款', 'gray'],
  [isRefunding, '退款处理中', 'warn'],
  [order => isUnpaid(order) && !!order.personalQrReview, '已提交，等待审核', 'pending'],
  [isUnpaid, '待支付', 'pending'],
  [order => is(order.payStatus, PAY.CANCELLED) || is(order.orderStatus, ORDER.CANCELLED), '已取消', 'gray'],
  [isDone, '充值成功', 'success'],
  [isRecharging, '充值中', 'running'],
  [order => is(order.orderStatus, ORDER.FAILED), '充值失败，退款中', 'danger'],
  [order => is(order.orderStatus, ORDER.REFUNDING), '退款中', 'warn'],
  [order => is(order.orderStatus, ORDER.PARTLY_DONE), '部分成功', 'warn'],
]

interface RightsOrderStatusView {
  text: string
  className: Tone
}

export function rightsOrderStatus(order: ShownOrder): RightsOrderStatusView {
  const [, text = '处理中', className = 'running'] = STATUS_ROWS.find(([fits]) => fits(order)) ?? []
  return { text, className }
}

export const STATE_TONES: Record<Tone, StateTone> = {
  success: 'green',
  pending: 'amber',
  running: 'blue',
  warn: 'amber',
  danger: 'red',
  gray: 'grey',
}

export const normalizeRightsOrderProduct = ({ product, ...order }: ShownOrder) => ({
  title: product?.name || order.productName || UNNAMED_PRODUCT,
  image: product?.picUrl || order.picUrl || '',
  type: kindOf(firstPresent(product?.type, order.productType)),
  description: product?.description || product?.introduction || order.description || '',
  price: toNumberOr(firstPresent(order.paymentAmount, product?.vipPrice, product?.price)),
  marketPrice: toNumberOr(firstPresent(order.orderAmount, product?.facePrice, product?.price, order.paymentAmount)),
})

/** What the detail has to say beyond the status, if anything. */
export function orderNotice(order: ShownOrder) {
  const message = firstPresent(order.thirdErrorMsg, order.endMsg, order.refundDesc)
  if (hasRefundFailed(order))
    return { title: '退款失败，待核对', text: message ?? '退款状态异常，请联系客服核对处理结果。' }
  if (isRefunding(order))
    return { title: '系统退款中', text: message ?? '现金将原路退回，算力将全额返还，请以退款状态为准。' }
  return message ? { title: '订单提示', text: message } : undefined
}

/** The parts of an order's amount, without their currency sign; one that the order does not have is empty. */
export function amountParts(order: ShownOrder) {
  const { platformDiscountAmount: discount, channelPrice: cash, computeDeductPrice: deducted } = order
  return {
    discount: toNumberOr(discount) > 0 ? formatFenAmount(discount) : '',
    cash: textOf(cash) ? formatFenAmount(cash) : '',
    compute: toNumberOr(deducted) > 0 ? `${formatFenAmount(deducted)} / ${toNumberOr(order.computeAmount)} 算力` : '',
  }
}

export const refundResult = (order: ShownOrder) =>
  wasRefunded(order)
    ? `现金 ¥${formatFenAmount(order.channelRefundPrice)}，算力 ${toNumberOr(order.refundComputeAmount)}`
    : ''
