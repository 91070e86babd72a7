import { type AiAnswer, isGranted, wordsOf } from '@/biz/studio/api/client'
import { itemsOf } from '@/tamsel/helper/list'
import { withQuery } from '@/tamsel/helper/query'
import { type Answer, answerOf, createApiClient, failureOf, type Id } from '@/tamsel/request'
import { CHAT_API_BASE } from './base'
import type { AiChatConversation, AiChatMessage, AiChatModel, ChatConversationSettings } from './records'
import { sendChatMessageStream } from './stream'

export * from './models'
export type * from './records'
export * from './stream'
export * from './token'

const chatRequestMethods = createApiClient({ noAuth: true, showLoading: false })
const { get, post, put } = chatRequestMethods

const at = (path: string) => CHAT_API_BASE + path

/** Whatever goes wrong, it throws an error with words for the user. */
export async function unwrapChatResponse<Data>(call: Promise<Answer<Data>>) {
  const answer = await answerOf(call)
  if (answer && isGranted(answer)) return answer.data
  throw failureOf(answer, wordsOf((answer || {}) as AiAnswer, '请求失败'))
}

/** An answer of another shape fails, for it must not read as "there are none". */
const listAt = <Item>(path: string, query: object = {}) =>
  unwrapChatResponse(get(at(path), query, { expects: Array.isArray })).then(itemsOf<Item>)

/** The chat service. Its members resolve the answer's `data`, and reject in every other case. */
export const ChatApi = {
  getChatModelSimpleList: () => unwrapChatResponse(get(at('/ai/chat/model/simple-list'))).then(itemsOf<AiChatModel>),
  getProviderModelSimpleList: (query: object = {}) =>
    unwrapChatResponse(get(at('/ai/provider/model/simple-list'), query)),

  getChatConversationList: () => listAt<AiChatConversation>('/ai/chat/conversation/list'),
  createChatConversation: (body: ChatConversationSettings) =>
    unwrapChatResponse(post<Id>(at('/ai/chat/conversation/create'), body)),
  updateChatConversation: (body: ChatConversationSettings & { id: Id }) =>
    unwrapChatResponse(put(at('/ai/chat/conversation/update'), body)),
  deleteChatConversation: (id: Id) =>
    unwrapChatResponse(chatRequestMethods.delete(withQuery(at('/ai/chat/conversation/delete'), { id }), {})),

  getChatMessageList: (conversationId: Id) => listAt<AiChatMessage>('/ai/chat/message/list', { conversationId }),
  getChatAssetList: (query: object = {}) =>
    unwrapChatResponse(get(at('/ai/asset/chat-list'), query, { showError: false })),
  sendChatMessageStream,
}
