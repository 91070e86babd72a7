/*
 * Links social accounts to the member and fetches subscription templates and mini-program codes.
 * `type` chooses the platform in the calls that look up, bind or unbind; unbinding also needs the
 * `openid`, which both `getSocialUser` and `socialBind` answer.
 */
import { NO_LOADING, narrated, SILENT } from '@/tamsel/api/options'
import { request } from '@/tamsel/request'

export const SOCIAL_TYPE = { WECHAT_OPEN_PLATFORM: 32, ALIPAY: 40 } as const

export interface SocialUser {
  openid: string
  nickname?: string
  avatar?: string
}

export interface SubscribeTemplate {
  id: string
  title: string
}

/**
 * Null is a possible answer, so check it before reading `openid`.
 */
export const getSocialUser = (type: number) =>
  request<SocialUser | null>({ url: '/member/social-user/get', params: { type }, custom: NO_LOADING })

/** Answers the openid of the bound account. */
export const socialBind = (type: number, code: string, state: string) =>
  request<string>({
    url: '/member/social-user/bind',
    method: 'POST',
    data: { type, code, state },
    custom: narrated('绑定中', '绑定成功'),
  })

/**
 * A DELETE that carries a body: `type` and `openid` go in `data`, not in the query.
 */
export const socialUnbind = (type: number, openid: string) =>
  request<boolean>({ url: '/member/social-user/unbind', method: 'DELETE', data: { type, openid }, custom: NO_LOADING })

export const getSubscribeTemplateList = () =>
  request<SubscribeTemplate[]>({ url: '/member/social-user/get-subscribe-template-list', custom: SILENT })

/** Answers the mini-program code as a PNG in Base64. */
export const getWxaQrcode = (path: string, scene: string) =>
  request<string>({ url: '/member/social-user/wxa-qrcode', method: 'POST', data: { scene, path, checkPath: false } })
