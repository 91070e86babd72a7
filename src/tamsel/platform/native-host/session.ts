// The login session is shared with the host: its native modules act for the same member.
import type { UserInfo } from '@/tamsel/api/member/user'
import { fieldsOf, isRecord } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { quickCall } from './call'

export interface NativeSession {
  token: string
  refreshToken: string
  expiresTime: string
  userInfo: Partial<UserInfo>
}

/** Of the member record only the plain fields cross over; balances and other nested records stay in the app. */
export function buildNativeSession(
  token: unknown,
  refreshToken: unknown,
  expiresTime: unknown,
  userInfo: object = {},
): NativeSession {
  return {
    token: textOf(token),
    refreshToken: textOf(refreshToken),
    expiresTime: textOf(expiresTime),
    userInfo: Object.fromEntries(Object.entries(userInfo).filter(([, value]) => typeof value !== 'object')),
  }
}

export const setHostSession = (session: NativeSession) => quickCall('setSession', session)

export const clearHostSession = () => quickCall('clearSession')

/** The session in a host's answer, if there is one. Hosts of different ages name its fields differently. */
export function sessionInAnswer(answer: unknown) {
  const { data } = fieldsOf(answer)
  const session = isRecord(data) ? data : fieldsOf(answer)
  const token = textOf(session.accessToken || session.token)
  if (!token || session.state === 'anonymous') return undefined
  const userInfo = [session.user, session.userInfo].find(isRecord) ?? {}
  return {
    token,
    refreshToken: session.refreshToken,
    expiresTime: session.accessTokenExpiresAt ?? session.expiresTime ?? '',
    userInfo,
    tid: session.tenantId || session.tid || userInfo.tenantId || userInfo.tid,
  }
}

export async function readHostSession() {
  const session = sessionInAnswer(await quickCall('getSession'))
  if (!session) return undefined
  const { token, refreshToken, expiresTime, userInfo, tid } = session
  return buildNativeSession(token, refreshToken, expiresTime, { ...userInfo, tid })
}
