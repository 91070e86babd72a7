/*
 * Serves a member's support conversation and plays the agent's side of it. The list request reads
 * the stored messages back by time, and the send request appends to them. Messages from both sides
 * go through `post`, which stores a message and pushes it to the member. A text message also
 * starts two timers, one for a read notice and one for a canned answer, so these arrive after the
 * send request has been answered.
 */
import { setTimeout } from 'node:timers'
import type { KefuMessage, KefuMessageDraft } from '@/tamsel/api/promotion/kefu'
import kefu from '../../data/kefu.json' with { type: 'json' }
import { type Member, memberState } from '../core/accounts'
import { type Call, defineArea, refuse } from '../core/area'
import { timeOf } from '../core/clock'
import { PICTURE_HOST } from '../core/hosts'
import { seeded } from '../core/seed'
import { push, pushLines } from '../core/sockets'
import { nextId, type World } from '../core/world'

const TEXT = 1
const PUSH = { NEW_MESSAGE: 'kefu_message_type', READ: 'kefu_message_read_status_change' }
const AGENT = { senderType: 2, senderAvatar: `https://${PICTURE_HOST}/avatars/agent.webp` }
const MEMBER = { senderType: 1, senderAvatar: '' }
const READ_AFTER_MS = 600
const ANSWER_AFTER_MS = 1400

/**
 * The first pattern that matches wins, so order matters: a question with both 物流 and 退 gets the
 * shipping answer. The last one has the `s` flag so that even a lone line break matches, which
 * leaves no non-empty question unanswered.
 */
const ANSWERS: [RegExp, string][] = [
  [/发货|物流|快递/, '16:00 前付款的订单当天发出，发出后在订单里点“查看物流”就能看到进度[微笑]'],
  [/退|换|售后/, '在订单详情里点“申请售后”就可以，我们会在 24 小时内处理[合十]'],
  [/./s, '收到，我这就帮您看一下[微笑]'],
]

/** Oldest first. */
const conversationOf = memberState((world, member) =>
  seeded<KefuMessage[]>(
    world,
    kefu.messages.filter(({ userId }) => userId === member.id),
  ),
)

function post(world: World, member: Member, draft: KefuMessageDraft, sender: typeof AGENT) {
  // The sender is spread after the draft, so its type and avatar win over any that the draft
  // carries.
  const message = { id: nextId(world), ...draft, ...sender, createTime: world.now() }
  conversationOf(world, member).push(message)
  push(world, member, PUSH.NEW_MESSAGE, message)
  return message.id
}

/** On real timers: nobody makes a request that the world's own agenda could wait for. */
function haveAgentAnswer(world: World, member: Member, question: string) {
  const text = ANSWERS.find(([topic]) => topic.test(question))?.[1]
  const answer = { contentType: TEXT, content: JSON.stringify({ text }) }
  // `unref` keeps a waiting timer from holding the process open. The read notice is due at 600 ms
  // and the answer at 1400 ms, so the question shows as read before it is answered.
  setTimeout(() => push(world, member, PUSH.READ, {}), READ_AFTER_MS).unref()
  setTimeout(() => post(world, member, answer, AGENT), ANSWER_AFTER_MS).unref()
}

export default defineArea({
  operations: {
    // The cursor names a second, and takes in all of it.
    'GET /promotion/kefu-message/list'({ world, member, query: { createTime, limit } }) {
      // A cursor of 12:00:05 gives a bound of 12:00:06.000, so a message stored at 12:00:05.900 is
      // still listed. Without a cursor the bound is infinity and nothing is held back.
      const before = createTime ? timeOf(createTime) + 1000 : Number.POSITIVE_INFINITY
      const older = conversationOf(world, member).filter(message => message.createTime < before)
      // The stored order is oldest first, so the negative slice takes the newest messages, and the
      // reversal puts the latest on top. A missing, zero or non-numeric limit counts as 20.
      return older.slice(-(Number(limit) || 20)).reverse()
    },

    'POST /promotion/kefu-message/send'({ world, member, body: { contentType, content } }: Call<KefuMessageDraft>) {
      if (!content) refuse(400, '消息不能为空')
      // The timers are set before the question is stored, but they cannot fire until this handler
      // has returned, so the question still comes first in the conversation.
      if (contentType === TEXT) haveAgentAnswer(world, member, content)
      return post(world, member, { contentType, content }, MEMBER)
    },
  },

  controls: {
    /** `{ online: false }` cuts every push connection, and refuses new ones until `{ online: true }`. */
    setPushOnline(world, { online }: { online: boolean }) {
      const lines = pushLines(world)
      lines.isDown = !online
      if (!online) for (const line of lines.open.keys()) line.cut()
    },
  },
})
