// The user's position: once, for a page in front, and only after the user has agreed to the purpose.
import { getAppAuthorizeSetting } from '@/kit/device'
import type { AuthorizeState } from '@/kit/host'
import { isLocationEnabled } from '@/kit/host/location'
import { showModal } from '@/kit/messages'
import { singleFlight } from '@/tamsel/helper/async'
import type { LocationFix } from './fix'
import {
  cacheLocation,
  locationPurposeDeclinedRecently,
  readCachedLocation,
  readLocationConsent,
  recordLocationConsent,
  recordLocationRefusal,
} from './memory'
import { type LocationPrecision, requestLocationFix } from './request'

export type { LocationFix }

const LOCATION_PURPOSE_TEXTS = {
  'nearby-people': '用于查找附近的人并展示大致距离。',
  'nearby-manager': '用于匹配附近店长并展示距离。',
  'pickup-store': '用于计算您与自提门店的距离并按距离展示。',
  'home-nearby-services': '用于在首页提供附近店长、自提门店等本地服务。',
  'movie-city': '用于自动匹配您所在城市并展示当地电影和影院。',
}

export type LocationPurpose = keyof typeof LOCATION_PURPOSE_TEXTS

interface LocateOptions {
  purpose?: LocationPurpose
  timeoutMs?: number
  /** A position of the last 30 minutes will do. */
  preferCached?: boolean
  /** False goes straight to the system, whatever the user answered before. */
  explainPurpose?: boolean
}

export interface LocationResult {
  /** "cancelled" is the user's own no: there is nothing to tell them. */
  status: 'located' | 'cached' | 'cancelled' | 'denied' | 'blocked' | 'timeout' | 'failed' | 'disabled'
  precision?: LocationPrecision
  /** Precise when "located", to three decimals when "cached". */
  location?: LocationFix
  /** The cached position, beside a failure to get a fresh one. */
  fallbackLocation?: LocationFix
}

const readAuthorization = () =>
  getAppAuthorizeSetting().then(
    setting => setting.locationAuthorized,
    (): AuthorizeState => 'not determined',
  )

async function askForConsent(purpose: LocationPurpose) {
  const { confirm } = await showModal({
    title: '使用位置信息',
    content: `${LOCATION_PURPOSE_TEXTS[purpose]}授权后仅在您进入或刷新相关页面时获取前台位置，拒绝不影响其他功能。`,
    confirmText: '同意并继续',
    cancelText: '暂不使用',
  })
  if (confirm) recordLocationConsent('not-determined')
  else recordLocationRefusal()
  return confirm
}

async function mayLocate(
  authorization: AuthorizeState,
  { purpose = 'nearby-manager', explainPurpose = true }: LocateOptions,
) {
  const consent = readLocationConsent()
  const isAuthorized = authorization === 'authorized'
  if (isAuthorized && !consent.purposeAccepted) recordLocationConsent('authorized')
  if (!explainPurpose) return true
  if (locationPurposeDeclinedRecently(consent)) return false
  return isAuthorized || consent.purposeAccepted || askForConsent(purpose)
}

async function locate(options: LocateOptions = {}): Promise<LocationResult> {
  const { timeoutMs = 10_000, preferCached = true } = options
  const authorization = await readAuthorization()
  if (!(await mayLocate(authorization, options))) return { status: 'cancelled' }

  const cached = preferCached && readCachedLocation()
  if (cached) return { status: 'cached', location: cached }
  if (!isLocationEnabled()) {
    recordLocationConsent('disabled')
    return { status: 'disabled' }
  }

  const outcome = await requestLocationFix(authorization, timeoutMs)
  if (outcome.status === 'located') {
    recordLocationConsent('authorized')
    cacheLocation(outcome.location)
    return outcome
  }
  if (outcome.status === 'blocked' || outcome.status === 'denied') recordLocationConsent(outcome.status)
  const fallbackLocation = outcome.status !== 'blocked' && readCachedLocation()
  return fallbackLocation ? { ...outcome, fallbackLocation } : outcome
}

/** Every outcome is a result. Whoever asks while a request is under way gets that request's result. */
export const locateForeground = singleFlight(locate)
