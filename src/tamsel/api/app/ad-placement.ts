import { SILENT } from '@/tamsel/api/options'
import { getInstallId } from '@/tamsel/platform/device'
import { type RequestConfig, request } from '@/tamsel/request'

export type AdPosition = 'TOP' | 'BOTTOM'

/** Where in the app an ad would run. */
export interface AdPlacementQuery {
  appKey: string
  platform: 'ANDROID' | 'IOS'
  adType: 'REWARDED' | 'NATIVE_FEED'
  sceneCode: string
  environment: 'PRODUCTION' | 'TEST'
  versionCode: number
  pageRoute: string
  moduleAppId: string
  /** Feed ads only, like `triggerCode`. */
  position?: AdPosition
  triggerCode?: string
}

/** A placement as the backend answers it, before any check. */
export interface AdPlacementRecord {
  enabled?: boolean
  adType?: string
  placementCode?: string
  configRevision?: number
  minIntervalSeconds?: number
  dailyLimit?: number
  /** Milliseconds or a date text; none or 0 for a placement that does not expire. */
  expiresAt?: number | string | null
  fallbackMode?: string

  // Feed ads only.
  bindingToken?: string
  position?: string
  sortOrder?: number
  spacing?: number
  styleTemplate?: string
}

/** Ads run for guests too, so every ad call names the installation; none shows anything by itself. */
export const adRequest = <Data>(config: RequestConfig) =>
  request<Data>({ ...config, header: { 'X-App-Install-Id': getInstallId() }, custom: SILENT })

export const resolve = (params: AdPlacementQuery) =>
  adRequest<AdPlacementRecord | null>({ url: '/app/ad-placement/resolve', params })
