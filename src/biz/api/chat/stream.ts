// Sends one message and reads its reply while it is written. Of the request layer it takes only the token: no failover.
import { type AiAnswer, aiRequestErrorText, wordsOf } from '@/biz/studio/api/client'
import { KitError } from '@/kit/error'
import { type HttpResponse, jsonOrText } from '@/kit/network'
import { createEventReader, streamRequest } from '@/kit/stream'
import { fieldsOf, isRecord } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { getTenantId, sendWithToken } from '@/tamsel/request'
import { CHAT_API_BASE } from './base'
import type { ChatSendRequest, ChatStreamFrame } from './records'

type FrameHandler = (frame: ChatStreamFrame) => void

export interface ChatStreamCallbacks {
  /** Throwing ends the stream, which then rejects with what was thrown. */
  onChunk?: FrameHandler
  onError?(error: unknown): void
  onComplete?(): void
}

const CHAT_FAILED = '聊天请求失败'
const END_MARKER = '[DONE]'
/** How long a line that stays open after the marker is still listened to. */
const SILENCE_AFTER_END_MS = 2000

export function toBearerHeader(token: unknown) {
  const bare = textOf(String(token ?? '').replace(/^bearer\s+/i, ''))
  return bare && `Bearer ${bare}`
}

const createFrameReader = (onFrame: FrameHandler, onEnd = () => {}) =>
  createEventReader(data => {
    const text = data.trim()
    if (text === END_MARKER) return onEnd()
    if (!text) return
    const frame = jsonOrText(text)
    if (isRecord(frame)) onFrame(frame)
    else console.warn('parse chat stream failed', text)
  })

/** @public */
export function parseChatStream(text: string, onFrame: FrameHandler) {
  const frames = createFrameReader(onFrame)
  frames.feed(text)
  frames.end()
}

/** A backend that does not stream answers one JSON object: the only frame, or its refusal. */
function readWholeAnswer(answer: AiAnswer & ChatStreamFrame, onFrame: FrameHandler) {
  if (answer.code) throw new Error(wordsOf(answer, CHAT_FAILED))
  onFrame(answer)
}

function checkStatus({ statusCode, data }: HttpResponse) {
  if (statusCode === 401) throw new Error('请先登录')
  if (statusCode < 200 || statusCode >= 300) throw new Error(textOf(fieldsOf(data).msg) || CHAT_FAILED)
}

/** With its end marker a reply is whole, whatever becomes of the line. */
async function listen(token: string, body: ChatSendRequest, onFrame: FrameHandler): Promise<HttpResponse> {
  const line = new AbortController()
  let silence: ReturnType<typeof setTimeout> | undefined
  let isWhole = false
  const frames = createFrameReader(onFrame, () => {
    isWhole = true
  })
  try {
    const response = await streamRequest({
      url: `${CHAT_API_BASE}/ai/chat/message/send-stream`,
      header: {
        Authorization: toBearerHeader(token),
        'tenant-id': String(getTenantId()),
        'Content-Type': 'application/json;charset=UTF-8',
        Accept: 'text/event-stream',
      },
      body,
      signal: line.signal,
      onText(text) {
        frames.feed(text)
        clearTimeout(silence)
        if (isWhole) silence = setTimeout(() => line.abort(), SILENCE_AFTER_END_MS)
      },
    })
    frames.end()
    return response
  } catch (error) {
    if (isWhole && error instanceof KitError) return { statusCode: 200, data: '' }
    throw error
  } finally {
    clearTimeout(silence)
  }
}

async function readReply(body: ChatSendRequest, onFrame: FrameHandler) {
  const response = await sendWithToken(token => listen(token, body, onFrame))
  if (isRecord(response.data)) readWholeAnswer(response.data, onFrame)
  checkStatus(response)
  return response
}

export async function sendChatMessageStream(body: ChatSendRequest, callbacks: ChatStreamCallbacks = {}) {
  const { onChunk = () => {}, onError, onComplete } = callbacks
  const response = await readReply(body, onChunk).catch((cause: unknown) => {
    // The message is shown in the reply's place, and the kit's own words are not for users.
    const error = cause instanceof KitError ? new Error(aiRequestErrorText(cause, CHAT_FAILED), { cause }) : cause
    onError?.(error)
    throw error
  })
  onComplete?.()
  return response
}
