// Tokens are read from storage at every use, never kept in memory: a refresh may have replaced them meanwhile.
import { getStorage, removeStorage, setStorage } from '@/kit/storage'
import { TENANT_ID } from '@/tamsel/config'
import type { SessionTokens } from './types'

export const getAccessToken = () => getStorage<string>('token')
export const getRefreshToken = () => getStorage<string>('refresh-token')
export const getTokenExpiry = () => getStorage<SessionTokens['expiresTime']>('token-expires-time')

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
