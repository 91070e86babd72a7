// A task card follows one work of the studio from inside a conversation.
import { type AiOrder, ThirdPartyApi } from '@/biz/studio/api'
import { classifyCreateMode } from '@/biz/studio/capability-kind'
import { holdsAny } from '@/biz/studio/words'
import { formatWorkAmount } from '@/biz/studio/work-amount'
import { errorFieldsOf, workErrorText } from '@/biz/studio/work-error'
import { formatWorkTime } from '@/biz/studio/work-labels'
import { workResultImages, workResultVideo } from '@/biz/studio/work-results'
import { toTimestamp } from '@/tamsel/helper/date'
import { itemsOf } from '@/tamsel/helper/list'
import { fieldsOf, isRecord } from '@/tamsel/helper/record'
import { firstPresent, textOf } from '@/tamsel/helper/text'
import { getAccessToken, type Id } from '@/tamsel/request'
import { taskIdsOfConversation } from './cache'
import type { AssistantMessage, TaskStatus, TaskType } from './messages'

/**
 * Compared with the lower-cased type of a work. restoreTaskCards leaves out works of other types
 * even when their id is bound.
 */
const TASK_CARD_TYPES = ['image', 'video', 'motion', 'tvc']
const UNKNOWN_REASON = '服务暂未返回失败原因，请到我的作品查看详情。'

/**
 * The words are in upper case because normalizeTaskStatus raises what it reads before comparing.
 * The list of processing is empty since it is the fallback, and a failed task fills its bar just
 * as a completed one does.
 */
const STATUSES: Record<TaskStatus, { words: string[]; text: string; progress: number }> = {
  completed: { words: ['SUCCESS', 'SUCCEED', 'COMPLETED', 'FINISHED'], text: '已完成', progress: 100 },
  failed: { words: ['FAILED', 'FAIL', 'ERROR', 'CANCELED', 'CANCELLED'], text: '生成失败', progress: 100 },
  pending: { words: ['QUEUED', 'WAITING', 'PENDING'], text: '排队中', progress: 8 },
  processing: { words: [], text: '生成中', progress: 48 },
}

/** Reads a status word, or a record that holds one. A word it doesn't know means that work goes on. */
export function normalizeTaskStatus(value: unknown) {
  // The record's own status goes before the one nested in data: { data: { status: 'FAIL' } } is
  // read as "FAIL" and becomes failed.
  const said = isRecord(value)
    ? firstPresent(value.status, fieldsOf(value.data).status, value.providerStatus, value.taskStatus)
    : value
  const word = textOf(said).toUpperCase()
  return (Object.keys(STATUSES) as TaskStatus[]).find(status => STATUSES[status].words.includes(word)) ?? 'processing'
}

export const taskStatusText = (status: TaskStatus) => STATUSES[status].text
export const taskProgressOf = (status: TaskStatus) => STATUSES[status].progress

/**
 * Spread into new cards and into the changes of a finished poll, so that status, text and bar move
 * together.
 */
const standing = (status: TaskStatus) => ({
  status,
  statusText: taskStatusText(status),
  progress: taskProgressOf(status),
})

/**
 * Since unknown words are read as processing, a card with such a status counts as running too.
 */
export const isTaskRunning = ({ type, status }: AssistantMessage) =>
  type === 'task' && (status === 'pending' || status === 'processing')

export function taskAmountText(work: AiOrder) {
  // Only null and undefined pass on to the next field. An empty computeAmount therefore ends the
  // search and gives no text even beside a price of 3, while "0" is an amount and gives "0.00算力".
  const amount = work.computeAmount ?? work.price ?? work.finalAmount ?? work.preDeductAmount ?? work.amount ?? ''
  return amount === '' ? '' : `${formatWorkAmount(amount)}算力`
}

export const taskErrorText = (value: unknown) => (typeof value === 'object' ? workErrorText(value) : '')

/** Only its error fields and its detail are asked: a work without a reason would be recited, id, prompt and all. */
const reasonOf = (work: unknown) => taskErrorText(errorFieldsOf(work)) || taskErrorText(fieldsOf(work).resultDetail)

export function taskTypeOfOrder(work: AiOrder): TaskType {
  const mode = classifyCreateMode(
    firstPresent(work.createMode, work.create_mode, work.capabilityType, work.capability_type, work.type),
  )
  // Other modes are settled by the words of the description: type "tvc" with the prompt "模仿这个动作"
  // becomes motion, and without a prompt video.
  if (mode === 'image' || mode === 'video' || mode === 'motion') return mode
  const description = [work.model, work.featureTitle, work.capabilityName, work.prompt].join(' ')
  // Asked before the picture words, so a description that holds both kinds is motion.
  if (holdsAny(description, ['动作', 'motion', 'action', 'animate', 'pose'])) return 'motion'
  return holdsAny(description, ['图片', 'image', 'photo', 'picture']) ? 'image' : 'video'
}

export function taskTypeLabel(taskType: string | undefined) {
  if (taskType === 'motion') return '动作模仿'
  return taskType === 'video' || taskType === 'tvc' ? '视频创作' : '图片创作'
}

/**
 * Must yield the same text under which the task was bound to its conversation, because
 * restoreTaskCards matches the two. A work with nothing but id 5 gives "5".
 */
const taskIdOf = (work: AiOrder) => textOf(firstPresent(work.taskId, work.providerTaskId, work.orderId, work.id))

/** The id by which the backend deletes the card's work. */
export const taskRecordKey = (card: AssistantMessage & { orderId?: Id }) =>
  textOf(firstPresent(card.recordId, card.orderId, card.id, card.taskId))

/**
 * The localId comes from the work's id, so the same work gets the same one at each restore;
 * without an id the task id takes its place.
 */
export function taskCardFromOrder(work: AiOrder): AssistantMessage {
  const status = normalizeTaskStatus(work.status)
  const taskId = taskIdOf(work)
  // Results and finish time wait for completion: a queued work that already has the videoUrl
  // "a.mp4" still gets an empty resultVideo.
  const isCompleted = status === 'completed'
  return {
    localId: `persisted-task-${work.id || taskId}`,
    type: 'task',
    taskType: taskTypeOfOrder(work),
    taskId,
    prompt: work.prompt || '创作任务',
    ...standing(status),
    resultImages: isCompleted ? workResultImages(work) : [],
    resultVideo: isCompleted ? workResultVideo(work) : '',
    recordId: work.id || work.orderId || '',
    createTimeText: formatWorkTime(work.createTime || work.date),
    finishTimeText: isCompleted ? formatWorkTime(work.finishTime || work.resultDetail?.finishTime) : '',
    amountText: taskAmountText(work),
    errorReason: status === 'failed' ? reasonOf(work) || UNKNOWN_REASON : '',
  }
}

/**
 * Changes to lay over an existing card: localId, taskId and prompt are absent and so survive the
 * merge. The empty errorReason clears an earlier one, and a result without a finish time takes the
 * present moment.
 */
export const completedTask = (result: AiOrder): Partial<AssistantMessage> => ({
  ...standing('completed'),
  resultImages: workResultImages(result),
  resultVideo: workResultVideo(result),
  recordId: (result.recordId as Id | undefined) || result.id || result.orderId || '',
  finishTimeText: formatWorkTime(result.finishTime || Date.now()),
  errorReason: '',
})

/**
 * The detailed result is asked for a reason first, then the status answer that reported the
 * failure, so the card has a text even when neither gives one.
 */
export const failedTask = (result: unknown, statusAnswer: unknown): Partial<AssistantMessage> => ({
  ...standing('failed'),
  errorReason: reasonOf(result) || reasonOf(statusAnswer) || UNKNOWN_REASON,
})

/** What "再次生成" fills the creation page with when the work itself cannot be read. */
export const workOfCard = (card: AssistantMessage, inputText: string): AiOrder => ({
  ...card,
  type: card.taskType === 'video' ? 'video' : 'image',
  model: card.taskType,
  prompt: card.prompt || inputText,
  imageUrl: card.resultImages?.[0] ?? '',
  images: card.resultImages ?? [],
  videoUrl: card.resultVideo ?? '',
})

/**
 * The list may be the answer itself, a field of it, or a field of its data. The first array wins,
 * even an empty one.
 */
function worksIn(answer: unknown) {
  const { list, records, data } = fieldsOf(answer)
  return itemsOf<AiOrder>([answer, list, records, fieldsOf(data).list, fieldsOf(data).records].find(Array.isArray))
}

/** The cards of the tasks that are bound to a conversation, the oldest first. Never fails. */
export async function restoreTaskCards(conversationId: Id | undefined) {
  const boundCount = taskIdsOfConversation(conversationId).length
  if (!getAccessToken() || boundCount === 0) return []
  try {
    // Asks for five more than are bound, as other works may stand between them: 3 bound tasks ask
    // for 20, 30 ask for 35.
    const answer = await ThirdPartyApi.getGenerateList({ pageNo: 1, pageSize: Math.max(20, boundCount + 5) })
    // Read anew: a card may have been deleted meanwhile.
    const bound = taskIdsOfConversation(conversationId)
    // A work whose time cannot be read counts as 0 and so comes first.
    return worksIn(answer)
      .filter(work => TASK_CARD_TYPES.includes(textOf(work.type).toLowerCase()) && bound.includes(taskIdOf(work)))
      .sort((a, b) => (toTimestamp(a.createTime) || 0) - (toTimestamp(b.createTime) || 0))
      .map(taskCardFromOrder)
  } catch (error) {
    // Answered like a conversation without tasks, so callers need no catch of their own.
    console.warn('恢复创作任务失败', error)
    return []
  }
}
