import { defineStore } from 'pinia'
import { ref } from 'vue'
import { clearTabStorage, offerStorage, peekStorage, removeStorage } from '@/kit/storage'
import { getUserInfo, type UserInfo } from '@/tamsel/api/member/user'
import { getPayWallet } from '@/tamsel/api/pay/wallet'
import { getUnusedCouponCount } from '@/tamsel/api/promotion/coupon'
import { getOrderCount, type OrderCount } from '@/tamsel/api/trade/order'
import { sameId } from '@/tamsel/helper/id'
import {
  buildNativeSession,
  clearHostSession,
  readHostSession,
  setHostSession,
} from '@/tamsel/platform/native-host/session'
import { type Answer, dataOf, type Id, type SessionTokens } from '@/tamsel/request'
import { dropTokens, getAccessToken, getRefreshToken, getTokenExpiry, storeTokens } from '@/tamsel/request/tokens'
import { useCartStore } from './cart'
import { closeAuthModal } from './modal'

const USER_INFO_KEY = 'userInfo'
const MEMBER_ID_KEY = 'member-id'
/** Set from a logout until the host confirms it, so that a host which failed to forget cannot bring the session back. */
const HOST_SESSION_STALE_KEY = 'mrw_host_session_stale'

const noCounts = (): { orderCount: OrderCount; unusedCouponCount: number } => ({
  orderCount: { unpaidCount: 0, undeliveredCount: 0, deliveredCount: 0, uncommentedCount: 0, afterSaleCount: 0 },
  unusedCouponCount: 0,
})

/**
 * The login state and the member's own records. A session can end by itself: that signs nobody out, and `memberId`
 * still says whose work the app holds. It is let go of when they log out, or when another member signs in.
 */
export const useUserStore = defineStore('user', () => {
  const isLogin = ref(!!getAccessToken())
  /** Empty while logged out, and until the record has been loaded. */
  const userInfo = ref<Partial<UserInfo>>((isLogin.value && peekStorage<UserInfo>(USER_INFO_KEY)) || {})
  /** Absent for a visitor. After a login whose answer did not name the member, it comes with their record. */
  const memberId = ref(peekStorage<Id>(MEMBER_ID_KEY) || undefined)
  const userWallet = ref<{ balance?: number }>({})
  const numData = ref(noCounts())
  /** Whatever was asked for before a session ended must not write after it. */
  let endedSessions = 0

  async function loadOwn<Data>(operation: () => Promise<Answer<Data>>, keep: (data: Data) => void) {
    if (!isLogin.value) return undefined
    const session = endedSessions
    const data = await dataOf(operation())
    if (data === undefined || data === null || session !== endedSessions) return undefined
    keep(data)
    return data
  }

  function keepMemberId(id: Id | undefined) {
    memberId.value = id
    offerStorage(MEMBER_ID_KEY, id)
    clearTabStorage()
  }

  function keepUserInfo(info: Partial<UserInfo>) {
    userInfo.value = info
    offerStorage(USER_INFO_KEY, info)
    if (!memberId.value) keepMemberId(info.id)
  }

  /** Resolves the member record, or nothing when it could not be loaded. */
  const getInfo = () => loadOwn(getUserInfo, keepUserInfo)

  const getWallet = () => loadOwn(getPayWallet, wallet => (userWallet.value = wallet))

  const countOrders = () => loadOwn(getOrderCount, orderCount => (numData.value.orderCount = orderCount))

  const countCoupons = () => loadOwn(getUnusedCouponCount, count => (numData.value.unusedCouponCount = count))

  async function updateUserData() {
    await Promise.all([getInfo(), getWallet(), countOrders(), countCoupons()])
  }

  /** For a start with a session: what every page may need. Wallet and counters are asked for by the pages that show them. */
  async function resume() {
    await Promise.all([getInfo(), useCartStore().getList()])
  }

  /** For whoever has signed in over an open page: member record, wallet, counters and cart. */
  async function loginAfter() {
    await Promise.all([updateUserData(), useCartStore().getList()])
  }

  function forgetRecords() {
    endedSessions++
    userInfo.value = {}
    userWallet.value = {}
    numData.value = noCounts()
    useCartStore().emptyList()
  }

  function dropSession() {
    isLogin.value = false
    forgetRecords()
    dropTokens()
    removeStorage(USER_INFO_KEY)
  }

  /**
   * For every login and every renewal. Tokens without an owner may be anybody's: their member's record will say. Throws,
   * in words for the user, when the phone cannot store the session.
   */
  function setToken(
    accessToken: string,
    refreshToken?: string,
    expiresTime?: SessionTokens['expiresTime'],
    ownerId?: Id,
  ) {
    const isAnother = !sameId(ownerId, memberId.value)
    try {
      // Another tab reads along: it must not meet these tokens under the former member's id.
      if (isAnother && isLogin.value && memberId.value) dropSession()
      if (isAnother) keepMemberId(ownerId)
      storeTokens({ accessToken, refreshToken, expiresTime })
      removeStorage(HOST_SESSION_STALE_KEY)
    } catch (cause) {
      if (getAccessToken()) dropTokens()
      throw new Error('手机存储空间已满或被禁用，无法登录', { cause })
    }
    isLogin.value = true
  }

  async function forgetHostSession() {
    offerStorage(HOST_SESSION_STALE_KEY, true)
    if ((await clearHostSession())?.ok) removeStorage(HOST_SESSION_STALE_KEY)
  }

  /** The session has ended by itself, here and for the host. Its member may come back to what they were doing. */
  function lapse() {
    dropSession()
    void forgetHostSession()
  }

  /** The member leaves. Telling the backend is the caller's part. */
  function logout() {
    lapse()
    keepMemberId(undefined)
  }

  /** Another tab may have signed somebody in or out. Tokens that it has only renewed change nothing here. */
  function followOtherTabs() {
    const hasSession = !!getAccessToken()
    const storedId = peekStorage<Id>(MEMBER_ID_KEY) || undefined
    if (hasSession === isLogin.value && String(storedId) === String(memberId.value)) return
    forgetRecords()
    isLogin.value = hasSession
    if (String(storedId) !== String(memberId.value)) keepMemberId(storedId)
    if (!hasSession) return
    closeAuthModal()
    void loginAfter()
  }

  /** Takes over the host's session when the app has none. */
  async function restoreNativeSession() {
    if (isLogin.value) return
    if (peekStorage(HOST_SESSION_STALE_KEY)) return forgetHostSession()
    const session = endedSessions
    const hosted = await readHostSession()
    if (!hosted || isLogin.value || session !== endedSessions) return
    try {
      setToken(hosted.token, hosted.refreshToken, hosted.expiresTime, hosted.userInfo.id)
    } catch (error) {
      // Nobody has asked for it. Whoever signs in by hand is told.
      return console.warn('[Session] The host’s session was not taken over', error)
    }
    keepUserInfo(hosted.userInfo)
    // A page that loaded before the takeover has asked the visitor to sign in.
    closeAuthModal()
  }

  /** With its member's id, by which the app knows the session again when the host has renewed it. */
  function syncSessionToNative() {
    const owner = { id: memberId.value, ...userInfo.value }
    return setHostSession(buildNativeSession(getAccessToken(), getRefreshToken(), getTokenExpiry(), owner))
  }

  // Signed in by a version that did not keep the id apart.
  if (!memberId.value && userInfo.value.id) keepMemberId(userInfo.value.id)

  return {
    isLogin,
    memberId,
    userInfo,
    userWallet,
    numData,
    setToken,
    lapse,
    logout,
    followOtherTabs,
    getInfo,
    getWallet,
    countOrders,
    countCoupons,
    updateUserData,
    resume,
    loginAfter,
    restoreNativeSession,
    syncSessionToNative,
  }
})
