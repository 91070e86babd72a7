import { LOGIN, LOGIN_NO_LOADING, LOGIN_SILENT, NUMBERED, narrated, SILENT } from '@/tamsel/api/options'
import { type Id, type PageQuery, type PageResult, type RequestCustom, request, requestList } from '@/tamsel/request'

// The member record

export const SEX = { UNSET: 0, MALE: 1, FEMALE: 2 } as const

export interface UserInfo {
  id: Id
  nickname: string
  avatar: string
  /** Empty while a member who came through WeChat has bound no number. */
  mobile: string
  sex?: number
  point?: number
  /** The tenant of the record. */
  tid?: Id
  userInviteCode?: string
  /** Decimal texts; some answers give numbers. */
  energyAssets?: { computeAvailable?: string | number; electricityAvailable?: string | number }
  assetReport?: { cumulativeEarnedCompute?: string | number }
  /** `diamond` is the bean balance. */
  earning?: { diamond?: number }
  /** `password`: a login password has been set. */
  verification?: { password?: boolean; realName?: boolean }
  serviceStatus?: { realnameAuthenticated?: boolean }
  storeManager?: boolean

  // Other names under which the backend or the phone's host may give the fields above.
  userId?: Id
  memberId?: Id
  tenantId?: Id
  avatarUrl?: string
  headImg?: string
  headImage?: string
  computeAvailable?: string | number
}

export type ProfileUpdate = Partial<Pick<UserInfo, 'nickname' | 'avatar' | 'sex'>>

const VERIFYING_CHANGE = narrated('验证中', '修改成功')

export const getUserInfo = () => request<UserInfo>({ url: '/member/user/get', custom: LOGIN_NO_LOADING })

export const updateUser = (data: ProfileUpdate) =>
  request<boolean>({ url: '/member/user/update', method: 'PUT', data, custom: { ...LOGIN, showError: false } })

export const updateUserMobile = (data: { mobile: string; code: string }) =>
  request<boolean>({ url: '/member/user/update-mobile', method: 'PUT', data, custom: VERIFYING_CHANGE })

export const updateUserMobileByWeixin = (code: string) =>
  request<boolean>({
    url: '/member/user/update-mobile-by-weixin',
    method: 'PUT',
    data: { code },
    custom: narrated('获取中', '修改成功'),
  })

export const updateUserPassword = (data: { code: string; password: string }) =>
  request<boolean>({ url: '/member/user/update-password', method: 'PUT', data, custom: VERIFYING_CHANGE })

export const forgotPassword = (data: { mobile: string; password: string; confirmPassword: string; smsCode: string }) =>
  request<boolean>({ url: '/member/user/forgot-password', method: 'POST', data, custom: VERIFYING_CHANGE })

/** @public */
export const closeUser = (code: string) =>
  request<boolean>({
    url: '/member/user/close',
    method: 'POST',
    data: { code },
    custom: narrated('注销中', '账号已注销并冻结'),
  })

// Cashing out the wallet

/** Wallet cash-outs share their operations with commission withdrawals; these two codes tell them apart. */
export const WALLET_WITHDRAW = { source: 2, type: 6 } as const

export interface WithdrawInfo {
  /** Fen that may be cashed out. */
  balance: number
  frozenBalance: number
  name?: string
  alipayAccount?: string
}

export interface WithdrawPackage {
  id: Id
  /** Whole yuan, not fen. */
  amount: number | string
  name?: string
}

export interface WalletWithdrawRequest {
  source: typeof WALLET_WITHDRAW.source
  type: typeof WALLET_WITHDRAW.type
  price: number
  packageId?: Id | null
  userAccount: string
  userName: string
}

export interface WalletWithdraw {
  id: Id
  price: number
  /** Fen paid out after the fee. */
  transferPrice?: number
  status: number
  createTime: number | string
}

export const getWithdrawInfo = () =>
  request<WithdrawInfo>({ url: '/member/user/withdraw-info', custom: LOGIN_NO_LOADING })

export const getWithdrawPackages = () =>
  requestList<WithdrawPackage>({ url: '/member/user/withdraw-package', custom: LOGIN_NO_LOADING })

export const createWithdraw = (data: WalletWithdrawRequest) =>
  request<Id>({ url: '/trade/brokerage-withdraw/create', method: 'POST', data, custom: LOGIN })

export const getWithdrawList = (params: PageQuery & Pick<WalletWithdrawRequest, 'source'>) =>
  request<PageResult<WalletWithdraw>>({ url: '/trade/brokerage-withdraw/page', params, custom: LOGIN_NO_LOADING })

// Other members, and the inviter

export interface InviteInfo {
  uid: Id
  nickname: string
  avatar: string
  userInviteCode: string
}

/** Another member as a lookup answers them. The backend names most fields in several ways and sends some of each. */
export interface MemberLookup {
  id?: Id
  userId?: Id
  memberUserId?: Id
  uid?: Id
  memberDisplayId?: Id
  displayId?: Id
  nickname?: string
  nickName?: string
  name?: string
  username?: string
  avatar?: string
  avatarUrl?: string
  headImgUrl?: string
  headImage?: string
  mobile?: string
  wechatAccount?: string
  wechat?: string
  qq?: string
  effectiveType?: number
  activated?: boolean
  active?: boolean
  storeManager?: boolean
  isStoreManager?: boolean
  descendantEffectiveNum?: number
  effectiveNum?: number
  descendantActivatedNum?: number
  activatedNum?: number
  activeNum?: number
}

/** With any other status the window for binding an inviter is open. */
export const INVITER_STATUS = { BOUND: 'BOUND', EXPIRED: 'EXPIRED' } as const

export const BINDING_REFUSAL = {
  REQUEST_CONFLICT: 1004001012,
  WINDOW_OVER: 1004001015,
  NOT_ELIGIBLE: 1004001019,
  ALREADY_BOUND: 1004001022,
} as const

export interface InviterStatus {
  status: string
  eligible: boolean
  remainingSeconds: number
}

export interface InviterPreview {
  newParent?: { userId: Id; nickname?: string; avatar?: string } | null
  eligible: boolean
  riskTips?: string[]
  remainingSeconds?: number
}

export interface InviterBinding {
  /** The same for every retry of one binding. */
  requestId: string
  /** A number, unless the id is too long to be one. */
  newParentUserId: Id
}

export const getInviteInfo = (inviteCode: string) =>
  request<InviteInfo>({ url: '/member/user/invite-info', params: { inviteCode }, custom: SILENT })

export const exactQuery = (keyword: string) =>
  request<MemberLookup | null>({ url: '/member/user/exact-query', params: { keyword }, custom: LOGIN_NO_LOADING })

export const getUpdateParentStatus = () =>
  request<InviterStatus>({
    url: '/member/user/update-parent/status',
    custom: { ...LOGIN_SILENT, returnRateLimitError: true },
  })

export const previewUpdateParent = (keyword: string) =>
  request<InviterPreview>({ url: '/member/user/update-parent/preview', params: { keyword }, custom: LOGIN_SILENT })

/** `status` is "SUCCESS", or "PROCESSING" while the caller has to ask again. */
export const updateParent = ({ requestId, newParentUserId }: InviterBinding) =>
  request<{ status: string }>({
    url: '/member/user/update-parent',
    method: 'PUT',
    data: { requestId, newParentUserId },
    custom: { ...LOGIN_SILENT, ...NUMBERED },
  })

// Real-name verification

export interface RealnameRequest {
  name: string
  idCard: string
  requestId: string
  /** What the phone's host says about itself for an in-app liveness check; passed on untouched. */
  metaInfo?: unknown
}

export interface RealnameRun {
  certifyId: string
  requestId: string
}

export interface AlipayRealnameStart {
  certifyId: string
  certifyUrl: string
  expiresInSeconds?: number
}

export interface RealnameVerification {
  isAuthenticated?: boolean
  alreadyAuthenticated?: boolean
  status?: string
  maskedName?: string
  maskedIdCard?: string
  authenticatedAt?: string
}

const LIVENESS_RUNS = '/member/user/realname-verifications'
const ALIPAY_RUNS = '/member/user/alipay-realname-verifications'

const runConfirmer =
  (runs: string, custom: Partial<RequestCustom>) =>
  ({ certifyId, requestId }: RealnameRun) =>
    request<RealnameVerification>({
      url: `${runs}/${encodeURIComponent(certifyId)}/confirm`,
      method: 'POST',
      data: { requestId },
      custom,
    })

/** @public */
export const getBindIdCard = () => request({ url: '/member/user/get-bind-id-card', custom: LOGIN_NO_LOADING })

export const getRealnameVerificationStatus = ({ quiet = false } = {}) =>
  request<RealnameVerification>({ url: `${LIVENESS_RUNS}/current`, custom: quiet ? LOGIN_SILENT : LOGIN_NO_LOADING })

export const initRealnameVerification = ({ name, idCard, metaInfo, requestId }: RealnameRequest) =>
  request<{ certifyId: string }>({
    url: LIVENESS_RUNS,
    method: 'POST',
    data: { name, idCard, metaInfo, requestId },
    custom: LOGIN_NO_LOADING,
  })

/** Unlike Alipay's, it is not asked for again later: a lost answer would cost the member another face check. */
export const confirmRealnameVerification = runConfirmer(LIVENESS_RUNS, { ...LOGIN_NO_LOADING, ...NUMBERED })

export const initAlipayRealnameVerification = ({ name, idCard, requestId }: RealnameRequest) =>
  request<AlipayRealnameStart>({
    url: ALIPAY_RUNS,
    method: 'POST',
    data: { name, idCard, requestId },
    custom: LOGIN_NO_LOADING,
  })

export const confirmAlipayRealnameVerification = runConfirmer(ALIPAY_RUNS, LOGIN_NO_LOADING)
