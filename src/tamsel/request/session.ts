// What the request layer does about sessions: it keeps the tokens that login answers carry, and renews an expired one.
import { KitError } from '@/kit/error'
import { inOneTab } from '@/kit/lock'
import type { HttpResponse } from '@/kit/network'
import { within } from '@/tamsel/helper/async'
import { sameId } from '@/tamsel/helper/id'
import { parseJsonObject } from '@/tamsel/helper/json'
import { fieldsOf } from '@/tamsel/helper/record'
import { readHostSession } from '@/tamsel/platform/native-host/session'
import { getActiveApiBase, hasFallenSilent } from '@/tamsel/platform/runtime-config'
import { isSettled, isSuccess } from './answer'
import { sessionText } from './failure-text'
import { sessionKeeper } from './keeper'
import { PATIENCE_MS } from './line'
import { startsQuietly } from './quiet'
import { getAccessToken, getRefreshToken } from './tokens'
import type { ResponseEnvelope, SessionTokens } from './types'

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

/** A refresh, a login or another tab has stored a new access token since this one was. */
const isSuperseded = (accessToken: string) => ![accessToken, ''].includes(getAccessToken())

function endSession() {
  const session = sessionKeeper()
  // A visitor has nothing to end, and the host may hold a session that the app has yet to take over.
  if (session.isLogin() || getAccessToken()) session.end()
}

/** For a call that was refused for good. The session that its token belonged to may have given way to another. */
export function expireSession(accessToken: string, isBackground: boolean) {
  if (!isSuperseded(accessToken)) {
    endSession()
    if (!isBackground) sessionKeeper().askToSignIn()
  }
  return Promise.reject({ code: 401, msg: sessionText(sessionKeeper().isLogin()) })
}

/** What a refresh rejects with when the backend says no. Any other trouble says nothing of the session. */
export const REFUSED_REFRESH = 'error'

async function refresh(refreshToken: string) {
  const answer = await sessionKeeper().refresh(refreshToken)
  const tokens = isSuccess(answer) && tokensIn(answer.data)
  if (tokens) return tokens
  const isRefused = isSettled(answer) && !isSuccess(answer)
  return Promise.reject(isRefused ? REFUSED_REFRESH : new KitError('request', 'no answer'))
}

/**
 * A refresh token serves once, and the first call may have used it up: its answer is waited for, however late. A second
 * call goes out only when the base of the first is silent. Whichever brings tokens counts. A refusal of the second proves
 * nothing, so without tokens the first has the last word. Resolves nothing when the backend has refused.
 */
async function askBackend(refreshToken: string) {
  const base = getActiveApiBase()
  const first = refresh(refreshToken)
  const end = Promise.allSettled([first])

  async function second() {
    for (let patience = PATIENCE_MS; !(await within(patience, end, undefined)); patience *= 2) {
      const isLost = await Promise.race([end.then(() => false), hasFallenSilent(base)])
      if (isLost) return refresh(refreshToken)
    }
    return first
  }
  return Promise.any([first, second()])
    .catch(() => first)
    .catch(reason => {
      if (reason !== REFUSED_REFRESH) throw reason
    })
}

/**
 * The host acts for the same member, and may have renewed the session that it shares with us. One that doesn't say whose
 * it is may be another member's.
 */
async function askHost(refused: string): Promise<SessionTokens | undefined> {
  const hosted = await readHostSession()
  if (!hosted || hosted.token === refused || !sameId(hosted.userInfo.id, sessionKeeper().memberId())) return undefined
  const { token, refreshToken, expiresTime } = hosted
  return { accessToken: token, refreshToken, expiresTime }
}

/**
 * Resolves whether there is a new token to try; without one the session has ended. What is learnt counts only while the
 * refused token is the stored one: meanwhile the member may have logged out, another signed in, or another tab renewed.
 */
async function renew(refused: string) {
  const isStored = () => getAccessToken() === refused
  const refreshToken = isStored() && getRefreshToken()
  const tokens = (refreshToken && (await askBackend(refreshToken))) || (isStored() && (await askHost(refused)))
  if (!isStored()) return !!getAccessToken()
  if (tokens) sessionKeeper().keepTokens({ ...tokens, userId: sessionKeeper().memberId() })
  else endSession()
  return !!tokens
}

let renewal: Promise<boolean> | undefined

/** One renewal serves all who wait. Those who joined it are repeated before the call that began it. */
function joinRenewal(refused: string) {
  if (renewal) return renewal
  renewal = inOneTab('refresh', () => renew(refused))
  return renewal.finally(() => {
    renewal = undefined
  })
}

const isUnauthorised = ({ statusCode, data }: HttpResponse) => statusCode === 401 || parseJsonObject(data).code === 401

/**
 * Every call that carries the member's token goes through here. When the backend refuses the token, it is renewed and
 * the call repeated: a refused call has done no work, so that holds for writes too. A renewal without an answer fails
 * the call like a lost connection. What is still refused then is the answer, and whoever has asked for the call is asked
 * to sign in.
 */
export async function sendWithToken<Response extends HttpResponse>(
  send: (token: string) => Promise<Response>,
  isBackground = startsQuietly(),
) {
  const token = getAccessToken()
  const memberId = sessionKeeper().memberId()
  const response = await send(token)
  if (!isUnauthorised(response)) return response
  const hasNewToken = isSuperseded(token) || (token && (await joinRenewal(token)))
  // Whoever has signed in meanwhile, here or in another tab, did not ask for this.
  sessionKeeper().followOtherTabs()
  if (token && !hasNewToken && !isBackground) sessionKeeper().askToSignIn()
  const isSameMember = memberId === undefined || sameId(memberId, sessionKeeper().memberId())
  return hasNewToken && isSameMember ? send(getAccessToken()) : response
}
