/*
 * Loads one page of a history tab and turns its records into rows of finished text.
 * `fetchHistoryRows` chooses the endpoint by category, and a row function for tasks, events or
 * ledger entries then shapes each record. The row functions share no state, so a row depends on
 * its own record and, for events, on the tab. An event whose detail cannot be read loses its
 * figures but keeps its row.
 */
import { type ComputeLedgerRecord, getLedger } from '@/tamsel/api/energy/asset'
import {
  events,
  type QuantumEventDetail,
  type QuantumEventRecord,
  type QuantumTaskRecord,
  tasks,
} from '@/tamsel/api/energy/quantum'
import { LOGIN_SILENT } from '@/tamsel/api/options'
import { itemsOf } from '@/tamsel/helper/list'
import { fieldsOf } from '@/tamsel/helper/record'
import { type Id, type PageQuery, unwrap } from '@/tamsel/request'
import { formatQuantumDuration, formatQuantumNumber, NO_FIGURE, quantumDateTimeText } from './format'

const KEPT = '展示最近 90 天的记录'

// biome-ignore format: one tab a line reads as the table it is
export const QUANTUM_HISTORY_TABS = [
  { key: 'TASK', name: '计算记录', icon: 'history-task.png', amountHead: '产出算力', note: KEPT },
  { key: 'BURN', name: '加速记录', icon: 'history-burn.png', amountHead: '产出算力', note: KEPT },
  { key: 'FEE', name: '减免记录', icon: 'history-fee.png', amountHead: '减免算力', note: KEPT },
  { key: 'FRAGMENT', name: '碎片记录', icon: 'history-fragment.png', amountHead: '碎片变动', note: '碎片获取与消耗来自资产流水' },
] as const

/**
 * Derived from the tabs above, so a new tab widens it. `eventRow` accepts only BURN and FEE, which
 * makes the compiler point out a new category that has no branch of its own.
 */
export type QuantumHistoryCategory = (typeof QUANTUM_HISTORY_TABS)[number]['key']

export interface QuantumRecordRow {
  id: Id
  title: string
  subtitle: string
  status: string
  amount: string
  time: string
  /** Something was gained: status and amount are green. */
  positive: boolean
}

/**
 * A status that is not listed, such as RUNNING, reads "计算中" through the fallback in `taskRow`.
 */
const TASK_STATUSES: Record<string, string> = { COMPLETED: '已完成', SETTLING: '结算中' }

function taskRow(task: QuantumTaskRecord): QuantumRecordRow {
  const output = formatQuantumNumber(task.outputCompute)
  // Only a completed task shows its output as gained. A settling one still has the dash as its
  // amount, while the subtitle names the output in either case.
  const isCompleted = task.status === 'COMPLETED'
  return {
    id: task.id,
    title: '计算任务',
    subtitle: `${formatQuantumNumber(task.batteryAmount)} 电池 → ${output} 算力`,
    status: TASK_STATUSES[task.status] ?? '计算中',
    amount: isCompleted ? `+${output}` : NO_FIGURE,
    time: quantumDateTimeText(task.completedAt || task.createdAt),
    positive: isCompleted,
  }
}

function detailOf({ detail }: QuantumEventRecord): QuantumEventDetail {
  try {
    // The detail may come as JSON text or as an object; both end up as one set of fields.
    return fieldsOf(typeof detail === 'string' ? JSON.parse(detail) : detail)
  } catch {
    // Without this, one damaged detail would make the whole page of records fail to load.
    return {}
  }
}

function eventRow(event: QuantumEventRecord, category: 'BURN' | 'FEE'): QuantumRecordRow {
  const { actualMs, batteryAmount, transferOrderId, decision } = detailOf(event)
  // These are defaults. For FEE `saved` is spread after them and replaces `amount` and `positive`;
  // in the other order the dash would win.
  const row = { id: event.id, time: quantumDateTimeText(event.createdAt), amount: NO_FIGURE, positive: false }
  if (category === 'FEE') {
    const saved = { amount: formatQuantumNumber(decision?.discountAmount), positive: true }
    return {
      ...row,
      ...saved,
      title: '算力传输减免',
      subtitle: `订单 ${transferOrderId || NO_FIGURE}`,
      status: '已减免',
    }
  }
  // Only BOOST_USE counts as using boost time. Any other event type under this tab reads as
  // burning batteries.
  return event.eventType === 'BOOST_USE'
    ? { ...row, title: '使用加速', subtitle: `缩短 ${formatQuantumDuration(actualMs)}`, status: '已使用' }
    : { ...row, title: '燃烧电池', subtitle: `消耗 ${formatQuantumNumber(batteryAmount)} 电池`, status: '已兑换' }
}

function fragmentRow(entry: ComputeLedgerRecord): QuantumRecordRow {
  // Kept as text, so the sign can be read without passing a long decimal through floating point. A
  // missing change becomes "0" and counts as positive.
  const change = String(entry.changeAmount ?? 0)
  const positive = !change.startsWith('-')
  return {
    id: entry.id,
    title: entry.displayName || entry.remark || '碎片变动',
    subtitle: entry.remark ?? '',
    status: positive ? '已获得' : '已消耗',
    amount: (positive ? '+' : '') + formatQuantumNumber(change),
    time: quantumDateTimeText(entry.occurredTime || entry.createTime),
    positive,
  }
}

/**
 * `ALL` brings gains and losses in one list, which is why `fragmentRow` has to tell them apart by
 * the sign.
 */
const FRAGMENTS = { assetType: 'QUANTUM_FRAGMENT', balanceBucket: 'AVAILABLE', direction: 'ALL' } as const
const NOT_LOADED = '记录加载失败'

/** The ledger of fragments goes by page numbers; tasks and events go on below the last row that was read. */
export async function fetchHistoryRows(category: QuantumHistoryCategory, page: PageQuery, beforeId?: Id) {
  // This branch ignores `beforeId` and moves on by `pageNo`. The other branches do the reverse, so
  // a caller that only raises `pageNo` there would get the same rows again.
  if (category === 'FRAGMENT') {
    const ledger = await unwrap(getLedger({ ...FRAGMENTS, ...page }, LOGIN_SILENT), NOT_LOADED)
    return itemsOf<ComputeLedgerRecord>(fieldsOf(ledger).list).map(fragmentRow)
  }
  const query = { limit: page.pageSize, beforeId }
  // The result is undefined, not an empty list, when the answer carries no records, so callers
  // have to allow for it.
  if (category === 'TASK') return (await unwrap(tasks(query), NOT_LOADED))?.map(taskRow)
  return (await unwrap(events({ ...query, category }), NOT_LOADED))?.map(event => eventRow(event, category))
}
