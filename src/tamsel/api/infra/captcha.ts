import { SILENT } from '@/tamsel/api/options'
import { request } from '@/tamsel/request'

export const CAPTCHA_TYPE = 'blockPuzzle'
export const CAPTCHA_PASSED = '0000'

export interface CaptchaPuzzle {
  /** A data URL, or a bare PNG in Base64; the piece likewise. */
  originalImageBase64: string
  jigsawImageBase64: string
  token: string
  /** When present, the answer is sent encrypted with it. */
  secretKey?: string
}

/** The captcha service's own envelope. It arrives inside ours, or in its place. */
export interface CaptchaReply {
  repCode?: string
  repMsg?: string
  repData?: CaptchaPuzzle | null
}

const ANONYMOUS = { ...SILENT, isToken: false }

export const get = (data: { captchaType: typeof CAPTCHA_TYPE; clientUid: string }) =>
  request<CaptchaReply | CaptchaPuzzle>({ url: '/system/captcha/get', method: 'POST', data, custom: ANONYMOUS })

export const check = (data: { captchaType: typeof CAPTCHA_TYPE; token: string; pointJson: string }) =>
  request<CaptchaReply | boolean>({ url: '/system/captcha/check', method: 'POST', data, custom: ANONYMOUS })
