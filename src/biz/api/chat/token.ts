// The AI Token account. Unlike the chat service it is asked on the active API base, and resolves whole envelopes.
import { NUMBERED } from '@/tamsel/api/options'
import { createApiClient, type Id, type PageQuery, type PageResult } from '@/tamsel/request'

export const TokenFlow = { credited: 1, consumed: 2 } as const
export type TokenFlow = (typeof TokenFlow)[keyof typeof TokenFlow]

export interface AiTokenSummary {
  tokenBalance: number
  computeBalance: number | string
  totalExchangedToken: number
  totalUsedToken: number
  tokenCapacity: number
  usagePercent: number
  tokensPerCompute: number
  chatConsumeMultiplier: number
}

export interface AiTokenRecord {
  id: Id
  inorOut: TokenFlow
  bizTitle?: string
  remark?: string
  bizContent?: string
  bizId?: Id
  bizDetail?: string
  /** The model tokens that a consumption paid for. */
  bizAmount?: number
  /** AI Tokens, without a sign. */
  amount: number
  newBalance: number
  createTime?: number | string
}

export interface AiTokenExchange {
  computeAmount: number
  /** The time in ms of the first attempt. */
  requestId: number
}

const client = createApiClient({ showLoading: false })

export const AiTokenApi = {
  getAiTokenSummary: () => client.get<Partial<AiTokenSummary> | null>('/ai/token/summary'),
  exchangeAiToken: (body: AiTokenExchange) => client.post('/ai/token/exchange', body, NUMBERED),
  getAiTokenRecordPage: (query: PageQuery & { inorOut?: TokenFlow }) =>
    client.get<PageResult<AiTokenRecord>>('/ai/token/record/page', query),
}
