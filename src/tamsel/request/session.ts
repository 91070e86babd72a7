// What the request layer does about sessions: it keeps the tokens that login answers carry, and renews an expired one.
import { isRecord } from '@/tamsel/helper/record'
import { succeeds } from './answer'
import { sessionText } from './failure-text'
import { sessionKeeper } from './keeper'
import { getAccessToken, getRefreshToken } from './tokens'
import type { Answer, ResponseEnvelope, SessionTokens } from './types'

export const isRefreshCall = (url: string) => url.includes('/member/auth/refresh-token')

const holdsTokens = (value: unknown): value is SessionTokens => isRecord(value) && !!value.accessToken

export function captureTokens(url: string, { code, data }: ResponseEnvelope) {
  if (!url.includes('/member/auth/')) return
  // A refresh that is answered after the user has logged out must not sign them in again.
  if (isRefreshCall(url) && !getRefreshToken()) return
  const tokens = [data, isRecord(data) && data.login].find(holdsTokens)
  if (!tokens) return
  sessionKeeper().keepTokens(tokens)
  // Every way to sign in passes here, so no screen has to remember to load the member's records and cart.
  if (code === 0 && !isRefreshCall(url)) sessionKeeper().welcome()
}

export function expireSession() {
  const session = sessionKeeper()
  session.end()
  session.askToSignIn()
  return Promise.reject({ code: 401, msg: sessionText(session.isLogin()) })
}

/** The calls that met a 401 while the refresh was under way; nothing when no refresh is. */
let replayQueue: (() => void)[] | undefined

/** Renews the access token that the backend has refused, once for all who wait, and then repeats the call. */
export async function refreshAndReplay(refusedToken: string, replay: () => Promise<Answer>): Promise<Answer> {
  if (replayQueue) return new Promise(resolve => replayQueue?.push(() => resolve(replay())))

  // A slow answer can bring its 401 after the refresh is over; the new token is then there already.
  const storedToken = getAccessToken()
  if (refusedToken && storedToken && storedToken !== refusedToken) return replay()

  const token = getRefreshToken()
  if (!token) return expireSession()

  const waiting: (() => void)[] = []
  replayQueue = waiting
  const isRenewed = await succeeds(sessionKeeper().refresh(token))
  replayQueue = undefined
  for (const replayWaiting of waiting) replayWaiting()
  return isRenewed ? replay() : expireSession()
}
