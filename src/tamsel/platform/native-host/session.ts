// The login session is shared with the host: its native modules act for the same member.
import type { UserInfo } from '@/tamsel/api/member/user'
import { isRecord } from '@/tamsel/helper/record'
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

/** The host's session, if it has one. Hosts of different ages name its fields differently. */
export async function readHostSession() {
  const answer = await quickCall('getSession')
  const session = isRecord(answer?.data) ? answer.data : answer
  const token = session?.accessToken || session?.token
  if (!session || !textOf(token) || session.state === 'anonymous') return undefined
  const user = [session.user, session.userInfo].find(isRecord) ?? {}
  const tid = session.tenantId ?? session.tid ?? user.tenantId ?? user.tid
  return buildNativeSession(token, session.refreshToken, session.accessTokenExpiresAt ?? session.expiresTime, {
    ...user,
    tid,
  })
}
