// A promotion task of the operator's shopping mini program: a picture post, or a video for a video account.
import { AIGC_STATUS, type PosterTaskHandoff } from '@/biz/studio/api/records'
import { TASK_MINI_PROGRAM_APP_ID } from '@/biz/studio/settings'
import { workErrorText } from '@/biz/studio/work-error'
import type { ModalOptions } from '@/kit/messages'
import { withQuery } from '@/tamsel/helper/query'
import { fieldsOf } from '@/tamsel/helper/record'
import type { Id } from '@/tamsel/request'

export interface PosterTaskState {
  active: boolean
  handoffToken: string
  enrollId?: Id
  taskId?: Id
  taskType: string
  productName: string
  returnAppId: string
  returnPath: string
  returnEnvVersion: string
  /** Its material has been generated already. */
  completed: boolean
}

export const TASK_SOURCE = 'posterTask'
export const VIDEO_TASK = 'VIDEO_ACCOUNT'

export const isVideoTask = (taskType: string | undefined) => taskType === VIDEO_TASK
export const taskFeature = (taskType: string | undefined) => (isVideoTask(taskType) ? 'video' : 'xhsOneclick')
export const taskChannel = ({ taskType }: PosterTaskState) => (isVideoTask(taskType) ? '视频号' : '贴图号')
export const taskMaterial = ({ taskType }: PosterTaskState) => (isVideoTask(taskType) ? '视频' : '图文')

/** Anybody can write an address, so the mini program to go back to is never taken from it. */
export const taskOfQuery = (query: Partial<Record<string, string>>): PosterTaskState => ({
  active: query.source === TASK_SOURCE && Boolean(query.handoffToken),
  handoffToken: query.handoffToken ?? '',
  enrollId: query.enrollId,
  taskId: query.taskId,
  taskType: query.taskType || 'TIE_TU_HAO',
  productName: '',
  returnAppId: TASK_MINI_PROGRAM_APP_ID,
  returnPath: query.returnPath ?? '',
  returnEnvVersion: query.returnEnvVersion || 'trial',
  completed: false,
})

const isDone = ({ aigcStatus, generatedImageUrls, generatedVideoUrls, copy, title }: PosterTaskHandoff) =>
  aigcStatus === AIGC_STATUS.generated &&
  Boolean(generatedImageUrls?.length || generatedVideoUrls?.length || copy || title)

export const withHandoff = (task: PosterTaskState, handoff: PosterTaskHandoff): PosterTaskState => ({
  ...task,
  enrollId: handoff.enrollId,
  taskId: handoff.taskId,
  taskType: handoff.taskType || task.taskType,
  productName: handoff.productName ?? '',
  returnAppId: handoff.returnAppId || task.returnAppId,
  returnPath: handoff.returnPath || task.returnPath,
  returnEnvVersion: handoff.returnEnvVersion || task.returnEnvVersion,
  completed: isDone(handoff),
})

/** Pages of the mini program, not of this app. */
const TASK_PAGES = { video: '/pages/active/video-task/detail', pictures: '/pages/active/poster-task/detail' }

export const returnPathOf = ({ returnPath, taskType, taskId = '' }: PosterTaskState) =>
  returnPath || withQuery(isVideoTask(taskType) ? TASK_PAGES.video : TASK_PAGES.pictures, { id: taskId })

export const defaultTaskPrompt = ({ taskType, productName }: PosterTaskState) =>
  isVideoTask(taskType)
    ? `围绕${productName || '这款商品'}生成一条适合视频号带货的短视频，突出商品卖点、使用场景、优惠信息和自然口播节奏。`
    : ''

export function isLoginError(error: unknown) {
  const { code, message } = fieldsOf(error)
  return code === 401 || /请先登录|登录已过期/.test(String(message))
}

export function resultDialog(task: PosterTaskState, { aigcStatus, aigcFailReason }: PosterTaskHandoff): ModalOptions {
  if (aigcStatus === AIGC_STATUS.failed)
    return { title: '生成失败', content: workErrorText(aigcFailReason) || 'AI生成失败，请返回任务详情重试。' }
  if (aigcStatus !== AIGC_STATUS.generated)
    return { title: '任务已提交', content: '素材还在生成中，返回Pelvanto后会自动刷新状态。' }
  const next = isVideoTask(task.taskType) ? '发布视频号' : '复制文案、保存图片并发布'
  return {
    title: `任务${taskMaterial(task)}已生成`,
    content: `已同步到Pelvanto任务详情，返回后即可继续${next}。`,
    showCancel: false,
  }
}

export const invalidDialog = (task: PosterTaskState, reason: string): ModalOptions => ({
  title: '任务信息已失效',
  content: `${reason || `${taskChannel(task)}任务交接已失效`}，请返回Pelvanto任务详情重新进入TavAI。`,
  showCancel: false,
})
