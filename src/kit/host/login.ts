// The login SDKs of other apps, which only the phone's host can reach.
import { KitError } from '../error'
import { appHost, hostObject } from '.'
import { answerOfSdk } from './abandoned'

export type LoginSdk = 'wechat' | 'alipay' | 'apple'

export interface AuthorizeRequest {
  /** A mini program's container knows its own. */
  provider?: LoginSdk
  /** WeChat: answer the code alone, without the user's profile. */
  onlyAuthorize?: boolean
  /** Alipay: what the user is asked to allow. */
  scopes?: string
}

/** `window.VoltaraLogin`. An `errMsg` of "<call>:ok" is success; any other says what went wrong. */
export interface LoginHost {
  login(request: AuthorizeRequest, answer: (result: { errMsg: string; code?: string }) => void): void
  getUserInfo(provider: LoginSdk, answer: (result: { errMsg: string; userInfo?: object }) => void): void
}

const loginHost = () => hostObject<LoginHost>('VoltaraLogin')

async function ask<Result extends { errMsg: string }>(
  call: keyof LoginHost,
  send: (host: LoginHost, answer: (result: Result) => void) => void,
) {
  const host = loginHost()
  if (!host) throw new KitError(call, appHost() ? '当前版本暂不支持该功能，请更新 App' : '请在 Voltara App 中使用')
  const result = await answerOfSdk(new Promise<Result>(answer => send(host, answer)))
  if (result.errMsg !== `${call}:ok`) throw new KitError(call, result.errMsg.replace(`${call}:fail`, '').trim())
  return result
}

/** Lets the user authorise in the other app, and resolves the one-time code. Rejects when they don't. */
export async function authorize(request: AuthorizeRequest) {
  const { code = '' } = await ask<{ errMsg: string; code?: string }>('login', (host, answer) =>
    host.login(request, answer),
  )
  return code
}

/** What the provider tells about the user who has just authorised. */
export async function getAuthorizedUser(provider: LoginSdk) {
  const { userInfo = {} } = await ask<{ errMsg: string; userInfo?: object }>('getUserInfo', (host, answer) =>
    host.getUserInfo(provider, answer),
  )
  return userInfo
}
