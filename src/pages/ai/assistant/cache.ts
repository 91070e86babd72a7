// What the assistant keeps on the phone. Storage may be full, blocked or garbled, and none of that reaches the user.
import { conversationKey, limitConversations } from '@/biz/copies'
import { getStorage, removeStorage, setStorage } from '@/kit/storage'
import { sameId } from '@/tamsel/helper/id'
import { itemsOf } from '@/tamsel/helper/list'
import { fieldsOf, isRecord } from '@/tamsel/helper/record'
import type { Id } from '@/tamsel/request'
import type { ChatAttachment } from './attachments'
import { type AssistantMessage, compactAssistantMessage, isTaskId } from './messages'
import type { ChatParams } from './models'

export interface ChatLoginDraft {
  /** Absent for a visitor's, which goes to whoever signs in. */
  writerId?: Id
  inputText: string
  pendingAttachments: ChatAttachment[]
  selectedModelId?: Id
  activePlatform: string
  params: Partial<ChatParams>
}

const LAST_CONVERSATION_KEY = 'tvrn:chat:last-conversation'
const BINDINGS_KEY = 'tvrn:chat:task-conversation-bindings'
const LOGIN_DRAFT_KEY = 'tvrn:chat:login-draft'
const CREATE_INTENT_KEY = 'chatCreateIntent'
const MOST_CACHED_MESSAGES = 100
/** Of all conversations together: a fifth of what the smallest storage holds. */
const MOST_CACHED_CHARACTERS = 500_000

function guarded<Result>(warning: string, call: () => Result) {
  try {
    return call()
  } catch (error) {
    console.warn(warning, error)
    return undefined
  }
}

const read = (key: string, parse = (value: unknown) => value) =>
  guarded('读取聊天缓存失败', () => parse(getStorage(key)))
const readJson = (key: string) => read(key, value => (value && typeof value === 'string' ? JSON.parse(value) : value))
const write = (key: string, value: unknown) => guarded('写入聊天缓存失败', () => setStorage(key, value))
const remove = (key: string) => guarded('清理聊天缓存失败', () => removeStorage(key))

export function readChatCache(conversationId: Id | undefined) {
  return conversationId ? itemsOf<AssistantMessage>(readJson(conversationKey(conversationId))).filter(isRecord) : []
}

export function saveChatCache(conversationId: Id | undefined, messages: AssistantMessage[]) {
  if (!conversationId) return
  const newest = messages.filter(({ type }) => type).slice(-MOST_CACHED_MESSAGES)
  write(conversationKey(conversationId), JSON.stringify(newest.map(compactAssistantMessage)))
}

export function forgetConversationCache(conversationId: Id) {
  remove(conversationKey(conversationId))
  const others = Object.entries(readTaskBindings()).filter(([, boundTo]) => !sameId(boundTo, conversationId))
  writeTaskBindings(Object.fromEntries(others))
}

export const lastConversationId = () => String(read(LAST_CONVERSATION_KEY) ?? '')

export function rememberLastConversation(conversationId: Id | undefined) {
  if (!conversationId) return
  write(LAST_CONVERSATION_KEY, String(conversationId))
  guarded('清理聊天缓存失败', () => limitConversations(MOST_CACHED_CHARACTERS, conversationId))
}

/** From a task's id to the id of the conversation that shows its card. */
const readTaskBindings = () => fieldsOf(readJson(BINDINGS_KEY)) as Record<string, string>

const writeTaskBindings = (bindings: Record<string, string>) => write(BINDINGS_KEY, JSON.stringify(bindings))

export function bindTaskToConversation(taskId: string | undefined, conversationId: Id | undefined) {
  if (isTaskId(taskId) && conversationId) writeTaskBindings({ ...readTaskBindings(), [taskId]: String(conversationId) })
}

export function unbindTask(taskId: string) {
  const { [taskId]: boundTo, ...others } = readTaskBindings()
  if (boundTo !== undefined) writeTaskBindings(others)
}

export const taskIdsOfConversation = (conversationId: Id | undefined) =>
  Object.entries(readTaskBindings()).flatMap(([taskId, boundTo]) => (sameId(conversationId, boundTo) ? taskId : []))

export const conversationOfTask = (taskId: string) => readTaskBindings()[taskId] ?? ''

export const saveLoginDraft = (draft: ChatLoginDraft) => write(LOGIN_DRAFT_KEY, draft)

/** The draft is handed out once. */
export function takeLoginDraft(): Partial<ChatLoginDraft> | undefined {
  const draft = read(LOGIN_DRAFT_KEY)
  if (!isRecord(draft)) return undefined
  remove(LOGIN_DRAFT_KEY)
  return draft
}

export const dropCreateIntent = () => remove(CREATE_INTENT_KEY)
