// A reply goes on when its page closes. Whichever page shows its conversation then shows these very messages.
import { shallowReactive } from 'vue'
import type { Id } from '@/tamsel/request'
import type { AssistantMessage } from './messages'

/** The question and its growing reply, by conversation. */
const running = shallowReactive(new Map<string, AssistantMessage[]>())

export const isReplyRunning = (conversationId: Id | undefined) => running.has(String(conversationId))

/** Grows with every piece of the reply. */
export function runningLength(conversationId: Id | undefined) {
  const { content = '', reasoningContent = '' } = running.get(String(conversationId))?.at(-1) ?? {}
  return content.length + reasoningContent.length
}

export const replyBegins = (conversationId: Id, exchange: AssistantMessage[]) =>
  void running.set(String(conversationId), exchange)

export const replyEnds = (conversationId: Id) => void running.delete(String(conversationId))

/** The list, ending in what runs instead of an older copy of it. */
export function withRunningReply(conversationId: Id | undefined, list: AssistantMessage[]) {
  const exchange = running.get(String(conversationId)) ?? []
  const isCopy = ({ localId }: AssistantMessage) => exchange.some(own => own.localId === localId)
  return [...list.filter(message => !isCopy(message)), ...exchange]
}
