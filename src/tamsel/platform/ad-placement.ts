// What rewarded videos and feed ads share: how the app says where it stands, and which answers let an ad run.
import { getAppInfo, getDeviceInfo } from '@/kit/device'
import { appHost } from '@/kit/host'
import type { AdPlacementQuery } from '@/tamsel/api/app/ad-placement'
import { readTime } from '@/tamsel/helper/date'
import { isRecord } from '@/tamsel/helper/record'
import { clipText } from '@/tamsel/helper/text'
import type { Answer } from '@/tamsel/request/types'
import { UPDATE_APP_KEY } from './update/manifest-file'

/** Placements, facilities and triggers: "MY_PAGE_VIDEO". */
export const isAdCode = (text: string) => /^[A-Z][A-Z0-9_]{0,63}$/.test(text)

/** Scenes, modules and templates: "page_feed". */
export const isAdName = (text: string) => /^[a-zA-Z][\w-]{0,63}$/.test(text)

export const isAdRequestId = (text: string) => /^[\w.:-]{1,64}$/.test(text)

/** Anything but a whole number from 0 to `highest` counts as 0; nothing is clamped. */
export function countOf(value: unknown, highest = Number.MAX_SAFE_INTEGER) {
  const count = Number(value)
  return Number.isSafeInteger(count) && count >= 0 && count <= highest ? count : 0
}

/** Only the phone's host can play or draw an ad; a plain browser has none. */
export const isAdBridgeAvailable = () => appHost() !== undefined

export interface AdPlace {
  sceneCode: string
  moduleAppId: string
  pageRoute: string
}

const PLATFORMS = ['ANDROID', 'IOS'] as const
const PAGE_ROUTE = /^\/(?:pages|subPackages)\/[\w./-]+$/

function readRuntime(logTag: string) {
  try {
    const osName = clipText(getDeviceInfo().osName, 20).toUpperCase()
    const { appVersionCode, resourceVersionCode } = getAppInfo()
    const platform = PLATFORMS.find(name => name === osName)
    const versionCode = Number(appVersionCode || resourceVersionCode || 0)
    return platform && Number.isSafeInteger(versionCode) && versionCode >= 0 ? { platform, versionCode } : null
  } catch (error) {
    console.error(`${logTag} runtime unavailable`, error)
    return null
  }
}

/** Null where no ad can run: without a host, on an unknown system, or at a place that the backend would not know. */
export function buildPlacementQuery(adType: AdPlacementQuery['adType'], place: AdPlace): AdPlacementQuery | null {
  const runtime = isAdBridgeAvailable() && readRuntime(adType === 'REWARDED' ? '[RewardedAd]' : '[NativeFeedAd]')
  const sceneCode = clipText(place.sceneCode, 64)
  const moduleAppId = clipText(place.moduleAppId, 64)
  const pageRoute = clipText(place.pageRoute, 256).replace(/\/{2,}/g, '/')
  if (!runtime || !isAdName(sceneCode) || !isAdName(moduleAppId) || !PAGE_ROUTE.test(pageRoute)) return null
  return {
    appKey: UPDATE_APP_KEY,
    platform: runtime.platform,
    adType,
    sceneCode,
    environment: 'PRODUCTION',
    versionCode: runtime.versionCode,
    pageRoute,
    moduleAppId,
  }
}

/** What every usable placement has. Pacing and limits are only carried: the backend enforces them. */
export interface EnabledPlacement {
  enabled: true
  placementCode: string
  configRevision: number
  minIntervalSeconds: number
  dailyLimit: number
  /** 0 for a placement that does not expire. */
  expiresAt: number
}

/** The fields of a successful answer; none for any other. */
export const placementFields = (answer: Answer): Record<string, unknown> =>
  answer && answer.code === 0 && isRecord(answer.data) ? answer.data : {}

export function readEnabledPlacement(
  fields: Record<string, unknown>,
  adType: AdPlacementQuery['adType'],
  now: number,
): EnabledPlacement | null {
  const placementCode = clipText(fields.placementCode, 64)
  const expiresAt = Math.max(readTime(fields.expiresAt) || 0, 0)
  const isUsable =
    fields.enabled === true &&
    isAdCode(placementCode) &&
    clipText(fields.adType, 20).toUpperCase() === adType &&
    (expiresAt === 0 || expiresAt > now)
  if (!isUsable) return null
  return {
    enabled: true,
    placementCode,
    configRevision: countOf(fields.configRevision),
    minIntervalSeconds: countOf(fields.minIntervalSeconds),
    dailyLimit: countOf(fields.dailyLimit),
    expiresAt,
  }
}
