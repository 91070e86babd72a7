import type { PersonalQrConfig } from '@/biz/personal-qr/config'
import type { EnabledChannel, PayChannelCode } from '@/tamsel/api/pay/channel'
import type { PayOrderType } from '@/tamsel/api/pay/order'
import type { ComputePayOverview } from '@/tamsel/api/recharge'
import type { Decimal } from '@/tamsel/api/values'
import { IMAGE_HOST } from '@/tamsel/config'
import { benefitComputeText, computeText } from '@/tamsel/helper/amounts'
import { fenToYuan } from '@/tamsel/helper/money'
import { amountOf } from '@/tamsel/helper/number'
import { firstPresent } from '@/tamsel/helper/text'
import { channelCodesOf, paymentMethodList } from '@/tamsel/platform/pay/methods'
import { isBenefitOrderType, isPrivilegeOrderType } from '@/tamsel/platform/pay/order-types'
import { absoluteMediaUrl } from '@/tamsel/router/url'
import { type ComputeTerms, pureComputeCost } from './compute'
import { isWalletTopUp } from './order-types'

const ALIPAY_ICON = '/static/img/shop/pay/alipay.png'

/** One choice of the cashier's list. */
export interface PayMethod {
  value: string
  /** "combination" is compute plus a cash channel; "benefitCompute" pays a benefit's compute price. */
  kind: 'cash' | 'compute' | 'combination' | 'benefitCompute'
  /** The channel that is paid with. */
  channelValue: PayChannelCode
  title: string
  icon?: string
  disabled: boolean
  disabledReason?: string
  availableCompute?: Decimal
  /** Absent where no monthly quota applies; `null` when it is not known. */
  remainingQuota?: Decimal | null
  /** The compute that the backend holds for this order already. */
  frozenCompute?: Decimal
}

export interface MethodFacts {
  orderType: PayOrderType
  channels: EnabledChannel[]
  personalQr: PersonalQrConfig
  walletBalance: number
  compute: ComputeTerms
  overview?: ComputePayOverview
  availableCompute?: Decimal
  /** Compute is booked against the business order, so it needs one. */
  hasBusinessOrder: boolean
}

/** The methods that these channels switch on, apart from `unwanted`. */
export const cashMethods = (channels: readonly EnabledChannel[], unwanted: PayChannelCode[]) =>
  paymentMethodList(channels)
    .filter(({ value, disabled }) => !disabled && !unwanted.includes(value))
    .map((entry): PayMethod => ({ ...entry, kind: 'cash', channelValue: entry.value }))

function regularMethods({ orderType, channels, personalQr }: MethodFacts): PayMethod[] {
  const unwanted: PayChannelCode[] = isBenefitOrderType(orderType) ? ['mock'] : []
  if (!personalQr.qrCodeUrl) return cashMethods(channels, [...unwanted, 'personal_qr'])

  const methods = cashMethods(channels, unwanted)
  if (methods.some(({ value }) => value === 'personal_qr')) return methods
  const { title } = personalQr
  const icon = absoluteMediaUrl(ALIPAY_ICON, IMAGE_HOST)
  return [...methods, { value: 'personal_qr', kind: 'cash', channelValue: 'personal_qr', title, icon, disabled: false }]
}

/** The compute that the member can bring to this order, and what keeps it from paying the whole price. */
function computeOffer({ orderType, channels, compute, overview, availableCompute, hasBusinessOrder }: MethodFacts) {
  if (isPrivilegeOrderType(orderType)) return { funds: { availableCompute, remainingQuota: null } }
  if (!channelCodesOf(channels).includes('compute') || !hasBusinessOrder || overview?.enabled !== true) return undefined

  const { face, total } = pureComputeCost(compute.price, overview.feeRate)
  const available = amountOf(firstPresent(overview.availableCompute, availableCompute))
  const quota = overview.quotaLimited === false ? undefined : amountOf(overview.remainingQuota)
  const funds = { availableCompute: available.toFixed(), remainingQuota: quota?.toFixed() }
  if (quota?.lt(face)) return { funds, obstacle: `本月剩余额度不足，仅剩${quota.toFixed()}` }
  return { funds, obstacle: available.lt(total) ? `算力不足，需${total.toFixed()}` : undefined }
}

function combinationWith(channel: PayChannelCode) {
  if (channel.startsWith('alipay')) return { value: 'compute_alipay', name: '支付宝' }
  if (channel === 'wallet') return { value: 'compute_wallet', name: '余额' }
  return channel === 'personal_qr' ? { value: 'compute_personal_qr', name: '支付宝个人' } : undefined
}

function computeMethods(facts: MethodFacts, regular: PayMethod[]): PayMethod[] {
  const { cap, capText, allowsPure } = facts.compute
  const offer = computeOffer(facts)
  if (!offer || cap === 0) return []

  const pure: PayMethod = {
    ...offer.funds,
    value: 'compute',
    kind: 'compute',
    channelValue: 'compute',
    title: '纯算力支付',
    disabled: Boolean(offer.obstacle),
    disabledReason: offer.obstacle,
  }
  const combinations = regular.flatMap(({ channelValue }): PayMethod[] => {
    const combination = combinationWith(channelValue)
    if (!combination) return []
    const title = `算力+${combination.name}（${capText}）`
    return [{ ...offer.funds, value: combination.value, kind: 'combination', channelValue, title, disabled: false }]
  })
  return allowsPure ? [pure, ...combinations] : combinations
}

/** The list for a pay order: pure compute, the compute combinations, then the regular methods. */
export function payOrderMethods(facts: MethodFacts) {
  const { price, cap } = facts.compute
  const regular = regularMethods(facts)
  return [...computeMethods(facts, regular), ...regular].map(method => {
    const leastCash = method.kind === 'combination' ? price - cap : price
    return method.channelValue === 'wallet' ? { ...method, disabled: facts.walletBalance < leastCash } : method
  })
}

const PREFERRED = [/^alipay/, /^personal_qr$/, /^wx_lite$/, /^wallet$/, /./]

/**
 * An order with a proof comes back to that proof, and never to another payment by itself: its money may be on the way.
 * For a wallet top-up the user has to choose.
 */
export function defaultPayment(methods: PayMethod[], orderType: PayOrderType, hasProof: boolean) {
  const values = methods.filter(({ disabled }) => !disabled).map(({ value }) => value)
  if (hasProof) return values.find(value => value === 'personal_qr') ?? ''
  if (isWalletTopUp(orderType)) return ''
  return PREFERRED.flatMap(pattern => values.filter(value => pattern.test(value)))[0] ?? ''
}

export interface Balances {
  isLoading: boolean
  wallet?: number
  availableCompute?: Decimal
}

const walletText = (fen?: number) => (fen === undefined ? '暂未获取' : `${fenToYuan(fen)}元`)

function computeNote({ availableCompute, remainingQuota }: PayMethod, balances: Balances) {
  const available = availableCompute ?? balances.availableCompute
  const amount = balances.isLoading ? '查询中' : available === undefined ? '暂未获取' : computeText(available)
  return `可用算力 ${amount}${remainingQuota === undefined ? '' : `，本月剩余额度${computeText(remainingQuota)}`}`
}

/** The lines under a method's title. */
export function methodNotes(method: PayMethod, balances: Balances) {
  const { kind, channelValue, frozenCompute, disabledReason } = method
  return [
    kind !== 'cash' && computeNote(method, balances),
    channelValue === 'wallet' && `余额: ${walletText(balances.wallet)}`,
    frozenCompute && `本单已冻结 ${benefitComputeText(frozenCompute)} 算力，支付时从冻结算力扣除`,
    disabledReason,
  ].flatMap(note => note || [])
}
