// Tokens are read from storage at every use, never kept in memory: a refresh may have replaced them meanwhile.
import { peekStorage, removeStorage, setStorage } from '@/kit/storage'
import { TENANT_ID } from '@/tamsel/config'
import type { SessionTokens } from './types'

export const getAccessToken = () => peekStorage<string>('token')
export const getRefreshToken = () => peekStorage<string>('refresh-token')
export const getTokenExpiry = () => peekStorage<SessionTokens['expiresTime']>('token-expires-time')

export function storeTokens({ accessToken, refreshToken, expiresTime }: Partial<SessionTokens>) {
  setStorage('token', accessToken)
  setStorage('refresh-token', refreshToken)
  setStorage('token-expires-time', expiresTime)
}

export function dropTokens() {
  for (const key of ['token', 'refresh-token', 'token-expires-time']) removeStorage(key)
}

export function getTenantId() {
  const id = Number(TENANT_ID)
  return Number.isSafeInteger(id) && id > 0 ? id : 1
}
