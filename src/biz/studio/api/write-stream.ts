// The AI writer, which sends a talk script piece by piece while it is writing.

import type { HttpResponse } from '@/kit/network'
import { jsonOrText } from '@/kit/network'
import { createEventReader, streamRequest } from '@/kit/stream'
import { parseJsonText } from '@/tamsel/helper/json'
import { itemsOf } from '@/tamsel/helper/list'
import { fieldsOf, isRecord } from '@/tamsel/helper/record'
import { getAccessToken, sendWithToken } from '@/tamsel/request'
import { AI_API_BASE, aiHeaders, isGranted, JSON_CONTENT, wordsOf } from './client'

/**
 * A run reports its end through either `onError` or `onComplete`, and `onChunk` is not called for
 * empty pieces.
 */
export interface AiWriteStreamCallbacks {
  onChunk?(piece: string, textSoFar: string): void
  onError?(error: unknown): void
  onComplete?(text: string): void
}

type TextHandler = (text: string) => void

const WRITING_FAILED = 'AI帮写失败'

/**
 * Unwraps one level per call until it meets a text: `{ data: { content: '甲' } }` goes through
 * `data`, then `content`, to '甲'. Numbers, null and other non-records give an empty text.
 */
export function extractAiText(value: unknown): string {
  if (typeof value === 'string') return value
  if (Array.isArray(value)) return value.map(extractAiText).join('')
  if (!isRecord(value)) return ''
  const { delta, message, text } = fieldsOf(itemsOf(value.choices)[0])
  const chosen = fieldsOf(delta).content || fieldsOf(message).content || text
  // A filled choice goes first. Among the other keys `??` takes the first one present, even when
  // it is empty.
  return extractAiText(chosen || (value.data ?? value.content ?? value.text ?? value.delta ?? value.answer))
}

interface AiWriteOutcome {
  ok: boolean
  message: string
  content: string
}

/**
 * Null means that there is no `code`, so no verdict; callers then treat the value as plain
 * content.
 */
export function parseAiWriteResponse(value: unknown): AiWriteOutcome | null {
  const answer = parseJsonText(value)
  if (!isRecord(answer) || !('code' in answer)) return null
  return { ok: isGranted(answer), message: wordsOf(answer, WRITING_FAILED), content: extractAiText(answer) }
}

function readFrame(payload: string, onText: TextHandler, onError: TextHandler) {
  if (!payload || payload === '[DONE]') return
  // The writer also sends plain text.
  const frame = jsonOrText(payload)
  // Only records are checked for a verdict, so plain text goes straight to `extractAiText`.
  const outcome = isRecord(frame) ? parseAiWriteResponse(frame) : null
  if (outcome && !outcome.ok) return onError(outcome.message)
  const text = extractAiText(frame)
  if (text) onText(text)
}

/** Every data line is a frame of its own, also where one event has several. */
const createFrameReader = (onText: TextHandler, onError: TextHandler) =>
  createEventReader(data => {
    // Trimming removes a carriage return, but also spaces at either end of plain text.
    for (const line of data.split('\n')) readFrame(line.trim(), onText, onError)
  })

/** @public */
export function parseSseData(text: string, onText: TextHandler, onError: TextHandler) {
  const reader = createFrameReader(onText, onError)
  reader.feed(text)
  // Ending the reader releases a last frame that has no closing blank line.
  reader.end()
}

/** The text of a backend that answered all at once, in place of frames. Throws when the answer is a "no". */
function wholeAnswerText({ statusCode, data }: HttpResponse) {
  // The HTTP status is judged before the body's own code; an empty 502 answer reads 'AI帮写失败(502)'.
  if (statusCode >= 400) throw new Error(wordsOf(fieldsOf(data), `${WRITING_FAILED}(${statusCode})`))
  const outcome = parseAiWriteResponse(data)
  if (outcome && !outcome.ok) throw new Error(outcome.message)
  // Anything but a record gives an empty text, which `append` takes without calling `onChunk`.
  return isRecord(data) ? extractAiText(data) : ''
}

async function writeScript(body: object, onChunk: AiWriteStreamCallbacks['onChunk']) {
  if (!getAccessToken()) throw new Error('请先登录后再使用AI帮写')
  let script = ''
  let firstComplaint = ''

  function append(piece: string) {
    script += piece
    if (piece) onChunk?.(piece, script)
  }

  async function listen(token: string) {
    // `||=` keeps the first complaint and ignores later ones. The reader is made per call, so half
    // a frame from an earlier call cannot leak in.
    const frames = createFrameReader(append, words => (firstComplaint ||= words))
    const response = await streamRequest({
      url: `${AI_API_BASE}/ai/write/digital-human/stream`,
      header: { ...aiHeaders(token), ...JSON_CONTENT, Accept: 'text/event-stream' },
      body,
      onText: frames.feed,
    })
    // Must run before returning, because the script is checked for emptiness right after.
    frames.end()
    return response
  }

  // An answer sent as one JSON record is added here as a single piece.
  append(wholeAnswerText(await sendWithToken(listen)))
  // A complaint counts only when no text came at all: a 500 frame followed by '甲' still succeeds.
  if (!script) throw new Error(firstComplaint || 'AI帮写暂无返回内容')
  return script
}

export async function generateDigitalHumanScriptStream(body: object = {}, callbacks: AiWriteStreamCallbacks = {}) {
  const script = await writeScript(body, callbacks.onChunk).catch((error: unknown) => {
    callbacks.onError?.(error)
    throw error
  })
  // Stands outside the catch, so an exception from this callback is not reported to `onError`.
  callbacks.onComplete?.(script)
  return script
}
