// What the request layer does about sessions: it keeps the tokens that login answers carry, and renews an expired one.
import { inOneTab } from '@/kit/lock'
import { fieldsOf } from '@/tamsel/helper/record'
import { dataOf } from './answer'
import { sessionText } from './failure-text'
import { sessionKeeper } from './keeper'
import { getAccessToken, getRefreshToken } from './tokens'
import type { Answer, ResponseEnvelope, SessionTokens } from './types'

/** Stands in for an answer that calls a login a success and brings no session. */
export const FAILED_LOGIN: ResponseEnvelope = { code: -1, msg: '登录失败，请重试', data: null }

export const isRefreshCall = (url: string) => url.includes('/member/auth/refresh-token')

const holdsTokens = (value: unknown): value is SessionTokens => !!fieldsOf(value).accessToken

export const tokensIn = (data: unknown) => [data, fieldsOf(data).login].find(holdsTokens)

export function captureTokens(url: string, { code, data }: ResponseEnvelope) {
  const tokens = tokensIn(data)
  if (!tokens || !url.includes('/member/auth/') || isRefreshCall(url)) return
  sessionKeeper().keepTokens(tokens)
  // Every way to sign in passes here, so no screen has to remember to load the member's records and cart.
  if (code === 0) sessionKeeper().welcome()
}

export function expireSession() {
  const session = sessionKeeper()
  // A visitor has nothing to end, and the host may hold a session that the app has yet to take over.
  if (session.isLogin() || getAccessToken()) session.end()
  session.askToSignIn()
  return Promise.reject({ code: 401, msg: sessionText(session.isLogin()) })
}

/** A refresh, a login or another tab has stored a new access token since this one was. */
export const isSuperseded = (accessToken: string) => ![accessToken, ''].includes(getAccessToken())

/**
 * Resolves whether there is a new token to try. The backend's word counts only while the refresh token that it speaks
 * of is the stored one: meanwhile the member may have logged out, another signed in, or another tab used it up.
 */
async function renew(refreshToken: string) {
  const isStored = () => getRefreshToken() === refreshToken
  const tokens = isStored() && tokensIn(await dataOf(sessionKeeper().refresh(refreshToken)))
  if (!isStored()) return !!getAccessToken()
  if (tokens) sessionKeeper().keepTokens(tokens)
  return !!tokens
}

/** The calls that met a 401 while the refresh was under way; nothing when no refresh is. */
let replayQueue: (() => void)[] | undefined

/** Renews the access token that the backend has refused, once for all who wait, and then repeats the call. */
export async function refreshAndReplay(replay: () => Promise<Answer>): Promise<Answer> {
  if (replayQueue) return new Promise(resolve => replayQueue?.push(() => resolve(replay())))

  const token = getRefreshToken()
  if (!token) return expireSession()

  const waiting: (() => void)[] = []
  replayQueue = waiting
  const isRenewed = await inOneTab('refresh', () => renew(token)).catch(() => false)
  replayQueue = undefined
  for (const replayWaiting of waiting) replayWaiting()
  return isRenewed ? replay() : expireSession()
}
