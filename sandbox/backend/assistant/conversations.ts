/*
 * Holds each member's chat conversations, beginning with the seeded ones, and answers the requests
 * that list, create, change and delete them. Handlers reach a single conversation through
 * ownConversation and change the stored object in place. Sending a message uses the same lookup to
 * add its turn, which the message and picture lists then read from the conversation's turns.
 */
import type { AiChatMessage, ChatConversationSettings } from '@/biz/api/chat'
import type { Id } from '@/tamsel/request'
import { memberState } from '../core/accounts'
import { type Call, defineArea, findById, pageOf, refuse } from '../core/area'
import { nextId } from '../core/world'
import { pastConversations, type Turn } from './history'
import { enabledModel } from './models'

/**
 * Also a marker: the first question sent replaces exactly this title with its own opening
 * characters.
 */
export const UNTITLED = '新对话'

const conversationsOf = memberState(pastConversations)

/**
 * Searches only the caller's own list, so another member's conversation is refused just like an
 * unknown id.
 */
export const ownConversation = ({ world, member }: Call, id: unknown) =>
  findById(conversationsOf(world, member), id) ?? refuse(1040003000, '对话不存在')

/**
 * One turn becomes two messages, the question first. The turn holds its whole text from the start,
 * so both answer and reasoning are held back here until the stream has ended.
 */
const messagesOf = (turn: Turn): AiChatMessage[] => [
  { id: turn.askedId, type: 'user', content: turn.asked, attachmentUrls: turn.pictures ?? null },
  {
    id: turn.answerId,
    type: 'assistant',
    content: turn.isBeingWritten ? '' : turn.answer,
    reasoningContent: (!turn.isBeingWritten && turn.reasoning) || null,
  },
]

export default defineArea({
  operations: {
    'GET /ai/chat/conversation/list': ({ world, member }) =>
      conversationsOf(world, member).map(({ turns, ...conversation }) => conversation),

    'POST /ai/chat/conversation/create'({ world, member, body }: Call<ChatConversationSettings>) {
      const conversations = conversationsOf(world, member)
      // Checked before an id is taken or anything is stored, so a refused model leaves no
      // conversation behind.
      const modelId = enabledModel(world, body.modelId).id
      const id = nextId(world)
      conversations.push({ id, modelId, title: body.title || UNTITLED, updateTime: world.now(), turns: [] })
      return id
    },

    'PUT /ai/chat/conversation/update'(call: Call<ChatConversationSettings & { id: Id }>) {
      const { id, title, modelId } = call.body
      const conversation = ownConversation(call, id)
      // A conversation on a withdrawn model can still be renamed.
      if (modelId && modelId !== conversation.modelId) conversation.modelId = enabledModel(call.world, modelId).id
      // An empty title keeps the old one.
      conversation.title = title || conversation.title
      conversation.updateTime = call.world.now()
      return true
    },

    'DELETE /ai/chat/conversation/delete'(call) {
      const conversations = conversationsOf(call.world, call.member)
      // The lookup refuses an unknown id before splice runs. Otherwise indexOf would give -1 and
      // splice would remove the last conversation.
      conversations.splice(conversations.indexOf(ownConversation(call, call.query.id)), 1)
      return true
    },

    'GET /ai/chat/message/list': call => ownConversation(call, call.query.conversationId).turns.flatMap(messagesOf),

    'GET /ai/asset/chat-list'({ world, member, query }) {
      const turns = conversationsOf(world, member).flatMap(conversation => conversation.turns)
      // Each picture carries the id of the question it was sent with; turns without pictures add
      // nothing.
      const assets = turns.flatMap(({ askedId, pictures = [] }) => pictures.map(url => ({ messageId: askedId, url })))
      return pageOf(assets, query)
    },
  },
})
