/*
 * Turns the state and progress that an order reports into a label, a style class, a percentage and
 * a line of text. The two final states are settled first, so a leftover figure or message cannot
 * contradict them. For other states the provider's own report counts, with the status as the
 * fallback.
 */
import { clamp } from '@/tamsel/helper/number'
import { textOf } from '@/tamsel/helper/text'
import type { AiOrder } from './api'
import { workErrorText } from './work-error'

export interface WorkStatusMeta {
  label: string
  className: 'pending' | 'processing' | 'completed' | 'failed'
}

const AI_WORK_STATUS: WorkStatusMeta[] = [
  { label: '排队中', className: 'pending' },
  { label: '生成中', className: 'processing' },
  { label: '已完成', className: 'completed' },
  { label: '失败', className: 'failed' },
]

export const WORK_STATUS_TABS = [
  { label: '全部', value: '' },
  { label: '生成中', value: 'processing' },
  { label: '已完成', value: 'completed' },
  { label: '失败', value: 'failed' },
]

export const WORK_TYPE_TABS = [
  { label: '全部类型', value: '' },
  { label: '图片', value: 'image' },
  { label: '视频', value: 'video' },
  { label: '文案', value: 'text' },
  { label: 'TVC', value: 'tvc' },
]

/** What the bar shows for a provider that reports no figure. */
const BEGUN_PERCENT = 8

export const isWorkGenerating = ({ status }: AiOrder) => status === 'pending' || status === 'processing'
export const isWorkFinished = ({ status }: AiOrder) => status === 'completed' || status === 'failed'

/**
 * An unlisted status keeps its own text under the pending style: 'paused' gives the label
 * 'paused'. `isWorkGenerating` still says false for it.
 */
export const workStatusMeta = (status?: string): WorkStatusMeta =>
  AI_WORK_STATUS.find(({ className }) => className === status) ?? { label: status || '未知', className: 'pending' }

export function workProgress({ status, progress, resultDetail, data }: AiOrder) {
  if (status === 'completed') return 100
  if (status === 'failed') return 0
  // `??` passes over null as well as undefined; `Number(null)` would be 0 and pass for a real
  // figure. NaN marks that nothing was reported. So 37.6 becomes 38, 140 becomes 100, and null
  // while processing becomes 8.
  const percent = Number(progress ?? resultDetail?.progress ?? data?.progress ?? Number.NaN)
  if (Number.isFinite(percent)) return clamp(Math.round(percent), 0, 100)
  return status === 'processing' ? BEGUN_PERCENT : 0
}

export function workProgressText({ status, errMsg, progressMessage, providerStatus }: AiOrder) {
  if (status === 'completed') return '已完成'
  if (status === 'failed') return workErrorText(errMsg) || '生成失败'
  const said = textOf(progressMessage || providerStatus)
  // Bare state words from a provider are put into Chinese, while a fuller message is shown as it
  // came.
  if (/^(pending|queued?|waiting)$/i.test(said)) return '正在排队，请稍候'
  if (/^(processing|running|in[ _-]?progress)$/i.test(said)) return '正在生成，请稍候'
  return said || workStatusMeta(status).label
}
