// What compute can take off a price. One unit of compute covers one yuan.
import Big from 'big.js'
import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import { type PayOrder, PayOrderType, type PayParams } from '@/tamsel/api/pay/order'
import type { ComputePayOverview, ComputePayOverviewQuery } from '@/tamsel/api/recharge'
import type { Decimal } from '@/tamsel/api/values'
import { yuanText } from '@/tamsel/helper/amounts'
import { fenToYuan } from '@/tamsel/helper/money'
import { amountOf, whole } from '@/tamsel/helper/number'
import { firstPresent } from '@/tamsel/helper/text'
import { isMallOrderType, isPrivilegeOrderType, orderTypeIn } from '@/tamsel/platform/pay/order-types'
import type { Id } from '@/tamsel/request'
import type { DeductionMode } from './beans'

const { PHONE_RECHARGE, ELECTRIC_RECHARGE, FILM, DELIVERY, MALL, THIRD_RIGHTS } = PayOrderType

export interface ComputeDeduction {
  mode: DeductionMode
  /** As typed; it counts only in the mode "custom". */
  customYuan: string
}

/** All amounts are fen. */
export interface ComputeTerms {
  price: number
  cap: number
  capText: string
  minimum: number
  /** The cap is the only deduction to be had. */
  isFixed: boolean
  /** Compute may pay the whole price. */
  allowsPure: boolean
  /** Where the slider ends; 0 when there is no slider. */
  largestPercent: number
}

export interface ComputeFacts {
  order: Partial<PayOrder>
  orderType: PayOrderType
  overview?: ComputePayOverview
  availableCompute?: Decimal
}

/** Which monthly quota an order draws on; nothing for an order that has none to ask about. */
export function computeQuotaQuery(orderType: PayOrderType, merchantOrderId?: Id): ComputePayOverviewQuery | undefined {
  if (orderTypeIn(PHONE_RECHARGE, ELECTRIC_RECHARGE, FILM, DELIVERY)(orderType)) return { quotaType: 'RECHARGE' }
  if (!orderTypeIn(MALL, THIRD_RIGHTS)(orderType)) return undefined
  const id = Number(merchantOrderId)
  const namesOrder = orderTypeIn(MALL)(orderType) && Number.isSafeInteger(id) && id > 0
  return namesOrder ? { quotaType: 'MALL', merchantOrderId: id } : { quotaType: 'MALL' }
}

function computeDeductionCap({ order, orderType, availableCompute }: ComputeFacts, rate: number) {
  const cap = whole(firstPresent(order.computeComboMaxDeductPrice) ?? (whole(order.price) * rate) / 100)
  const isBoundByBalance = isPrivilegeOrderType(orderType) && availableCompute !== undefined
  return isBoundByBalance ? Math.min(cap, whole(amountOf(availableCompute).times(100))) : cap
}

function computeDeductionMinimum({ order, orderType }: ComputeFacts) {
  const onePercent = Math.ceil(whole(order.price) / 100)
  const floor = isPrivilegeOrderType(orderType) ? 1 : isMallOrderType(orderType) ? onePercent : 100
  return Math.max(floor, whole(order.computeComboMinDeductPrice))
}

export function computeTerms(facts: ComputeFacts): ComputeTerms {
  const { order, orderType, overview } = facts
  const price = whole(order.price)
  const rate = Math.min(100, whole(firstPresent(order.computeComboMaxRate, overview?.comboMaxRate)))
  const cap = computeDeductionCap(facts, rate)
  const setMinimum = whole(order.computeComboMinDeductPrice)
  const isFixed = setMinimum > 0 && setMinimum === cap
  const isPricedMallOrder = isMallOrderType(orderType) && price > 0
  const percent = isPricedMallOrder && !setMinimum ? Math.min(100, Math.floor((100 * cap) / price)) : 0
  const highest = rate > 0 && !whole(order.computeComboMaxDeductPrice) ? `订单金额的${rate}%` : yuanText(cap)
  return {
    price,
    cap,
    capText: isFixed ? `固定抵扣${yuanText(cap)}` : `最高抵扣${highest}`,
    minimum: computeDeductionMinimum(facts),
    isFixed,
    allowsPure: isPricedMallOrder && cap >= price,
    largestPercent: percent > 1 ? percent : 0,
  }
}

/** An empty field stands for the cap, and a comma for the point: some iPhones have no other key for it. */
const typedFen = (yuan: string, { cap }: ComputeTerms) =>
  yuan ? Math.min(cap, amountOf(yuan.replace(',', '.')).times(100).round().toNumber()) : cap

export function computeDeduction({ mode, customYuan }: ComputeDeduction, terms: ComputeTerms) {
  if (terms.isFixed || mode === 'max') return terms.cap
  return mode === 'custom' ? typedFen(customYuan, terms) : 0
}

export const minimumFault = (deduction: number, { minimum }: ComputeTerms) =>
  deduction > 0 && deduction < minimum ? `请输入至少${yuanText(minimum)}算力抵扣` : undefined

/** The field once the user has left it: between the minimum and the cap, "12.50" or "12". */
export function settledYuan(yuan: string, terms: ComputeTerms) {
  const fen = Math.min(terms.cap, Math.max(terms.minimum, typedFen(yuan, terms)))
  return fenToYuan(fen).replace(/\.00$/, '')
}

export function sliderPercent({ mode, customYuan }: ComputeDeduction, terms: ComputeTerms) {
  const fen = mode === 'custom' ? typedFen(customYuan, terms) : terms.cap
  return Math.max(1, Math.min(terms.largestPercent, Math.round((100 * fen) / terms.price)))
}

export const yuanAtPercent = (percent: number, { price, cap }: ComputeTerms) =>
  fenToYuan(Math.min(cap, Math.ceil((price * percent) / 100)))

/** What paying a whole price in compute costs, in compute. */
export function pureComputeCost(price: number, feeRate: unknown) {
  const face = Big(price).div(100)
  const rate = amountOf(feeRate)
  const fee = face.times(rate)
  return { face, feePercent: rate.times(100), fee, total: face.plus(fee).round(6) }
}

export type ComputeSplit = { channel: PayChannelCode; params: PayParams } | { refusal: string }

export function splitComputePayment(
  price: number,
  deduction: number,
  allowsPure: boolean,
  channel: PayChannelCode,
): ComputeSplit {
  if (deduction === 0) return { channel, params: {} }
  if (deduction < 0 || deduction > price) return { refusal: '算力抵扣金额超出订单范围' }
  if (deduction < price) return { channel, params: { useCompute: true, computeDeductPrice: deduction } }
  return allowsPure ? { channel: 'compute', params: {} } : { refusal: '该商品未配置纯算力支付' }
}
