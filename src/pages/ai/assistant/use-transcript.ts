import { onScopeDispose, ref, shallowReactive, shallowRef, toRaw, watch } from 'vue'
import { ChatApi } from '@/biz/api/chat'
import { oncePerFrame } from '@/kit/next-frame'
import { useLoad } from '@/tamsel/composables/use-load'
import { sameId } from '@/tamsel/helper/id'
import type { Id } from '@/tamsel/request'
import { bindTaskToConversation, readChatCache, saveChatCache } from './cache'
import { type AssistantMessage, keepingUnchanged, mergeAssistantMessages, messageFromStored } from './messages'
import { runningLength, withRunningReply } from './running-replies'
import { restoreTaskCards } from './task-cards'

/**
 * The open conversation's messages, kept in step with its cache. Each is reactive by itself, so a growing reply draws
 * one row however long the list is.
 */
export function useTranscript(onLoaded: (messages: AssistantMessage[]) => void) {
  const conversationId = ref<Id>()
  const messages = shallowRef<AssistantMessage[]>([])
  /** Until the backend has answered, an empty list is no empty conversation. */
  const isKnown = ref(true)
  /** Counts up whenever the list's end should come into view. */
  const scrollRequests = ref(0)
  /** Moves on with every switch and every send: a load that began before either is outdated. */
  let edition = 0
  let isGone = false

  const history = useLoad(fetchHistory, { on: 'demand', refusal: 'failed', onLoaded: merge })

  const isOnScreen = (id: Id | undefined) => !isGone && sameId(id, conversationId.value)
  /** Scrolling lays the list out. That waits for the frame, which has to do it anyway. */
  const scrollToBottom = oncePerFrame(() => scrollRequests.value++)
  /** Reading every field of a long list through its proxies takes several times as long. */
  const plainMessages = () => messages.value.map(toRaw)
  const save = () => saveChatCache(conversationId.value, plainMessages())

  function draw(list: AssistantMessage[]) {
    messages.value = withRunningReply(conversationId.value, list).map(message => shallowReactive(message))
  }

  async function fetchHistory() {
    const [id, askedIn] = [conversationId.value as Id, edition]
    const [stored, cards] = await Promise.all([ChatApi.getChatMessageList(id), restoreTaskCards(id)])
    return { askedIn, cards, stored: stored.map(messageFromStored) }
  }

  function merge({ askedIn, stored, cards }: Awaited<ReturnType<typeof fetchHistory>>) {
    if (askedIn !== edition) return
    const merged = mergeAssistantMessages(stored, cards, readChatCache(conversationId.value))
    draw(keepingUnchanged(plainMessages(), merged))
    isKnown.value = true
    for (const { type, taskId } of messages.value) {
      if (type === 'task') bindTaskToConversation(taskId, conversationId.value)
    }
    save()
    onLoaded(messages.value)
    scrollToBottom()
  }

  /** Turns to a conversation, or to none. Its cache stands in until `load` has been answered. */
  function turnTo(id: Id | undefined, { isNew = false } = {}) {
    edition++
    conversationId.value = id
    isKnown.value = isNew || !id
    draw(isNew ? [] : mergeAssistantMessages([], [], readChatCache(id)))
    if (isNew) save()
    scrollToBottom()
  }

  /** Never rejects: after a failure the list is as it was. */
  async function load() {
    if (isOnScreen(conversationId.value)) await history.reload({ clear: !isKnown.value })
  }

  function append(...added: AssistantMessage[]) {
    edition++
    draw([...messages.value, ...added])
    save()
    scrollToBottom()
  }

  /** Changes a conversation where it is by now: on the screen, or else in its cache. */
  function edit(id: Id | undefined, change: (list: AssistantMessage[]) => AssistantMessage[]) {
    if (isOnScreen(id)) {
      draw(change(messages.value))
      return save()
    }
    const cached = readChatCache(id)
    if (cached.length > 0) saveChatCache(id, change(cached))
  }

  watch(() => runningLength(conversationId.value), scrollToBottom)
  onScopeDispose(() => {
    isGone = true
  })

  return {
    conversationId,
    messages,
    isKnown,
    scrollRequests,
    history,
    isOnScreen,
    turnTo,
    load,
    append,
    edit,
    save,
    scrollToBottom,
  }
}

export type Transcript = ReturnType<typeof useTranscript>
