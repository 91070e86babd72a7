// A reply is paid for at once, trickles out as server-sent events, and is stored whole with the last of them.
import { setTimeout as pause } from 'node:timers/promises'
import type { ChatSendRequest, ChatStreamFrame } from '@/biz/api/chat'
import { type Call, defineArea, refuse } from '../core/area'
import { nextId, worldState } from '../core/world'
import { answerTo, longAnswer } from './answers'
import { ownConversation, UNTITLED } from './conversations'
import type { Turn } from './history'
import { enabledModel, type StoredModel } from './models'
import { chargeReply } from './tokens'

/** How the next reply goes. */
interface Course {
  /**
   * "failing": half the text, then a frame with a failing code. "empty": no frame. "refused": one JSON object in place
   * of a stream. "cut": the connection breaks halfway, while the whole reply is stored. "split": chunks end inside
   * characters. "long": a text of `frames` frames.
   */
  kind?: 'failing' | 'empty' | 'refused' | 'cut' | 'split' | 'long'
  frames?: number
  /** The silence before the first chunk, and between two chunks. */
  thinkMs?: number
  pauseMs?: number
}

const CHARACTERS_PER_FRAME = 3
const LONG_FRAMES = 2000
const TITLE_LENGTH = 16
const FAILING_FRAME = { code: 1040004002, msg: '模型服务繁忙，请稍后重试' }

const courses = worldState((): Course[] => [])

const firstHalf = <Item>(items: Item[]) => items.slice(0, Math.ceil(items.length / 2))
const piecesOf = (text = '') => text.match(new RegExp(`.{1,${CHARACTERS_PER_FRAME}}`, 'gsu')) ?? []
const event = (data: ChatStreamFrame | '[DONE]') => `data: ${data === '[DONE]' ? data : JSON.stringify(data)}\n\n`

function compose(model: StoredModel, { content, attachmentUrls }: ChatSendRequest, course: Course) {
  if (course.kind === 'empty') return { answer: '' }
  if (course.kind === 'long') return { answer: longAnswer((course.frames ?? LONG_FRAMES) * CHARACTERS_PER_FRAME) }
  const { reasoning, answer } = answerTo(content, attachmentUrls)
  return {
    reasoning: model.reasons ? reasoning : undefined,
    answer: course.kind === 'failing' ? firstHalf([...answer]).join('') : answer,
  }
}

function eventsOf({ askedId, answerId, reasoning, answer }: Turn, { kind }: Course) {
  if (kind === 'empty') return [event('[DONE]')]
  const events = [
    { content: '' },
    ...piecesOf(reasoning).map(reasoningContent => ({ reasoningContent })),
    ...piecesOf(answer).map(content => ({ content })),
  ].map(piece => event({ code: 0, data: { send: { id: askedId }, receive: { id: answerId, ...piece } } }))
  if (kind === 'cut') return firstHalf(events)
  return [...events, event(kind === 'failing' ? FAILING_FRAME : '[DONE]')]
}

/** Parts the bytes after the first byte of their first Chinese character. */
function splitInsideCharacter(bytes: Uint8Array) {
  const seam = bytes.findIndex(byte => byte > 0x7f) + 1
  return seam ? [bytes.slice(0, seam), bytes.slice(seam)] : [bytes]
}

function trickle(turn: Turn, course: Course) {
  const { kind, thinkMs = 700, pauseMs = kind === 'long' ? 2 : 45 } = course
  const whole = eventsOf(turn, course).map(text => new TextEncoder().encode(text))
  const chunks = kind === 'split' ? whole.flatMap(splitInsideCharacter) : whole
  let sent = 0
  const store = () => {
    turn.isBeingWritten = false
  }
  return new ReadableStream({
    async pull(stream) {
      await pause(sent === 0 ? thinkMs : pauseMs)
      const chunk = chunks[sent++]
      if (sent >= chunks.length) store()
      if (chunk) stream.enqueue(chunk)
      else if (kind === 'cut') stream.error(new Error('The reply was cut on purpose'))
      else stream.close()
    },
    cancel: store,
  })
}

export default defineArea({
  operations: {
    'POST /ai/chat/message/send-stream'(call: Call<ChatSendRequest>) {
      const { world, member, body } = call
      const conversation = ownConversation(call, body.conversationId)
      const model = enabledModel(world, conversation.modelId)
      const course = courses(world).shift() ?? {}
      if (!body.content) refuse(400, '聊天内容不能为空')
      if (!model.rates) refuse(1040001002, '当前模型未配置 Token 价格')
      if (body.attachmentUrls.length > (model.maxImageAttachments ?? 0)) refuse(1040001003, '当前模型不支持这些图片')
      if (course.kind === 'refused' || body.content.includes('违禁')) refuse(1040002010, '内容安全校验未通过')

      const turn: Turn = {
        askedId: nextId(world),
        answerId: nextId(world),
        asked: body.content,
        pictures: body.attachmentUrls,
        time: world.now(),
        isBeingWritten: true,
        ...compose(model, body, course),
      }
      if (turn.answer) chargeReply(world, member, model, turn)
      conversation.turns.push(turn)
      conversation.updateTime = turn.time
      if (conversation.title === UNTITLED) conversation.title = [...turn.asked].slice(0, TITLE_LENGTH).join('')
      const headers = { 'content-type': 'text/event-stream' }
      return new Response(trickle(turn, course), { headers })
    },
  },

  controls: {
    /** Each call steers one reply, in order. */
    nextChatReply: (world, course: Course) => courses(world).push(course),
  },
})
