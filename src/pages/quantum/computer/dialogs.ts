// The question before each action. Its figures and its body are of one moment, so what is sent is what was read.
import type { QuantumActionBodies, QuantumActionKind, QuantumSnapshot } from '@/tamsel/api/energy/quantum'
import { quantumTaskProgress, usableBoostMs } from './clock'
import { formatQuantumDuration, formatQuantumNumber } from './format'

export interface QuantumDialogMetric {
  label: string
  value: string
  unit?: string
  /** Gold marks what the action costs, or its limit. */
  tone?: 'gold'
}

/**
 * `kind` and `data` share the type parameter, so a builder cannot pair one action with the body of
 * another.
 */
export interface QuantumDialog<Kind extends QuantumActionKind = QuantumActionKind> {
  kind: Kind
  title: string
  description: string
  metrics?: QuantumDialogMetric[]
  /** Why it cannot be confirmed. */
  unavailableReason?: string
  /**
   * For `burn` the amount in it is still empty when the dialog is built.
   */
  data: QuantumActionBodies[Kind]
}

type Builder<Kind extends QuantumActionKind> = (
  snapshot: QuantumSnapshot,
  now: number,
) => QuantumDialog<Kind> | undefined

/**
 * The `expected…` fields repeat the state code, cost and duration of this snapshot unformatted.
 * The body thus keeps the exact values where the shown text is cut to six decimals.
 */
const start: Builder<'start'> = ({
  currentTask,
  effectiveState: { code, batteryAmount, durationMs, outputCompute },
}) => {
  // Any current task blocks a new one, even a task whose time is up but which is still settling.
  if (currentTask) return undefined
  return {
    kind: 'start',
    title: '开启计算',
    description: '任务创建后不可取消或暂停，完成后算力自动到账。',
    metrics: [
      { label: '消耗电池', value: formatQuantumNumber(batteryAmount), unit: '电池', tone: 'gold' },
      { label: '计算时长', value: formatQuantumDuration(durationMs) },
      { label: '预计产出', value: formatQuantumNumber(outputCompute), unit: '算力' },
    ],
    data: { expectedStateCode: code, expectedBatteryAmount: batteryAmount, expectedDurationMs: durationMs },
  }
}

const upgrade: Builder<'upgrade'> = ({ maxLevel, nextLevel, permanentLevel, canUpgrade }) => {
  // Only the top level or a missing next level gives no dialog. Too few fragments still give one,
  // with the reason why it cannot be confirmed.
  if (maxLevel || !nextLevel) return undefined
  return {
    kind: 'upgrade',
    title: `升级至 Lv.${nextLevel.level}`,
    description: '升级永久生效，本次升级不改变正在计算的任务。',
    metrics: [
      { label: '消耗碎片', value: formatQuantumNumber(nextLevel.upgradeFragments), unit: '碎片', tone: 'gold' },
      { label: '目标等级', value: `Lv.${nextLevel.level}` },
    ],
    unavailableReason: canUpgrade ? '' : '碎片暂不足，继续参与游戏获取更多碎片后再来升级。',
    data: { expectedLevel: permanentLevel, expectedRuleRevision: nextLevel.revision },
  }
}

/**
 * It is a switch: the body asks for the opposite of the snapshot's `autoCompute`, and both texts
 * follow the same flag. It depends on no task, so there is a dialog in every state.
 */
const auto: Builder<'auto'> = ({ autoCompute, autoRevision }) => ({
  kind: 'auto',
  title: autoCompute ? '关闭连续计算' : '开启连续计算',
  description: autoCompute
    ? '本轮会继续完成，完成后不再自动扣电池创建下一轮。'
    : '每轮完成且电池足够时，自动扣除下一轮所需电池并继续计算。空闲时请另点“开启计算”。',
  data: { enabled: !autoCompute, expectedRevision: autoRevision },
})

/** Its amount is typed into the dialog. */
const burn: Builder<'burn'> = () => ({
  kind: 'burn',
  title: '燃烧电池',
  description: '燃烧电池兑换加速时长，兑换后不可撤销。兑换后可点击“使用加速”缩短当前任务。',
  data: { amount: '' },
})

/**
 * Requests the smaller of what the task has left and what boost time is usable. With 2000 ms left
 * and 5000 ms usable it asks for 2000.
 */
const boost: Builder<'boost'> = ({ currentTask, boostBatches }, now) => {
  const { remaining } = quantumTaskProgress(currentTask, now)
  // Rounding down keeps the request within both limits. A rest of less than 1 ms becomes 0 and
  // gives no dialog.
  const requestedMs = Math.floor(Math.min(remaining, usableBoostMs(boostBatches, now)))
  // Without a task `remaining` is 0 already; testing `currentTask` as well lets its `id` be read
  // below.
  if (!currentTask || requestedMs <= 0) return undefined
  return {
    kind: 'boost',
    title: '使用加速',
    description: '优先使用最早到期的加速时长，实际使用量以提交时任务剩余时间为准。',
    metrics: [{ label: '本轮最多缩短', value: formatQuantumDuration(requestedMs), tone: 'gold' }],
    data: { taskId: currentTask.id, requestedMs },
  }
}

/**
 * The keys are the action kinds. A new kind needs its builder here, or `quantumDialogOf` would
 * call undefined.
 */
const BUILDERS = { start, upgrade, auto, burn, boost }

/** Nothing when the action makes no sense now. */
export const quantumDialogOf = (
  kind: QuantumActionKind,
  snapshot: QuantumSnapshot,
  now: number,
): QuantumDialog | undefined => BUILDERS[kind](snapshot, now)
