// A card gathers what the home, the rules and the member's own list say about one facility.
import { ungrouped } from '@/biz/energy/figures'
import type { FacilityCounts, FacilityRule, HomeFacility, MyFacility } from '@/tamsel/api/energy/facility'
import { formatDecimal, formatTruncatedDecimal } from '@/tamsel/api/energy/helpers'
import { itemsOf } from '@/tamsel/helper/list'
import { decimalOf, whole } from '@/tamsel/helper/number'
import { FACILITY_KINDS, type FacilityKind, upper } from './kinds'

const USUAL_VIDEOS = 10
const UNKNOWN = '--'

type Terms = Pick<FacilityRule, 'facilityTypeCode' | 'ruleId' | 'activationMode' | 'inputAssetType' | 'inputAmount'>

export interface FacilityCard extends FacilityKind, Terms, Pick<HomeFacility, 'unavailableReasonMessage'> {
  locked: boolean
  /**
   * Kept in upper case by mergeHome, because it is compared with fixed words. Empty until the home
   * has named an action.
   */
  activationAction: string
  activeCount: number
  /** Absent until the backend has answered. */
  maxActiveCount?: number
  /** The output of one settlement, and of the facility's whole life. */
  single: string
  total: string
}

export interface VideoProgress {
  watched: number
  required: number
}

export const noVideos = (): VideoProgress => ({ watched: 0, required: USUAL_VIDEOS })

/** An iPhone plays no rewarded videos, so it is not offered what only they activate. */
export const platformCards = (isIos: boolean) =>
  FACILITY_KINDS.filter(({ activationType }) => !isIos || activationType !== 'video').map(
    (kind): FacilityCard => ({
      ...kind,
      locked: true,
      activationAction: '',
      activeCount: 0,
      single: UNKNOWN,
      total: UNKNOWN,
    }),
  )

/** An amount that may come with thousands separators; 0 for what is no number. */
export const plainAmount = (value: unknown) => decimalOf(ungrouped(value))?.toFixed() ?? '0'

/**
 * Falls back to the usual number of the kind as long as no limit is on the card.
 */
const mostOf = (card: FacilityCard) => card.maxActiveCount ?? card.usualMost

/** "2/6" */
export const activatedText = (card: FacilityCard) =>
  `${card.activeCount}/${card.activeCount > 0 ? Math.max(1, mostOf(card)) : mostOf(card)}`

/**
 * The first of the four fields that is present decides, even if a later one would be readable. One
 * that is no number leaves the card's own limit, or else the usual one, in place. A limit of 0 is
 * a number and is kept.
 */
export function facilityMaxActiveCount(card: FacilityCard, record: FacilityCounts) {
  const most =
    record.maxActiveCount ?? record.activationLimit ?? record.maxActivateCount ?? record.maximumActivationCount
  return decimalOf(most) ? whole(most) : mostOf(card)
}

/**
 * Moves the count upwards only, so a source that reports fewer, or nothing, cannot undo what is
 * already known to run.
 */
export function raiseCount(card: FacilityCard, count: unknown) {
  card.activeCount = Math.max(card.activeCount, whole(count))
}

/**
 * Lays the whole record over the card. Unlike raiseCount it also takes a lower count, and a record
 * without a count or limit keeps the card's.
 */
export function mergeHome(card: FacilityCard, record: HomeFacility) {
  const { name, activationType, lockedImage, activeImage, kind } = card
  const activeCount = whole(record.activeCount ?? record.activatedCount ?? card.activeCount)
  const maxActiveCount = facilityMaxActiveCount(card, record)
  // The last argument wins: it puts back what belongs to the kind, such as name and images, and
  // replaces raw counts from the record with the numbers worked out above. These must be read
  // before the record is laid over the card.
  Object.assign(card, record, { name, activationType, lockedImage, activeImage, kind, activeCount, maxActiveCount })
  card.activationAction = upper(card.activationAction)
}

/**
 * A rule replaces the input terms, the rule id and the code, also where it leaves them out.
 * Without a rule those stay as they are, and only the output of one settlement may come from the
 * member's own list.
 */
export function mergeRule(card: FacilityCard, rule: FacilityRule | undefined, mine: MyFacility | undefined) {
  const isGiven = (value: unknown) => value !== undefined && value !== null
  if (rule) {
    const { activationMode, inputAssetType, inputAmount, perSettlementOutput, totalComputingCapacity } = rule
    Object.assign(card, { activationMode, inputAssetType, inputAmount })
    card.ruleId = rule.id ?? rule.ruleId
    card.facilityTypeCode = rule.facilityTypeCode ?? rule.typeCode
    card.maxActiveCount = facilityMaxActiveCount(card, rule)
    // Padded to six places, so 1e-7 reads 0.000000; the total below drops trailing zeros.
    card.single = isGiven(perSettlementOutput)
      ? formatTruncatedDecimal(plainAmount(perSettlementOutput), 6, 6)
      : UNKNOWN
    card.total = isGiven(totalComputingCapacity) ? formatDecimal(plainAmount(totalComputingCapacity), 6) : UNKNOWN
    raiseCount(card, rule.activatedCount)
  }
  // The own figure is a fallback: a rule that gives an output, even an unreadable one, keeps it
  // out.
  if (!isGiven(rule?.perSettlementOutput) && isGiven(mine?.perSettlementOutput))
    card.single = formatDecimal(mine?.perSettlementOutput, 6)
}

/** Nothing when no condition of the record counts videos. */
export function videoProgressOf({ activationConditions }: HomeFacility): VideoProgress | undefined {
  // Searches the items of all groups and takes the first match. The exact metric code is enough
  // under any conditionType; otherwise the conditionType is searched for VIDEO_WATCH, and the
  // metric code only when there is no type.
  const item = itemsOf<NonNullable<typeof activationConditions>[number]>(activationConditions)
    .flatMap(({ items }) => items ?? [])
    .find(
      ({ conditionType, metricCode }) =>
        metricCode === 'INCENTIVE_VIDEO_WATCH' || (conditionType || metricCode)?.includes('VIDEO_WATCH'),
    )
  // A required count of 0 also becomes the usual one. Otherwise 0 watched of 0 required would pass
  // hasAllVideos at once.
  return item && { watched: whole(item.currentValue), required: whole(item.requiredValue) || USUAL_VIDEOS }
}

export const hasAllVideos = ({ watched, required }: VideoProgress) => watched >= required

/**
 * A video card lights up as soon as the videos are watched, before the backend counts it as
 * active.
 */
export const isLit = (card: FacilityCard, videos: VideoProgress) =>
  card.activeCount > 0 || (card.activationType === 'video' && hasAllVideos(videos))

/**
 * A video facility is full at one, whatever its limit says. For the others a missing limit or a
 * limit of 0 counts as 1: with a limit of 3, two running leave room, and with none, one is full.
 */
export const isFullyActivated = ({ activationType, activeCount, maxActiveCount }: FacilityCard) =>
  activeCount >= ((activationType !== 'video' && maxActiveCount) || 1)

/**
 * Watched videos play no part here: the answer stays true until a facility is counted as active.
 */
export const awaitsVideos = (card: FacilityCard) => card.activationType === 'video' && !isFullyActivated(card)

/** The member has done their part: what is left is to ask the backend to activate it. */
export const awaitsCheck = (card: FacilityCard, videos: VideoProgress) =>
  hasAllVideos(videos) || ['REALNAME_REQUIRED', 'WAIT_AUTO_ACTIVATION'].includes(card.activationAction)
