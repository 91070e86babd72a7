// A conversation's list has three sources: the backend's messages, cards of the member's works, and this phone's cache.
import type { AiChatMessage } from '@/biz/api/chat'
import type { WorkStatusMeta } from '@/biz/studio/work-status'
import { itemsOf } from '@/tamsel/helper/list'
import type { Id } from '@/tamsel/request'

export type TaskType = 'image' | 'video' | 'motion'
export type TaskStatus = WorkStatusMeta['className']

export interface AssistantMessage {
  /** Its identity on the page. Older caches may hold one twice: draw rows by `withRowKeys`. */
  localId?: Id
  /** The backend's id. A message sent from here has one as soon as the stream has told it. */
  id?: Id
  type: 'user' | 'assistant' | 'task'
  content?: string
  attachmentUrls?: string[]
  reasoningContent?: string
  reasoningCollapsed?: boolean
  /** The reply is still awaited. Never cached. */
  loading?: boolean
  replyUserLocalId?: Id

  taskType?: TaskType
  taskId?: string
  prompt?: string
  status?: TaskStatus
  statusText?: string
  /** 0 to 100. */
  progress?: number
  resultImages?: string[]
  resultVideo?: string
  /** The work's id. */
  recordId?: Id
  createTimeText?: string
  finishTimeText?: string
  amountText?: string
  errorReason?: string
}

export const EMPTY_REPLY = '本次没有收到有效回复，请重新发送或切换模型。'
const TASK_BEING_SUBMITTED = '提交中'

const CACHED_FIELDS = [
  ...['localId', 'id', 'type', 'content', 'attachmentUrls', 'reasoningContent', 'reasoningCollapsed'],
  ...['replyUserLocalId', 'taskType', 'taskId', 'prompt', 'status', 'statusText', 'progress', 'resultImages'],
  ...['resultVideo', 'recordId', 'createTimeText', 'finishTimeText', 'amountText', 'errorReason'],
] as (keyof AssistantMessage)[]

export const isTaskId = (taskId: string | undefined): taskId is string => !!taskId && taskId !== TASK_BEING_SUBMITTED

export const isBlankReply = ({ type, content, reasoningContent }: AssistantMessage) =>
  type === 'assistant' && !content && !reasoningContent

const attachmentsText = (message: AssistantMessage) => itemsOf(message.attachmentUrls).join('|')

export function assistantMessageKey(message: AssistantMessage) {
  const { taskId, id, localId, content, createTimeText } = message
  const type = message.type || 'message'
  if (type === 'task' && isTaskId(taskId)) return `task:${taskId}`
  if (id) return `${type}:id:${id}`
  if (localId) return `${type}:local:${localId}`
  return [type, content, attachmentsText(message), createTimeText].join(':')
}

export function messageFromStored(stored: AiChatMessage): AssistantMessage {
  const message: AssistantMessage = {
    ...stored,
    type: stored.type === 'assistant' || stored.type === 'ASSISTANT' ? 'assistant' : 'user',
    localId: stored.id,
    content: stored.content ?? '',
    attachmentUrls: itemsOf(stored.attachmentUrls),
    reasoningContent: stored.reasoningContent ?? '',
    reasoningCollapsed: false,
  }
  return isBlankReply(message) ? { ...message, content: EMPTY_REPLY } : message
}

export function compactAssistantMessage(message: AssistantMessage) {
  const tidy: AssistantMessage = {
    ...message,
    attachmentUrls: itemsOf<string>(message.attachmentUrls).filter(Boolean),
    resultImages: itemsOf<string>(message.resultImages).filter(Boolean),
    reasoningCollapsed: !!message.reasoningCollapsed,
  }
  const compact: Record<string, unknown> = {}
  for (const field of CACHED_FIELDS) if ((tidy[field] ?? '') !== '') compact[field] = tidy[field]
  return compact
}

const byKey = (messages: AssistantMessage[]) => new Map(messages.map(entry => [assistantMessageKey(entry), entry]))

/** The backend tells no progress, so each source guesses its own. The bar of a task only grows. */
export function withChanges(message: AssistantMessage, changes: Partial<AssistantMessage>): AssistantMessage {
  const progress = Math.max(message.progress ?? 0, changes.progress ?? 0)
  return { ...message, ...changes, ...(progress > 0 && { progress }) }
}

const refreshed = (cached: AssistantMessage, fresh: AssistantMessage | undefined): AssistantMessage =>
  fresh ? { ...withChanges(cached, fresh), localId: cached.localId || fresh.localId } : { ...cached, loading: false }

/** A send that broke off before it had learnt its ids may have been stored all the same. */
const isStoredCopy = (cached: AssistantMessage, stored: AssistantMessage) =>
  !cached.id &&
  !!cached.content &&
  cached.type === stored.type &&
  cached.content === stored.content &&
  attachmentsText(cached) === attachmentsText(stored)

/** The reply to a question that was stored after all: what the phone has is only why it heard nothing of it. */
const isReplyTo = (question: AssistantMessage | undefined, cached: AssistantMessage, stored: AssistantMessage) =>
  !cached.id &&
  !!cached.replyUserLocalId &&
  cached.replyUserLocalId === question?.localId &&
  stored.type === 'assistant'

/**
 * Stored messages stand in the backend's order, and its fields win. What only this phone has (a failed send, a task
 * card) stays behind the message it followed. Cards that the cache lacks come last.
 */
export function mergeAssistantMessages(
  stored: AssistantMessage[],
  cards: AssistantMessage[],
  cached: AssistantMessage[],
) {
  const cachedKeys = new Set(cached.map(assistantMessageKey))
  const freshCards = byKey(cards)
  const places = [...byKey(stored)].map(([key, message]) => ({
    key,
    message,
    isInCache: cachedKeys.has(key),
    before: [] as AssistantMessage[],
    behind: [] as AssistantMessage[],
  }))
  /** The cache may begin in the middle of the conversation: what opens it goes in front of its first stored message. */
  const opening: AssistantMessage[] = []
  let latest = -1

  for (const entry of cached) {
    const key = assistantMessageKey(entry)
    const isSame = (stored: AssistantMessage, at: number) =>
      isStoredCopy(entry, stored) || (at === latest + 1 && isReplyTo(places[latest]?.message, entry, stored))
    const at = places.findIndex(
      (place, at) => place.key === key || (at > latest && !place.isInCache && isSame(place.message, at)),
    )
    const place = places[at]
    if (place) {
      place.message = refreshed(entry, place.message)
      place.isInCache = true
      place.before.push(...opening.splice(0))
      latest = at
    } else if (entry.id || !isBlankReply(entry)) {
      const followers = places[latest]?.behind ?? opening
      followers.push(refreshed(entry, freshCards.get(key)))
    }
  }

  return [
    ...opening,
    ...places.flatMap(({ before, message, behind }) => [...before, message, ...behind]),
    ...[...freshCards].flatMap(([key, card]) => (cachedKeys.has(key) ? [] : card)),
  ]
}

/** The number after the highest in use: "local-user-3" and "local-ai-4" → 5. */
export const nextLocalNumber = (messages: AssistantMessage[]) =>
  1 + Math.max(0, ...messages.map(({ localId }) => Number(/^local-\w+-(\d+)$/.exec(String(localId))?.[1] ?? 0)))

/** Keys that differ from row to row, and outlast both a reload and the arrival of a message's `id`. */
export function withRowKeys(messages: AssistantMessage[]) {
  const seen = new Map<string, number>()
  return messages.map(message => {
    const name = `${message.type}:${message.localId}`
    seen.set(name, (seen.get(name) ?? 0) + 1)
    return { key: `${name}:${seen.get(name)}`, message }
  })
}

const readsTheSame = (a: AssistantMessage, b: AssistantMessage) =>
  CACHED_FIELDS.every(field => String(a[field] ?? '') === String(b[field] ?? ''))

/** The fresh list, made of the shown entries wherever nothing has changed: their rows need not be drawn again. */
export const keepingUnchanged = (shown: AssistantMessage[], fresh: AssistantMessage[]) =>
  fresh.map((message, at) => (shown[at] && readsTheSame(shown[at], message) ? shown[at] : message))
