// What beans (Plimbit) can take off a price. Deductions round down and beans needed round up, never the other way.
import Big from 'big.js'
import type { PlimbitSettings } from '@/tamsel/api/pay/channel'
import type { PayOrderType } from '@/tamsel/api/pay/order'
import { amountOf, whole } from '@/tamsel/helper/number'
import { firstPresent } from '@/tamsel/helper/text'
import { isBenefitOrderType } from '@/tamsel/platform/pay/order-types'
import { isFilmTicket, isPhoneOrPowerTopUp } from './order-types'

/** A custom count is a multiple of this. */
export const PLIMBIT_STEP = 100

const DEFAULT_MAX_RATE = 20
const DEFAULT_PER_YUAN = 100
/** Pay apps that are set to this rate charge the default one. */
const RETIRED_PER_YUAN = 1000

export type DeductionMode = 'none' | 'max' | 'custom'

export interface PlimbitDeduction {
  mode: DeductionMode
  fen: number
}

export interface BeanTerms {
  balance: number
  perYuan: number
  /** Percent of the price. */
  maxRate: number
  /** The most fen that the order lets beans pay; 0 when it takes none. */
  cap: number
  /** As much of the cap as the balance covers. */
  usable: number
  /** The beans that `usable` costs. */
  largestSpend: number
  largestCustomSpend: number
}

const fenForBeans = (beans: number, perYuan: number) => Big(beans).times(100).div(perYuan).round(0, Big.roundDown)

export const plimbitForAmount = (fen: number, perYuan: number) =>
  Big(fen).times(perYuan).div(100).round(0, Big.roundUp).toNumber()

const toStep = (beans: number) => beans - (beans % PLIMBIT_STEP)

export const takesBeans = (orderType: PayOrderType, pointOrder = false) =>
  !pointOrder && ![isFilmTicket, isPhoneOrPowerTopUp, isBenefitOrderType].some(holds => holds(orderType))

function plimbitDeductionCap(price: number, maxRate: number, limit: unknown) {
  const byRate = Math.floor((price * maxRate) / 100)
  return limit === undefined ? byRate : Math.min(byRate, whole(limit))
}

/** Each setting comes from the first of `sources` that has it. */
export function beanTerms(price: number, balance: number, sources: (PlimbitSettings | undefined)[]): BeanTerms {
  const setting = (name: keyof PlimbitSettings) => firstPresent(...sources.map(source => source?.[name]))
  const isOn = ['true', '1'].includes(String(setting('comboPayEnabled')))
  const maxRate = Math.min(100, whole(setting('comboPayMaxRate') ?? DEFAULT_MAX_RATE))
  const rate = amountOf(setting('comboPayPlimbitPerYuan')).toNumber()
  const perYuan = rate === 0 || rate === RETIRED_PER_YUAN ? DEFAULT_PER_YUAN : rate

  const cap = isOn ? plimbitDeductionCap(price, maxRate, setting('maxPlimbitDeductPrice')) : 0
  const usable = Math.min(cap, fenForBeans(balance, perYuan).toNumber())
  const largestSpend = Math.min(balance, plimbitForAmount(usable, perYuan))
  return { balance, perYuan, maxRate, cap, usable, largestSpend, largestCustomSpend: toStep(largestSpend) }
}

/** The field while the user types. */
export const typedCount = (text: string, terms: BeanTerms) =>
  String(Math.min(whole(text), terms.largestCustomSpend) || '')

/** The field once the user has left it: "150" → "100". */
export const settledCount = (text: string, terms: BeanTerms) => typedCount(String(toStep(whole(text))), terms)

export function beanDeduction(mode: DeductionMode, count: string, { usable, perYuan }: BeanTerms) {
  if (mode !== 'custom') return mode === 'max' ? usable : 0
  const beans = whole(count)
  return beans % PLIMBIT_STEP ? 0 : Math.min(usable, fenForBeans(beans, perYuan).toNumber())
}

/** Why a custom count cannot be confirmed, if it cannot. */
export function customCountFault(count: string, terms: BeanTerms) {
  if (whole(count) === 0) return '请输入抵扣Plimbit数量'
  if (whole(count) % PLIMBIT_STEP) return `请输入${PLIMBIT_STEP}的倍数`
  return beanDeduction('custom', count, terms) ? undefined : '当前Plimbit数量不可抵扣'
}
