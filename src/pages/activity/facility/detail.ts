// The rows of a facility's detail page, and what their buttons lead to.
import type {
  FacilityActivationOrder,
  FacilityCandidate,
  FacilityRunningList,
  RunningFacility,
} from '@/tamsel/api/energy/facility'
import { formatDecimal } from '@/tamsel/api/energy/helpers'
import type { Decimal } from '@/tamsel/api/values'
import { itemsOf } from '@/tamsel/helper/list'
import type { FacilityCard } from './cards'
import { art, FACILITY_KINDS, FACILITY_TYPE_CODES, upper } from './kinds'

const UNAVAILABLE = '暂不可激活'
const ACTIVATING = '激活中'

/**
 * Words the button by the candidate's action; one that is not listed reads as unavailable.
 */
const BUTTONS = new Map([
  ['ACTIVATE', '激活'],
  ['ACQUIRE_INPUT_ASSET', '获取激活资产'],
  ['COMPLETE_CONDITIONS', '完成激活条件'],
  ['WAIT_AUTO_ACTIVATION', '等待自动激活'],
])

export interface FacilityRow {
  /**
   * Unique across the three lists: each has its own prefix, and candidates add their index because
   * several may share a rule version.
   */
  key: string
  status: string
  metrics: { label: string; value: string }[]
  /** A running facility has none. */
  button?: string
  /** Without one the button is off. */
  candidate?: FacilityCandidate
}

/**
 * What the detail page is told about the card. A limit of 0 here may also mean that none is known
 * yet.
 */
export const detailQueryOf = (card: FacilityCard) => ({
  facilityTypeCode: card.facilityTypeCode ?? '',
  facilityTypeName: card.name,
  maxActiveCount: card.maxActiveCount ?? 0,
  activationType: card.activationType,
})

/**
 * The code decides first. If it is unknown, the words found in the name do, with HOST before the
 * rest: 机房主机 contains the words for room and host and shows the host.
 */
export function facilityPicture(code: string, name: string) {
  const named = FACILITY_KINDS.filter(({ word }) => name.includes(word))
  const known =
    FACILITY_KINDS.find(({ kind }) => FACILITY_TYPE_CODES[kind] === upper(code)) ??
    named.find(({ kind }) => kind === 'HOST') ??
    named[0]
  return known?.activeImage ?? art('medium-active-main')
}

/**
 * Orders and candidates leave out the second argument, so nothing counts as received and the whole
 * output remains: a total of 1250 gives 0 and 1,250.
 */
function metricsOf(
  { totalOutput, dailyEstimatedOutput }: Pick<RunningFacility, 'totalOutput' | 'dailyEstimatedOutput'>,
  { received, remaining }: { received: Decimal; remaining: Decimal } = { received: 0, remaining: totalOutput },
) {
  // The order of these keys is the order in which the figures appear in the row.
  const amounts = { 产出总量: totalOutput, 当前产出: received, 剩余产出: remaining, 每日上限: dailyEstimatedOutput }
  return Object.entries(amounts).map(([label, amount]) => ({ label, value: formatDecimal(amount, 6) }))
}

/**
 * Running facilities come first, then open orders, then candidates. An order has a button but no
 * candidate, so the button is off. A candidate is passed on even when it cannot be activated, so
 * that a tap can say why.
 */
export const facilityRows = (list: FacilityRunningList): FacilityRow[] => [
  ...itemsOf<RunningFacility>(list.runningFacilities).map(facility => ({
    key: `running-${facility.facilityId}`,
    status: '运行中',
    metrics: metricsOf(facility, { received: facility.receivedOutput, remaining: facility.remainingOutput }),
  })),
  ...itemsOf<FacilityActivationOrder>(list.activatingOrders).map(order => ({
    key: `activating-${order.activationOrderId}`,
    status: upper(order.activationStatus) === 'PENDING' ? '待处理' : ACTIVATING,
    metrics: metricsOf(order),
    button: ACTIVATING,
  })),
  ...itemsOf<FacilityCandidate>(list.activationCandidates).map((candidate, index) => ({
    key: `candidate-${candidate.ruleVersionId}-${index}`,
    status: candidate.canActivate ? '待激活' : UNAVAILABLE,
    metrics: metricsOf(candidate),
    button: BUTTONS.get(candidate.activationAction) ?? UNAVAILABLE,
    candidate,
  })),
]
