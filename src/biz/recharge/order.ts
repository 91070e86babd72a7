/*
 * Puts the status codes of a recharge order into words and decides from them what the member may
 * do with it. An order carries two statuses, one of its payment and one of its own, and the rules
 * here weigh them together. The texts and the rules for repeating and deleting turn a code into a
 * number first, so "100" works like 100. Nothing here changes an order or keeps state.
 */
import {
  OPEN_TICKET_STATUSES,
  RECHARGE_ORDER_STATUS as ORDER,
  RECHARGE_PAY_STATUS as PAY,
  RECHARGE_ORDER_TYPE,
  type RechargeAfterSaleTicket,
  type RechargeOrder,
  type RechargeOrderDetails,
} from '@/tamsel/api/recharge'
import { joinGiven } from './account'

export type Statuses = Pick<RechargeOrder, 'payStatus' | 'orderStatus'>

/** The words of the after-sale pages. The order list and the order detail each have words of their own. */
export const RECHARGE_ORDER_STATUS_TEXT: Record<number, string> = {
  [ORDER.NOT_STARTED]: '待支付',
  [ORDER.TO_SUBMIT]: '待提交',
  [ORDER.SUBMITTING]: '提交中',
  [ORDER.RECHARGING]: '充值中',
  [ORDER.FAILED]: '充值失败',
  [ORDER.CLOSED]: '已关闭',
  [ORDER.PARTLY_CREDITED]: '部分充值完成',
  [ORDER.CREDITED]: '充值成功',
  [ORDER.REFUNDING]: '退款中',
  [ORDER.REFUNDED]: '订单已退款',
  [ORDER.MANUAL_CHECK]: '待人工核查',
}

const ORDER_TYPE_TEXT: Record<number, string> = {
  [RECHARGE_ORDER_TYPE.ELECTRICITY]: '电费充值',
  [RECHARGE_ORDER_TYPE.PHONE]: '话费充值',
}

/**
 * The order of the entries is the order of the lines on the page, and the fields of one entry are
 * joined into a single value.
 */
export const RECHARGE_ORDER_META_FIELDS: Record<number, { label: string; fields: (keyof RechargeOrderDetails)[] }[]> = {
  [RECHARGE_ORDER_TYPE.ELECTRICITY]: [
    { label: '充值户号', fields: ['rechargeAccount'] },
    { label: '所属运营商', fields: ['cardType'] },
    { label: '充值地区', fields: ['province', 'city', 'area'] },
  ],
  [RECHARGE_ORDER_TYPE.PHONE]: [{ label: '充值号码', fields: ['rechargeAccount'] }],
}

/**
 * Widened to `number[]` so that `includes` accepts whatever number an order brings.
 */
const REPEATABLE: number[] = [ORDER.FAILED, ORDER.PARTLY_CREDITED, ORDER.CREDITED]

export const DEFAULT_CREDITING_HOURS = 72

/**
 * An undefined status becomes NaN, which is no key of the table, and so gets the general wording.
 */
export const rechargeOrderStatusText = (status: unknown) => RECHARGE_ORDER_STATUS_TEXT[Number(status)] ?? '处理中'

export const rechargeOrderTypeText = (orderType: unknown) => ORDER_TYPE_TEXT[Number(orderType)] ?? '充值订单'

/**
 * Each label stays even when `details` is missing, with an empty value; an order type without an
 * entry in the table gives no lines.
 */
export const orderMetaLines = (orderType: unknown, details?: RechargeOrderDetails | null) =>
  (RECHARGE_ORDER_META_FIELDS[Number(orderType)] ?? []).map(({ label, fields }) => {
    const parts = fields.map(field => details?.[field])
    return { label, value: joinGiven(parts, '-') }
  })

/**
 * 0 hours falls back to the default just as undefined does.
 */
export const creditingNote = (hours: number | undefined) =>
  `预计${hours || DEFAULT_CREDITING_HOURS}小时内充值成功，充值期间请不要在其他地方充值，否则会导致充值冲突，造成损失，平台不退款。`

export const isUnderReview = ({ payStatus, orderStatus }: Statuses) =>
  payStatus === PAY.PROOF_IN_REVIEW || orderStatus === ORDER.MANUAL_CHECK

export const isExpired = ({ payStatus, orderStatus }: Statuses) =>
  payStatus === PAY.CLOSED || orderStatus === ORDER.CLOSED

/**
 * A closed payment alone is not enough: the order itself must not have started, otherwise one
 * already being credited could be deleted.
 */
export const canDeleteExpiredRecharge = ({ payStatus, orderStatus }: Statuses) =>
  Number(orderStatus) === ORDER.CLOSED ||
  (Number(orderStatus) === ORDER.NOT_STARTED && Number(payStatus) === PAY.CLOSED)

/**
 * Whatever can be deleted as expired can also be repeated, so a new deletable case widens this
 * rule too.
 */
export const canRepeatRecharge = (order: Statuses) =>
  REPEATABLE.includes(Number(order.orderStatus)) || canDeleteExpiredRecharge(order)

export const isTicketOpen = ({ afterStatus }: Pick<RechargeAfterSaleTicket, 'afterStatus'>) =>
  OPEN_TICKET_STATUSES.includes(Number(afterStatus))
