import { protocolOf } from '@/kit/address'
import { isInstallId } from '../device'
import { quickCall } from './call'
import type { HostResult } from './result'

export interface HostRuntimeConfig {
  installId: string
  apiBaseUrl: string
  websocketUrl: string
  tenantId: number
}

const LARGEST_TENANT_ID = 2_147_483_647

export function buildHostRuntimeConfig(
  installId: string,
  apiBaseUrl: string,
  websocketUrl: string,
  tenantId: number | string,
): HostRuntimeConfig | null {
  const config = { installId: installId.trim(), apiBaseUrl, websocketUrl, tenantId: Number(tenantId) }
  const isValid =
    isInstallId(config.installId) &&
    protocolOf(apiBaseUrl) === 'https:' &&
    protocolOf(websocketUrl) === 'wss:' &&
    Number.isInteger(config.tenantId) &&
    config.tenantId >= 1 &&
    config.tenantId <= LARGEST_TENANT_ID
  return isValid ? config : null
}

let last: { config: HostRuntimeConfig; answer: Promise<HostResult | null> } | undefined

/** What the host was told last, with its answer, which may still be on its way. */
export const lastHostConfig = () => last

export function applyHostConfig(config: HostRuntimeConfig) {
  last = { config: { ...config }, answer: quickCall('configureHost', config) }
  return last.answer
}
