import { LOGIN, LOGIN_NO_LOADING, narrated } from '@/tamsel/api/options'
import { type Id, request } from '@/tamsel/request'
import type { KefuMessage, KefuMessageDraft } from './kefu-codes'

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
