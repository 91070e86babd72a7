import { defineStore } from 'pinia'
import { ref } from 'vue'
import { offerStorage, peekStorage, removeStorage } from '@/kit/storage'
import { getUserInfo, type UserInfo } from '@/tamsel/api/member/user'
import { getPayWallet } from '@/tamsel/api/pay/wallet'
import { getUnusedCouponCount } from '@/tamsel/api/promotion/coupon'
import { getOrderCount, type OrderCount } from '@/tamsel/api/trade/order'
import {
  buildNativeSession,
  clearHostSession,
  readHostSession,
  setHostSession,
} from '@/tamsel/platform/native-host/session'
import { type Answer, dataOf, type SessionTokens } from '@/tamsel/request'
import { dropTokens, getAccessToken, getRefreshToken, getTokenExpiry, storeTokens } from '@/tamsel/request/tokens'
import { useCartStore } from './cart'
import { closeAuthModal } from './modal'

const USER_INFO_KEY = 'userInfo'
/** Set from a logout until the host confirms it, so that a host which failed to forget cannot bring the session back. */
const HOST_SESSION_STALE_KEY = 'mrw_host_session_stale'

const noCounts = (): { orderCount: OrderCount; unusedCouponCount: number } => ({
  orderCount: { unpaidCount: 0, undeliveredCount: 0, deliveredCount: 0, uncommentedCount: 0, afterSaleCount: 0 },
  unusedCouponCount: 0,
})

/** The login state and the member's own records. */
export const useUserStore = defineStore('user', () => {
  const isLogin = ref(!!getAccessToken())
  /** Empty while logged out, and until the record has been loaded. */
  const userInfo = ref<Partial<UserInfo>>((isLogin.value && peekStorage<UserInfo>(USER_INFO_KEY)) || {})
  const userWallet = ref<{ balance?: number }>({})
  const numData = ref(noCounts())
  /** Counts logouts. Whatever was asked for before one must not write after it. */
  let endedSessions = 0

  async function loadOwn<Data>(operation: () => Promise<Answer<Data>>, keep: (data: Data) => void) {
    if (!isLogin.value) return undefined
    const session = endedSessions
    const data = await dataOf(operation())
    if (data === undefined || data === null || session !== endedSessions) return undefined
    keep(data)
    return data
  }

  function keepUserInfo(info: Partial<UserInfo>) {
    userInfo.value = info
    offerStorage(USER_INFO_KEY, info)
  }

  /** Resolves the member record, or nothing when it could not be loaded. */
  const getInfo = () => loadOwn(getUserInfo, keepUserInfo)

  const getWallet = () => loadOwn(getPayWallet, wallet => (userWallet.value = wallet))

  async function updateUserData() {
    await Promise.all([
      getInfo(),
      getWallet(),
      loadOwn(getOrderCount, orderCount => (numData.value.orderCount = orderCount)),
      loadOwn(getUnusedCouponCount, count => (numData.value.unusedCouponCount = count)),
    ])
  }

  /** Loads what belongs to a session: member record, wallet, counters and cart. */
  async function loginAfter() {
    await Promise.all([updateUserData(), useCartStore().getList()])
  }

  function setToken(accessToken: string, refreshToken?: string, expiresTime?: SessionTokens['expiresTime']) {
    storeTokens({ accessToken, refreshToken, expiresTime })
    removeStorage(HOST_SESSION_STALE_KEY)
    isLogin.value = true
  }

  async function forgetHostSession() {
    offerStorage(HOST_SESSION_STALE_KEY, true)
    if ((await clearHostSession())?.ok) removeStorage(HOST_SESSION_STALE_KEY)
  }

  /** Ends the session here and in the host. Telling the backend is the caller's part. */
  function logout() {
    endedSessions++
    isLogin.value = false
    userInfo.value = {}
    userWallet.value = {}
    numData.value = noCounts()
    dropTokens()
    removeStorage(USER_INFO_KEY)
    useCartStore().emptyList()
    void forgetHostSession()
  }

  /** Takes over the host's session when the app has none. */
  async function restoreNativeSession() {
    if (isLogin.value) return
    if (peekStorage(HOST_SESSION_STALE_KEY)) return forgetHostSession()
    const session = endedSessions
    const hosted = await readHostSession()
    if (!hosted || isLogin.value || session !== endedSessions) return
    setToken(hosted.token, hosted.refreshToken, hosted.expiresTime)
    keepUserInfo(hosted.userInfo)
    // A page that loaded before the takeover has asked the visitor to sign in.
    closeAuthModal()
  }

  const syncSessionToNative = () =>
    setHostSession(buildNativeSession(getAccessToken(), getRefreshToken(), getTokenExpiry(), userInfo.value))

  return {
    isLogin,
    userInfo,
    userWallet,
    numData,
    setToken,
    logout,
    getInfo,
    getWallet,
    updateUserData,
    loginAfter,
    restoreNativeSession,
    syncSessionToNative,
  }
})
