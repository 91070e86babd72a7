// What the request layer does about sessions: it keeps the tokens that login answers carry, and renews an expired one.
import { refreshToken } from '@/tamsel/api/member/auth'
import { isRecord } from '@/tamsel/helper/record'
import { showAuthModal } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import { succeeds } from './answer'
import { sessionText } from './failure-text'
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
  const user = useUserStore()
  user.setToken(tokens.accessToken, tokens.refreshToken, tokens.expiresTime)
  // Every way to sign in passes here, so no screen has to remember to load the member's records and cart.
  if (code === 0 && !isRefreshCall(url)) void user.loginAfter()
}

export function expireSession() {
  const user = useUserStore()
  user.logout()
  showAuthModal()
  return Promise.reject({ code: 401, msg: sessionText(user.isLogin) })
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
  const isRenewed = await succeeds(refreshToken(token))
  replayQueue = undefined
  for (const replayWaiting of waiting) replayWaiting()
  return isRenewed ? replay() : expireSession()
}
