// The entries of the user centre: which there are, where each stands, and where it leads.
import { withGameCapsule } from '@/biz/storefront/game-capsule'
import type { MyPageEntry } from '@/biz/storefront/my-page-entries'
import { CUSTOMER_SERVICE_URL } from '@/tamsel/config'
import { isReviewAllowedTarget, REVIEW_HIDDEN_ENTRY_CODES } from '@/tamsel/config/mall-review'
import { webviewCommunicationPath } from '@/tamsel/platform/webview-entry'
import { parseModuleTarget } from '@/tamsel/router/module-target'
import { SETTING_PAGE } from '@/tamsel/router/paths'

/** A built-in entry, or the backend's of the same code in its place. */
export type Entry = Pick<MyPageEntry, 'entryCode' | 'label' | 'path'> & Partial<MyPageEntry>

export const PROFILE_PAGE = '/pages/user/info'

const SHIPPING_ADDRESS: Entry = { entryCode: 'SHIPPING_ADDRESS', label: '收货地址', path: '/pages/user/address/list' }

/**
 * The profile entry is put into no section. Its code still matters in the list below, where it
 * keeps a configured USER_PROFILE from turning up among the applications.
 */
const MY_PAGE_ACCOUNT_ENTRIES = [SHIPPING_ADDRESS, { entryCode: 'USER_PROFILE', label: '个人资料', path: PROFILE_PAGE }]

// biome-ignore format: a table
const MY_PAGE_SYSTEM_ENTRIES: Entry[] = [
  { entryCode: 'CUSTOMER_SERVICE', label: '在线客服', path: CUSTOMER_SERVICE_URL, loginRequired: false, sort: 10 },
  { entryCode: 'ANNOUNCEMENT', label: '系统公告', path: '/pages/notice/index', loginRequired: false, sort: 20 },
  { entryCode: 'REAL_NAME', label: '实名认证', path: '/pages/activity/real-name', loginRequired: true, sort: 30 },
  { entryCode: 'MERCHANT_ONBOARDING', label: '商家入驻', path: '/pages/user/merchant-onboarding', loginRequired: true, sort: 35 },
  { entryCode: 'SYSTEM_SETTINGS', label: '系统设置', path: SETTING_PAGE, loginRequired: false, sort: 40 },
]

/**
 * A configured entry with one of these codes can stand in for the built-in one, but it is not an
 * application, whatever picture it has.
 */
const BUILT_IN_CODES = [...MY_PAGE_ACCOUNT_ENTRIES, ...MY_PAGE_SYSTEM_ENTRIES].map(({ entryCode }) => entryCode)
const HIDDEN_APP_ENTRY_CODES = ['AIGC']

/**
 * An empty imageUrl counts as no picture.
 */
const isApplication = ({ entryCode, imageUrl }: MyPageEntry) =>
  !!imageUrl && !BUILT_IN_CODES.includes(entryCode) && !HIDDEN_APP_ENTRY_CODES.includes(entryCode)

/**
 * A flag that is left out counts as false.
 */
interface Circumstances {
  isUnderReview?: boolean
  hasUnreadNotices?: boolean
  hasPendingUpdate?: boolean
}

/**
 * With nothing configured, the built-in entries stand as they are and there are no applications.
 */
export function entrySections(
  configured: readonly MyPageEntry[],
  { isUnderReview, hasUnreadNotices, hasPendingUpdate }: Circumstances = {},
) {
  // This comes before the replacing, so under review a configured entry with a forbidden path
  // cannot push out the built-in one of its code.
  const usable = configured.filter(({ path }) => !isUnderReview || isReviewAllowedTarget(path))
  // The configured entry is taken whole, not merged: a loginRequired or sort it lacks is not
  // filled in from the built-in one. Of two with the same code the first counts.
  const inForce = (builtIn: Entry): Entry => usable.find(({ entryCode }) => entryCode === builtIn.entryCode) ?? builtIn

  // An empty string here is still an answer: the `??` below falls back to the configured badge
  // just for codes that are missing from this record. With no update pending, a "热" configured for
  // SYSTEM_SETTINGS therefore becomes "".
  const ownBadges: Record<string, string> = {
    ANNOUNCEMENT: hasUnreadNotices ? 'NEW' : '',
    SYSTEM_SETTINGS: hasPendingUpdate ? 'NEW' : '',
  }

  // The sorting of `system` has to follow the replacing, because a configured sort may differ:
  // customer service with 50 goes behind the settings with 40. The badge is set on a copy of each
  // entry, so the built-in constants, which every call shares, stay unchanged.
  return {
    quickAction: inForce(SHIPPING_ADDRESS),
    applications: isUnderReview ? [] : usable.filter(isApplication),
    system: MY_PAGE_SYSTEM_ENTRIES.filter(
      entry => !isUnderReview || !REVIEW_HIDDEN_ENTRY_CODES.includes(entry.entryCode),
    )
      .map(inForce)
      // The operator may have named no customer service.
      .filter(({ path }) => path)
      .map(entry => ({ ...entry, badgeText: ownBadges[entry.entryCode] ?? entry.badgeText }))
      .sort((a, b) => (a.sort ?? 0) - (b.sort ?? 0)),
  }
}

/**
 * Without a word on loginRequired, an entry needs a login unless its path is a native module.
 */
function entryNeedsLogin({ entryCode, path, loginRequired }: Entry) {
  // This stands before loginRequired is read, so a guest reaches the settings even if the operator
  // demanded a login for them. The path is compared too, for an entry of another code that leads
  // there.
  if (entryCode === 'SYSTEM_SETTINGS' || path === SETTING_PAGE) return false
  return loginRequired ?? !parseModuleTarget(path)
}

/** A web page that talks to the app always needs a login; a native module has no use for the capsule. */
export function entryDestination(entry: Entry, { gameCapsule = false } = {}) {
  // The communication path, where there is one, replaces the entry's own, and the capsule is added
  // to that result. The login is judged by the entry itself, not by the rewritten target.
  const target = webviewCommunicationPath(entry) ?? entry.path
  return {
    target: gameCapsule && !parseModuleTarget(target) ? withGameCapsule(target) : target,
    needsLogin: entry.bridgeEnabled === true || entryNeedsLogin(entry),
  }
}
