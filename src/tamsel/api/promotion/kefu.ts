import { LOGIN, LOGIN_NO_LOADING, narrated } from '@/tamsel/api/options'
import { type Id, request } from '@/tamsel/request'

export const CHAT_CONTENT_TYPE = { TEXT: 1, IMAGE: 2, PRODUCT: 3, ORDER: 4, SYSTEM: 5 } as const
export const CHAT_SENDER_TYPE = { MEMBER: 1, ADMIN: 2 } as const

export interface KefuMessageDraft {
  contentType: number
  /** JSON text of `{ text }`, `{ picUrl }`, the goods or the order; a system notice is plain text. */
  content: string
}

export interface KefuMessage extends KefuMessageDraft {
  id: Id
  senderType: number
  senderAvatar: string
  createTime: number
}

export interface KefuMessageQuery {
  no: number
  limit: number
  /** Asks for the messages older than this date text. */
  createTime?: string
}

export const sendKefuMessage = (data: KefuMessageDraft) =>
  request<Id>({
    url: '/promotion/kefu-message/send',
    method: 'POST',
    data,
    custom: { ...LOGIN, ...narrated('发送中', '发送成功') },
  })

/** Newest first. */
export const getKefuMessageList = (params: KefuMessageQuery) =>
  request<KefuMessage[]>({ url: '/promotion/kefu-message/list', method: 'GET', params, custom: LOGIN_NO_LOADING })
