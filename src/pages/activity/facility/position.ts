// The member's position as its sheet shows it.
import { filledPercent, rateText } from '@/biz/energy/figures'
import type {
  FacilityDistribution,
  IdentityChallenge,
  IdentityCondition,
  SubsidyRate,
  SubsidyScene,
} from '@/tamsel/api/member/identity'
import { itemsOf } from '@/tamsel/helper/list'
import { whole } from '@/tamsel/helper/number'
import { art, FACILITY_KINDS, FACILITY_TYPE_CODES, facilityKindOf, upper } from './kinds'

const ANY_CENTRE = '算力中心'
const NO_SUBSIDY = '0%'
const UNKNOWN = '--'
const SHOWN_CONDITIONS = 2

const iconSet = (code: string, word: string | undefined, icon: string, mini = icon) => ({
  code,
  word,
  icon: art(icon),
  mini: art(mini),
})

const GIANT_ICONS = iconSet(FACILITY_TYPE_CODES.GIANT, undefined, 'locked-center')
const ICON_SETS = [
  iconSet(FACILITY_TYPE_CODES.SMALL, '小型', 'small-center', 'small-mini'),
  iconSet(FACILITY_TYPE_CODES.MEDIUM, '中型', 'medium-center', 'medium-mini'),
  iconSet(FACILITY_TYPE_CODES.LARGE, '大型', 'large-center'),
  GIANT_ICONS,
]

const iconsWithCode = (typeCode: string) => ICON_SETS.find(({ code }) => code === upper(typeCode))

const iconsOf = ({ facilityTypeCode, facilityTypeName }: FacilityDistribution) =>
  iconsWithCode(facilityTypeCode) ??
  ICON_SETS.find(({ word }) => word && facilityTypeName?.includes(word)) ??
  GIANT_ICONS

export function facilityDistributionIcon(entry: FacilityDistribution, isLit: boolean) {
  const known = FACILITY_KINDS.find(({ kind }) => kind === facilityKindOf(entry))
  if (!known) return (isLit ? iconsOf(entry) : GIANT_ICONS).icon
  return isLit ? (iconsWithCode(FACILITY_TYPE_CODES[known.kind])?.icon ?? known.activeImage) : known.lockedImage
}

function distributionCard(entry: FacilityDistribution) {
  const [own, managed] = [whole(entry.selfActiveCount), whole(entry.directChildManagedActiveCount)]
  const count = own + managed
  const icon = facilityDistributionIcon(entry, count > 0)
  return { title: entry.facilityTypeName || ANY_CENTRE, own, managed, count, isLocked: count === 0, icon }
}

function conditionRow(condition: IdentityCondition, index: number) {
  const [actual, required] = [whole(condition.actualCount), whole(condition.requiredCount)]
  const isSatisfied = required > 0 && actual >= required
  const scope = /CHILD|SUBORDINATE|MANAGED/.test(upper(condition.metricScope)) ? '管理' : '负责'
  return {
    key: condition.conditionId ?? `${condition.facilityTypeCode || 'condition'}-${index}`,
    label: scope + (condition.facilityTypeName || ANY_CENTRE),
    icon: iconsOf(condition)[isSatisfied ? 'icon' : 'mini'],
    progress: filledPercent(actual, required),
    actual,
    required,
    isSatisfied,
  }
}

const isSwitchedOff = (rate: SubsidyRate | null | undefined) => rate?.configured === false

const subsidyText = (rate: SubsidyRate | null | undefined) =>
  isSwitchedOff(rate) ? NO_SUBSIDY : rateText(rate?.subsidyRate, 4, NO_SUBSIDY)

function headingOf({ currentIdentity }: IdentityChallenge, nextName: string) {
  if (nextName) return `下一职位:${nextName}`
  return currentIdentity ? '已达最高职位' : `下一职位:${UNKNOWN}`
}

/** Without an answer, as for a visitor, nothing is said of either position. */
export function positionOf(challenge: IdentityChallenge = {}) {
  const scenes = itemsOf<SubsidyScene>(challenge.subsidyScenes)
  const scene =
    scenes.find(each => !isSwitchedOff(each.currentIdentityRate) || !isSwitchedOff(each.nextIdentityRate)) ?? scenes[0]
  const nextName = challenge.nextIdentity?.identityName ?? ''
  return {
    name: challenge.currentIdentity?.identityName || UNKNOWN,
    nextName,
    heading: headingOf(challenge, nextName),
    subsidy: subsidyText(scene?.currentIdentityRate),
    nextSubsidy: nextName ? subsidyText(scene?.nextIdentityRate) : NO_SUBSIDY,
    needsAll: challenge.nextRule?.conditionLogic === 'ALL',
    conditions: itemsOf<IdentityCondition>(challenge.nextRule?.conditions).slice(0, SHOWN_CONDITIONS).map(conditionRow),
    distribution: itemsOf<FacilityDistribution>(challenge.facilityDistributions).map(distributionCard),
  }
}

export type Position = ReturnType<typeof positionOf>
