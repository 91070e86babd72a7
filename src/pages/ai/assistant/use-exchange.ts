import { shallowReactive } from 'vue'
import { ChatApi, type ChatSendRequest, type ChatStreamFrame } from '@/biz/api/chat'
import { defineEvent } from '@/kit/events'
import { oncePerFrame } from '@/kit/next-frame'
import { onHide, onUnload, usePage } from '@/kit/pages'
import { errorText } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import type { Id } from '@/tamsel/request'
import { type AssistantMessage, EMPTY_REPLY, isBlankReply, nextLocalNumber } from './messages'
import { replyBegins, replyEnds } from './running-replies'
import type { Transcript } from './use-transcript'

/** How far the cache may lag behind a reply that is being written. */
const CACHE_LAG_MS = 2000

/** A reply goes on when its page closes, and the user may be back on a new one by its end. */
export const REPLY_ENDED = defineEvent<Id>('assistant reply ended')

/** One question and its reply. It writes to these two messages only, wherever their conversation is by then. */
function beginExchange(transcript: Transcript, { conversationId, content, attachmentUrls }: ChatSendRequest) {
  const number = nextLocalNumber(transcript.messages.value)
  const question = shallowReactive<AssistantMessage>({
    localId: `local-user-${number}`,
    type: 'user',
    content,
    attachmentUrls,
  })
  /** Frames come faster than the screen draws, so they gather here. */
  const arrived = { id: undefined as Id | undefined, content: '', reasoningContent: '', loading: true }
  const reply = shallowReactive<AssistantMessage>({
    ...arrived,
    localId: `local-ai-${number + 1}`,
    type: 'assistant',
    reasoningCollapsed: false,
    replyUserLocalId: question.localId,
  })
  let cacheTimer: ReturnType<typeof setTimeout> | undefined

  const drawSoon = oncePerFrame(() => Object.assign(reply, arrived))

  function record() {
    clearTimeout(cacheTimer)
    cacheTimer = undefined
    const recorded = [question, Object.assign(reply, arrived)]
    if (transcript.isOnScreen(conversationId)) return transcript.save()
    transcript.edit(conversationId, list =>
      list.map(message => recorded.find(own => own.localId === message.localId) ?? message),
    )
  }

  function applyChatStreamFrame({ code, msg, data }: ChatStreamFrame) {
    if (code) throw new Error(msg || '聊天请求失败')
    if (!data?.receive) return
    question.id = data.send?.id || question.id
    arrived.id = data.receive.id || arrived.id
    arrived.content += data.receive.content ?? ''
    arrived.reasoningContent += data.receive.reasoningContent ?? ''
    arrived.loading = !arrived.content
    drawSoon()
    cacheTimer ??= setTimeout(record, CACHE_LAG_MS)
  }

  /** `notice` stands in place of whatever has arrived. */
  function end(notice?: string) {
    arrived.content = notice ?? (isBlankReply({ ...reply, ...arrived }) ? EMPTY_REPLY : arrived.content)
    arrived.loading = false
    record()
    replyEnds(conversationId)
  }

  replyBegins(conversationId, [question, reply])
  transcript.append(question, reply)
  return { applyChatStreamFrame, record, end }
}

/**
 * Answers a function that sends a message and lets its reply grow in the list. It never rejects, and resolves whether the
 * reply came to its end.
 */
export function useExchange(transcript: Transcript) {
  const page = usePage()
  let running: ReturnType<typeof beginExchange> | undefined

  onHide(() => running?.record())
  onUnload(() => running?.record())

  return async (request: ChatSendRequest) => {
    running = beginExchange(transcript, request)
    let isAnswered = false
    try {
      await ChatApi.sendChatMessageStream(request, { onChunk: running.applyChatStreamFrame })
      running.end()
      isAnswered = true
      await transcript.load()
    } catch (error) {
      running.end(errorText(error, '回复中断，请稍后重试'))
      if (page.isShown && transcript.isOnScreen(request.conversationId)) toast(errorText(error, '发送失败'))
    }
    running = undefined
    transcript.scrollToBottom()
    REPLY_ENDED.emit(request.conversationId)
    return isAnswered
  }
}
