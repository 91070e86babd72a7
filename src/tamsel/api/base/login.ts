// The older account calls of the WeChat side. They pass the caller's record on as it is.

import { LOGIN } from '@/tamsel/api/options'
import { type Answer, request } from '@/tamsel/request'
import type { RequestCustom } from '@/tamsel/request/types'
import type { JsapiSignature } from '../member/auth'
import type { MemberConfig } from '../member/config'

/** Some answers carry the configuration in `result` instead of `data`. */
export type LoginConfigAnswer = false | (Exclude<Answer<MemberConfig | null>, false> & { result?: MemberConfig })

const SCENES_AFTER_LOGIN = [11, 14]

const get = (url: string, custom?: Partial<RequestCustom>) => (data?: object) => request({ url, data, custom })
const post = (url: string) => (data?: object) => request({ url, method: 'POST', data })

export const getLoginConfig = (data?: object): Promise<LoginConfigAnswer> =>
  request<MemberConfig | null>({ url: '/member/config/get', data })

/** @public */
export const mpautoLogin = (data: object, custom?: Partial<RequestCustom>) =>
  request({ url: '/member/user/wechat/mini/auth-login', method: 'POST', data, custom })

/** @public */
export const registerVerify = (data: { scene: number | string; [field: string]: unknown }) =>
  request<boolean>({
    url: SCENES_AFTER_LOGIN.includes(Number(data.scene))
      ? '/system/sms/send-sms-after-login'
      : '/system/sms/send-sms-before-login',
    method: 'POST',
    data,
  })

/**
 * The address goes into the query as it stands; the operation of the same name in `member/auth` encodes it.
 * @public
 */
export const createWeixinMpJsapiSignature = (url: string) =>
  request<JsapiSignature>({ url: `/member/auth/create-weixin-jsapi-signature?url=${url}`, method: 'POST' })

/** @public */
export const checkToken = get('/member/user/wechat/check-token')
/** @public */
export const getShopInfo = get('/member/user/shop/info')
/** @public */
export const getShopswitchAccount = get('/member/user/shop/switch-account')
/** @public */
export const getHomeIcon = get('/member/user/home')
/** @public */
export const getisVip = get('/member/user/is-vip', LOGIN)
/** @public */
export const getInviteInfowechat = get('/member/user/wechat/invite-info')

/** @public */
export const registerLockPowder = post('/member/user/wechat/mini/register-lock-powder')
/** @public */
export const fanLockingH5 = post('/member/user/wechat/mp/register-lock-powder')
/** @public */
export const wxH5autoLoginNew = post('/member/user/wechat/mp/auth-login')
/** @public */
export const wxH5updateOpenId = post('/member/user/wechat/mp/update-open-id')
/** @public */
export const wechatAndH5UserLogin = post('/member/user/wechat/wechat-and-h5-user-login')
/** @public */
export const smsCodeLogin = post('/member/user/wechat/sms-code-login')
/** @public */
export const skLogin = post('/member/user/wechat/sk-login')
/** @public */
export const getLogout = post('/member/auth/logout')
