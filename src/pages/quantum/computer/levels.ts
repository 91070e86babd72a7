// What a level gives, and what the next one would change.
import Big from 'big.js'
import { filledPercent } from '@/biz/energy/figures'
import {
  PERMANENT_STATE_TYPE,
  type QuantumLevelRule,
  type QuantumLevelState,
  type QuantumSnapshot,
} from '@/tamsel/api/energy/quantum'
import type { Decimal } from '@/tamsel/api/values'
import { padTwoDigits, splitDuration } from '@/tamsel/composables/use-countdown'
import { amountOf, decimalOf } from '@/tamsel/helper/number'
import { formatQuantumDuration, formatQuantumNumber, HOUR_MS, MINUTE_MS, NO_FIGURE, quantumPercentText } from './format'

/**
 * The ladder starts here by level number alone, so a rule from this level on is listed even if it
 * has no `dailyQuota`.
 */
const FIRST_LEVEL_WITH_QUOTA = 6
const SECONDS_A_DAY = 86_400

/**
 * Every field may be missing, so the texts below have to cope with a state that is only partly
 * known.
 */
type Attributes = Partial<QuantumLevelState>

/** "30分钟" for whole minutes, else "01:30". */
export const levelDurationText = (ms = 0, unit = '分钟') =>
  ms > 0 && ms % MINUTE_MS === 0 ? `${ms / MINUTE_MS}${unit}` : formatQuantumDuration(ms)

/** Rounded to two decimals, with the unit; the dash alone where there is nothing to divide by. */
function quotientText(dividend: Big, divisor: Decimal | undefined, unit: string) {
  // A missing divisor counts as 0 and ends in the dash. Without the check big.js would throw on
  // the division by zero.
  const by = amountOf(divisor)
  // `toFixed(2)` rounds before the formatting, which only cuts: 20 / 3 would otherwise read 6.66
  // instead of 6.67.
  return by.gt(0) ? formatQuantumNumber(dividend.div(by).toFixed(2), 2) + unit : NO_FIGURE
}

/**
 * Multiplies before it divides, so rounding comes in only once. An output of 12 in 1 800 000 ms
 * gives 12 × 3 600 000 / 1 800 000 = 24 an hour.
 */
const hourlyRateText = ({ outputCompute, durationMs }: Attributes, unit = '') =>
  quotientText(amountOf(outputCompute).times(HOUR_MS), durationMs, unit)

export function quantumAttributeLines(state: Attributes) {
  const { batteryAmount, outputCompute, durationMs, feeDiscount } = state
  // Both amounts are cut to whole numbers here, whereas the ratio in the first line is worked out
  // from the exact ones.
  const perTask = `${formatQuantumNumber(batteryAmount, 0)}电池 =${formatQuantumNumber(outputCompute, 0)}算力`
  return [
    { name: '转换比例', value: quotientText(amountOf(batteryAmount), outputCompute, '电池 = 1算力') },
    { name: '单次处理', value: perTask },
    { name: '转换时间', value: levelDurationText(durationMs) },
    { name: '理论效率', value: hourlyRateText(state, '算力/小时') },
    { name: '手续费减免', value: quantumPercentText(feeDiscount) },
  ]
}

function changeMark(change: Big | undefined, decimals: number, unit = '') {
  // A value that cannot be compared and a value that stays the same look alike: both give the
  // dash.
  if (!change || change.eq(0)) return NO_FIGURE
  // The arrow carries the sign, so the number after it is written without one.
  return `${change.gt(0) ? '↑' : '↓'}${formatQuantumNumber(change.abs().toFixed(), decimals)}${unit}`
}

/** "↑40", "↓5", "↑3%". In floating point the step from 15 % to 18 % would read "↑2.99%". */
export function changeMarks(permanent: Attributes, next: Attributes) {
  // Gives undefined as soon as either side is missing, so an unknown value is not taken for 0. A
  // known 0 still counts, because a decimal object is truthy.
  function change(field: keyof Attributes) {
    const before = decimalOf(permanent[field])
    return before && decimalOf(next[field])?.minus(before)
  }
  // Each change is brought into the unit it is shown in before it is marked. The duration is
  // rounded to whole minutes first, so a change of less than half a minute becomes 0 and shows the
  // dash.
  return {
    battery: changeMark(change('batteryAmount'), 0),
    duration: changeMark(change('durationMs')?.div(MINUTE_MS).round(), 0),
    output: changeMark(change('outputCompute'), 0),
    fee: changeMark(change('feeDiscount')?.times(100), 2, '%'),
  }
}

/** In percent. */
export const fragmentProgress = ({ maxLevel, fragmentBalance, nextLevel }: QuantumSnapshot) =>
  maxLevel ? 100 : filledPercent(fragmentBalance, Number(nextLevel?.upgradeFragments) || 1)

/** In whole fragments; nothing when they suffice. Half a fragment that is missing reads "1", never "0". */
export function missingFragmentsText({ fragmentBalance, nextLevel }: QuantumSnapshot) {
  // Without a next level the cost counts as 0, so nothing is missing.
  const missing = amountOf(nextLevel?.upgradeFragments).minus(amountOf(fragmentBalance))
  if (missing.lte(0)) return undefined
  return missing.lt(1) ? '1' : formatQuantumNumber(missing.toFixed(), 0)
}

export function quotaResetText(cutoverSecond: number | null | undefined) {
  const second = cutoverSecond ?? -1
  // 0 is midnight and valid, while 86 400 would already be the next day. A missing value arrives
  // as -1 and falls out here together with fractions and negative numbers.
  if (!Number.isInteger(second) || second < 0 || second >= SECONDS_A_DAY) return '每日按系统时间重置'
  const { hours, minutes } = splitDuration(second * 1000)
  return `每日${padTwoDigits(hours)}:${padTwoDigits(minutes)}重置`
}

/**
 * `filter` returns a new array, so the sorting leaves the caller's rules in their own order.
 */
const permanentRules = (rules: QuantumLevelRule[]) =>
  rules.filter(rule => rule.stateType === PERMANENT_STATE_TYPE).sort((one, other) => one.level - other.level)

export const quotaLadder = (rules: QuantumLevelRule[]) =>
  permanentRules(rules).filter(rule => rule.level >= FIRST_LEVEL_WITH_QUOTA)

/** The growth table. Its fragments are all that it takes to get to a level from the first. */
export function growthRows(rules: QuantumLevelRule[]) {
  // The total runs on from row to row, which is right only because `permanentRules` has sorted the
  // levels upwards.
  let fragments = Big(0)
  return permanentRules(rules).map(rule => {
    // Added before the cells are made, so a row includes the cost of its own level: costs of 0,
    // 100 and 300 show 0, 100 and 400.
    fragments = fragments.plus(amountOf(rule.upgradeFragments))
    // The cells carry no names, so their order is the meaning: total fragments, batteries to
    // output, duration, hourly output, fee discount and daily quota.
    const cells = [
      formatQuantumNumber(fragments.toFixed(), 0),
      `${formatQuantumNumber(rule.batteryAmount, 0)}→${formatQuantumNumber(rule.outputCompute, 0)}`,
      levelDurationText(rule.durationMs, '分'),
      hourlyRateText(rule),
      quantumPercentText(rule.feeDiscount),
      amountOf(rule.dailyQuota).gt(0) ? formatQuantumNumber(rule.dailyQuota, 0) : NO_FIGURE,
    ]
    return { key: rule.id ?? rule.level, level: rule.level, cells }
  })
}
