import { type Answer, request } from '@/tamsel/request'
import type { LoginResult } from '../member/auth'

/** These answers carry `error` beside `code`; 0 means signed in. */
export type ThirdLoginAnswer = false | (Exclude<Answer<LoginResult>, false> & { error?: number })

interface ThirdLogin<Payload> {
  payload: Payload
  /** The share link through which the member came, if any. */
  shareInfo: object
}

// Under "/member/auth/", because only there does the request layer store the tokens of an answer.
const loginThrough = (provider: string, data: object): Promise<ThirdLoginAnswer> =>
  request<LoginResult>({
    url: `/member/auth/${provider}/login`,
    method: 'POST',
    data,
    custom: { loadingMsg: '登录中' },
  })

export const wechat = {
  /** `payload` is the URL-encoded JSON text of `{ code }`. */
  login: (data: ThirdLogin<string> & { platform: 'openPlatform' }) => loginThrough('wechat', data),
}

export const apple = {
  /** `payload` is the user information as Apple gave it. */
  login: (data: ThirdLogin<object>) => loginThrough('apple', data),
}
