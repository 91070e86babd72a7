/*
 * Turns the rows of the seed data into permanent and temporary levels once, when the module loads;
 * other code looks one up by number or reads the lists whole.
 */
import Big from 'big.js'
import type { QuantumLevelRule, QuantumLevelState } from '@/tamsel/api/energy/quantum'
import seeds from '../../../data/quantum.json' with { type: 'json' }

/**
 * A task that burns 120 batteries yields 12 compute.
 */
const BATTERIES_PER_COMPUTE = 10

export type Level = QuantumLevelRule & QuantumLevelState & { dailyQuota: string }

/**
 * The two kinds can share a level number without their ids clashing: 6 becomes id 6 with code L6,
 * or 106 with V6.
 */
const levelsOf = (rows: typeof seeds.levels, stateType: number, prefix: string): Level[] =>
  rows.map(({ durationMinutes, ...row }) => ({
    ...row,
    id: stateType * 100 + row.level,
    code: prefix + row.level,
    stateType,
    revision: 1,
    durationMs: durationMinutes * 60_000,
    outputCompute: Big(row.batteryAmount).div(BATTERIES_PER_COMPUTE).toFixed(),
  }))

export const PERMANENT_LEVELS = levelsOf(seeds.levels, 0, 'L')
export const TEMPORARY_LEVELS = levelsOf(seeds.temporaryStates, 1, 'V')

export function levelAmong(levels: Level[], level: number) {
  const found = levels.find(each => each.level === level)
  if (!found) throw new Error(`There is no quantum level ${level}`)
  return found
}
