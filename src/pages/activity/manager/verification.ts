/*
 * Finds out whether somebody is an active store manager, either for a listed manager or for text
 * typed into a lookup. The verifier searches by uid and sorts the answer into success, inactive or
 * error. The lookup kinds say how typed text becomes a query and when it is refused beforehand.
 * One confirmed hit can be put into storage and read back.
 */
import { offerStorage, peekStorage } from '@/kit/storage'
import type { ActiveStoreManager, NearbyManager, searchActiveManagers } from '@/tamsel/api/energy/store-manager'
import { singleFlight } from '@/tamsel/helper/async'
import { itemsOf } from '@/tamsel/helper/list'
import { fieldsOf } from '@/tamsel/helper/record'
import { answerOf, isSuccess } from '@/tamsel/request'

export const NO_SUCH_MANAGER = '未查询到有效店长'
const RESULT_KEY = 'activity:manager-verify-result'

export interface StoreManagerProfile extends ActiveStoreManager {
  distanceKm?: NearbyManager['distanceKm']
  verified: true
}

/**
 * 'inactive' says that there is no such manager; 'error' says only that the search did not
 * succeed, so nothing is known about them.
 */
export type VerificationOutcome = { status: 'success'; manager: StoreManagerProfile } | { status: 'inactive' | 'error' }

export function toVerifiedManager(
  hit: ActiveStoreManager,
  distanceKm: NearbyManager['distanceKm'],
): StoreManagerProfile {
  // Fields are picked by name, so anything else that the backend sends along does not reach the
  // profile.
  const { uid, nickname, avatar, qq, wechat, managerLevelCode, managerLevelName } = hit
  return { uid, nickname, avatar, qq, wechat, managerLevelCode, managerLevelName, distanceKm, verified: true }
}

/** Checks listed managers. Two checks of one manager share the request under way; no outcome is remembered. */
export function createManagerVerifier(search: typeof searchActiveManagers) {
  // Holds one shared search function per uid, not its answer. Once a request has settled, the next
  // check asks anew.
  const searches = new Map<number, () => ReturnType<typeof search>>()

  function searchFor(uid: number) {
    const shared = searches.get(uid) ?? singleFlight(() => answerOf(search({ uid })))
    searches.set(uid, shared)
    return shared()
  }

  async function load({ userId, distanceKm }: NearbyManager): Promise<VerificationOutcome> {
    const uid = Number(userId)
    // A missing or malformed id needs no request: Number('') is 0 and Number('abc') is NaN, and
    // both end here.
    if (!Number.isSafeInteger(uid) || uid <= 0) return { status: 'inactive' }
    const answer = await searchFor(uid)
    if (!isSuccess(answer)) return { status: 'error' }
    const [hit] = itemsOf<ActiveStoreManager>(answer.data)
    // Only the first row counts, and it must be the manager asked for. If a search for 12 brought
    // 120 first, the outcome would be inactive.
    if (!hit || Number(hit.uid) !== uid) return { status: 'inactive' }
    return { status: 'success', manager: toVerifiedManager(hit, distanceKm) }
  }

  return { load }
}

export interface LookupKind {
  name: string
  query(text: string): Parameters<typeof searchActiveManagers>[0]
  accepts: RegExp
  complaint: string
}

/**
 * The type promises at least one kind, so the first can be used without a check. The `u` flag
 * makes the 微信 limit count code points: an emoji outside the basic plane is one character, not
 * two.
 */
export const LOOKUP_KINDS: [LookupKind, ...LookupKind[]] = [
  { name: 'UID', query: uid => ({ uid }), accepts: /^0*[1-9]\d*$/, complaint: 'UID 只能输入正整数' },
  { name: 'QQ', query: qq => ({ qq }), accepts: /^\d{1,20}$/, complaint: '请输入正确的 QQ 号' },
  { name: '微信', query: wechat => ({ wechat }), accepts: /^.{1,18}$/u, complaint: '微信号最长 18 个字符' },
]

export const lookupPrompt = ({ name }: LookupKind) => `请输入${name}信息`

export function lookupComplaint(kind: LookupKind, text: string) {
  // Empty text comes first, as each pattern would refuse it with a complaint about its form.
  if (!text) return lookupPrompt(kind)
  return kind.accepts.test(text) ? undefined : kind.complaint
}

/** The former hit goes first: if this one cannot be stored, another manager must not be shown as verified. */
export function storeVerifiedHit(hit: ActiveStoreManager) {
  offerStorage(RESULT_KEY, undefined)
  offerStorage(RESULT_KEY, hit)
}

export function storedVerifiedHit() {
  const hit: Partial<ActiveStoreManager> = fieldsOf(peekStorage(RESULT_KEY))
  // A record without fields means that nothing is stored, and becomes undefined so that callers
  // need one check only.
  return Object.keys(hit).length > 0 ? hit : undefined
}
