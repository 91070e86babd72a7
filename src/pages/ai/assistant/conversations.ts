import type { AiChatConversation } from '@/biz/api/chat'

export const NEW_CONVERSATION_TITLE = '新对话'

/** The operator tests the chat service under these titles. */
const DEBUG_CONVERSATION_TITLE =
  /^(最终流式验证|默认模型流调试|模型流调试|AstraFlow流式调试|AstraFlow完整流调试|流式调试)/

/** The newest first. */
export const listedConversations = (conversations: AiChatConversation[]) =>
  conversations
    .filter(({ title }) => !DEBUG_CONVERSATION_TITLE.test(title ?? ''))
    .sort((a, b) => Number(b.id ?? 0) - Number(a.id ?? 0))
