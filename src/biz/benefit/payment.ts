import Big from 'big.js'
import {
  BENEFIT_ORDER_ACTION,
  type BenefitComputePayRequest,
  type BenefitOrder,
  type BenefitOrderAction,
} from '@/tamsel/api/benefit'
import type { Decimal } from '@/tamsel/api/values'
import { randomText } from '@/tamsel/helper/id'
import { withQuery } from '@/tamsel/helper/query'
import { CASHIER_PAGE } from '@/tamsel/platform/pay/routes'
import { isComputeOnly, isPlainDecimal, normalizeBenefitPrice } from './price'

/** An order as far as it has been loaded. */
type KnownOrder = Partial<BenefitOrder> | null | undefined

/** Made once per submission and kept after a failure, so that a retry carries the same number. */
export const newBenefitRequestId = () => `benefit-${Date.now()}-${randomText(10)}`

export const benefitActionAllowed = (order: KnownOrder, action: BenefitOrderAction) =>
  Array.isArray(order?.allowedActions) && order.allowedActions.includes(action)

/** Cash is taken only for exactly the order's cash part, and only after its compute part is held. */
export function canPayBenefitCash(order: KnownOrder, payOrderFen: number | string) {
  const { valid, cash, hasCompute } = normalizeBenefitPrice(order)
  return (
    valid &&
    cash > 0 &&
    cash === Number(payOrderFen) &&
    benefitActionAllowed(order, BENEFIT_ORDER_ACTION.PAY) &&
    (!hasCompute || order?.computeStatus === 'FROZEN')
  )
}

/** A balance that is not known covers nothing. */
export function computeCovers(available: Decimal | null | undefined, amount: string) {
  const known = typeof available === 'number' ? Number.isFinite(available) : isPlainDecimal(available ?? '')
  return known && Big(String(available)).gte(amount)
}

/** Compute that is frozen for the order has left the available balance already, so the balance no longer matters. */
export function canPayBenefitCompute(order: KnownOrder, available: Decimal | null | undefined) {
  if (order?.computeStatus === 'FROZEN') return true
  const price = normalizeBenefitPrice(order)
  return order?.computeStatus === 'NONE' && isComputeOnly(price) && computeCovers(available, price.compute)
}

type AddressedOrder = Partial<BenefitOrder> & Pick<BenefitComputePayRequest, 'id' | 'version'>

/** Whether the order can be paid in compute alone, and names the version that a payment must quote. */
export const isAwaitingCompute = (order: KnownOrder): order is AddressedOrder =>
  !!order?.id &&
  order.version !== undefined &&
  order.version !== null &&
  benefitActionAllowed(order, BENEFIT_ORDER_ACTION.PAY_COMPUTE) &&
  (order.computeStatus === 'NONE' || order.computeStatus === 'FROZEN') &&
  isComputeOnly(normalizeBenefitPrice(order))

/** The body of `payCompute`, or nothing unless the user has confirmed and the order can be paid in compute alone. */
export function benefitComputePayRequest(
  order: KnownOrder,
  confirmed: boolean,
  requestId: string,
): BenefitComputePayRequest | undefined {
  if (!confirmed || !requestId || !isAwaitingCompute(order)) return undefined
  return { id: order.id, version: order.version, requestId }
}

/** The cashier's address for an order that can be paid now; else empty. */
export function benefitPayUrl(order: KnownOrder) {
  const cashier = { orderType: 'benefit', benefitOrderId: order?.id }
  const paysInCompute: boolean = isAwaitingCompute(order)
  if (paysInCompute) return withQuery(CASHIER_PAGE, cashier)
  if (!order?.id || !order.payOrderId || !benefitActionAllowed(order, BENEFIT_ORDER_ACTION.PAY)) return ''
  const { valid, cash } = normalizeBenefitPrice(order)
  const namesNoPrice = (order.cashPrice ?? order.paymentMode ?? undefined) === undefined
  return namesNoPrice || (valid && cash > 0) ? withQuery(CASHIER_PAGE, { id: order.payOrderId, ...cashier }) : ''
}
