import type { Id } from '@/tamsel/request'

/** Prices are per million model tokens. */
export interface AiChatModel {
  id: Id
  displayName?: string
  display_name?: string
  name?: string
  capabilityName?: string
  capability_name?: string
  /** The provider's id: "deepseek-ai/deepseek-v3.2". */
  model?: string
  modelType?: string
  platform?: string
  platformName?: string
  recommended?: boolean | number
  /** Larger first. */
  sort?: number
  temperature?: number | null
  maxTokens?: number | null
  supportImageAttachment?: boolean | number | string
  maxImageAttachments?: number | null
  inputAiTokenPerMillion?: number | null
  outputAiTokenPerMillion?: number | null
  inputComputePerMillion?: number | null
  outputComputePerMillion?: number | null
  /** What the backend itself pays. */
  inputPricePerMillion?: number | null
  outputPricePerMillion?: number | null
}

export interface AiChatConversation {
  id: Id
  title?: string
  modelId?: Id
  updateTime?: number | string
}

export interface ChatConversationSettings {
  modelId?: Id
  title?: string
  temperature: number
  maxTokens: number
  /** How many earlier messages the model is shown. */
  maxContexts: number
}

export interface AiChatMessage {
  id: Id
  /** "assistant" or "ASSISTANT"; anything else is the user. */
  type?: string
  content?: string
  attachmentUrls?: string[] | null
  reasoningContent?: string | null
}

export interface ChatSendRequest {
  conversationId: Id
  content: string
  attachmentUrls: string[]
  useContext: boolean
  useSearch: boolean
}

export interface ChatStreamFrame {
  /** Absent or 0 while all is well. */
  code?: number
  msg?: string
  data?: {
    /** The user's message, as stored. */
    send?: { id?: Id }
    /** The reply as stored, with the next piece of each of its texts. */
    receive?: { id?: Id; content?: string | null; reasoningContent?: string | null }
  } | null
}
