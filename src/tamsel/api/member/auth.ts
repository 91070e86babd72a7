/*
 * Wraps the backend's member authentication endpoints, from passwords and SMS codes to social
 * accounts and token refresh. Each function builds one request and chooses the texts shown around
 * it; no state is kept here. Binding a number to a WeChat account takes several calls in order:
 * `wechatPrepare` answers a `bindTicket` when there is no login yet, `wechatCheckMobile` sends a
 * number along with that ticket, and `wechatComplete` trades ticket, number and SMS code for the
 * login.
 */
import { narrated, SILENT } from '@/tamsel/api/options'
import { type Id, request } from '@/tamsel/request'
import type { RequestCustom, SessionTokens } from '@/tamsel/request/types'

/** The refusals that the sign-in screens react to. */
export const AUTH_ERROR = {
  MOBILE_NOT_REGISTERED: 1004001001,
  MOBILE_ALREADY_REGISTERED: 1004003010,
  BIND_TICKET_EXPIRED: 1004003012,
} as const

/**
 * Sent as `scene` when a code is requested, so the numbers belong to the backend and cannot be
 * renumbered here alone.
 */
export const SMS_SCENE = {
  LOGIN: 1,
  CHANGE_MOBILE: 2,
  CHANGE_PASSWORD: 3,
  RESET_PASSWORD: 4,
  REGISTER: 5,
  WECHAT_BIND: 17,
} as const

/** The request layer stores the tokens of every answer of this area; callers only look at the code. */
export interface LoginResult extends SessionTokens {
  userId: Id
  /** After a social login. */
  openid?: string
}

export interface SmsCredentials {
  mobile: string
  code: string
  inviteCode?: string
}

/** A WeChat account with a phone number is signed in at once (`login`); one without gets a ticket to bind one. */
export interface WechatPreparation {
  login?: LoginResult
  bindTicket?: string
}

export interface WechatMobileCheck {
  /** "UNREGISTERED" for a number without a member. */
  status: string
  showInviteCode: boolean
}

export interface JsapiSignature {
  appId: string
  nonceStr: string
  timestamp: number
  url: string
  signature: string
}

type SmsOptions = Partial<Pick<RequestCustom, 'showLoading' | 'showError'>>

/**
 * `narrated` gives the loading text, the success toast and its text; `signsIn` is added on top. A
 * call with other texts, such as `wechatComplete`, has to set the flag itself.
 */
const SIGNING_IN = { ...narrated('登录中', '登录成功'), signsIn: true }

/**
 * Fixes the URL and returns the actual sender, so both versions share one body and one set of
 * texts. The options can switch off the loading indicator and the error toast only: with both
 * false, `showSuccess` from `narrated` is still true.
 */
const smsSender =
  (url: string) =>
  (
    mobile: string,
    scene: number,
    captchaVerification: string,
    { showLoading = true, showError = true }: SmsOptions = {},
  ) =>
    request<boolean>({
      url,
      method: 'POST',
      data: { mobile, scene, captchaVerification },
      custom: { ...narrated('发送中', '发送成功'), showLoading, showError },
    })

export const login = (data: { mobile: string; password: string }) =>
  request<LoginResult>({ url: '/member/auth/login', method: 'POST', data, custom: SIGNING_IN })

export const smsLoginV2 = (data: SmsCredentials) =>
  request<LoginResult>({ url: '/member/auth/v2/sms-login', method: 'POST', data, custom: SIGNING_IN })

export const registerV2 = (data: SmsCredentials) =>
  request<LoginResult>({
    url: '/member/auth/v2/register',
    method: 'POST',
    data,
    custom: narrated('注册中', '注册成功'),
  })

/** @public */
export const sendSmsCode = smsSender('/member/auth/send-sms-code')

export const sendSmsCodeV2 = smsSender('/member/auth/v2/send-sms-code')

export const logout = () => request<boolean>({ url: '/member/auth/logout', method: 'POST' })

/**
 * The token travels as a query parameter, and the POST has no body. `SILENT` keeps a renewal from
 * showing a loading indicator or an error toast.
 */
export const refreshToken = (refreshToken: string) =>
  request<LoginResult>({ url: '/member/auth/refresh-token', method: 'POST', params: { refreshToken }, custom: SILENT })

/** @public */
export const checkToken = () => request<boolean>({ url: '/member/auth/check-token', custom: SILENT })

/**
 * Sets a loading text but no success toast: the answer is only a string, not a login.
 */
export const socialAuthRedirect = (type: number, redirectUri: string) =>
  request<string>({
    url: '/member/auth/social-auth-redirect',
    params: { type, redirectUri },
    custom: { loadingMsg: '登录中' },
  })

export const socialLogin = (type: number, code: string, state: string) =>
  request<LoginResult>({
    url: '/member/auth/social-login',
    method: 'POST',
    data: { type, code, state },
    custom: SIGNING_IN,
  })

/** @public */
export const wechatPrepare = (type: number, code: string, state = '') =>
  request<WechatPreparation>({
    url: '/member/auth/wechat/prepare',
    method: 'POST',
    data: { type, code, state },
    custom: { loadingMsg: '微信授权中' },
  })

export const wechatCheckMobile = (bindTicket: string, mobile: string) =>
  request<WechatMobileCheck>({
    url: '/member/auth/wechat/check-mobile',
    method: 'POST',
    data: { bindTicket, mobile },
    custom: { loadingMsg: '检查手机号中' },
  })

export const wechatComplete = (data: SmsCredentials & { bindTicket: string }) =>
  request<LoginResult>({
    url: '/member/auth/wechat/complete',
    method: 'POST',
    data,
    custom: { ...narrated('绑定中', '绑定成功'), signsIn: true },
  })

/**
 * Both codes are plain strings side by side, so the compiler does not notice when they are
 * swapped.
 */
export const weixinMiniAppLogin = (phoneCode: string, loginCode: string, state: string) =>
  request<LoginResult>({
    url: '/member/auth/weixin-mini-app-login',
    method: 'POST',
    data: { phoneCode, loginCode, state },
    custom: SIGNING_IN,
  })

/** @public */
export const createWeixinMpJsapiSignature = (url: string) =>
  request<JsapiSignature>({
    url: '/member/auth/create-weixin-jsapi-signature',
    method: 'POST',
    params: { url },
    custom: SILENT,
  })
