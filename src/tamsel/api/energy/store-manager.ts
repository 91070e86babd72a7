import { apiClient, type Id, type PageQuery, type PageResult } from '@/tamsel/request'
import { NUMBERED } from '../options'
import type { BackendTime, Decimal } from '../values'

// Where one fact can come under several names, they stand together, the preferred one first.

// Finding a manager, and becoming one

export interface StoreManagerApplicationInfo {
  pageTitle?: string
  bannerImageUrl?: string
  /** In yuan. */
  exclusiveBenefitAmount?: Decimal
  recruitingCount?: number
  recruitedCount?: number
  cooperation?: { qrCodeUrl?: string; hint?: string; payeeName?: string; bankName?: string; bankAccount?: string }
}

export interface ActiveStoreManager {
  uid: Id
  nickname?: string
  avatar?: string
  qq?: string
  wechat?: string
  managerLevelCode?: string
  managerLevelName?: string
}

export interface NearbyManager {
  userId: Id
  nickname?: string
  avatar?: string
  distanceKm?: Decimal | null
}

export const getApplicationInfo = () =>
  apiClient.get<StoreManagerApplicationInfo | null>('/energy/store-manager/application/info')

export const searchActiveManagers = (query: { uid: Id } | { qq: string } | { wechat: string }) =>
  apiClient.get<ActiveStoreManager[]>('/member/user-profile/store-manager/search', query)

/** Matched by the position that was last reported for the member. */
export const getNearby = () => apiClient.get<NearbyManager[]>('/energy/store-manager/nearby')

// The manager's own record and stock

export interface PowerCardSpecRecord {
  id?: Id
  specVersionId?: Id

  powerAmountPerCard?: Decimal
  powerAmount?: Decimal
}

/** Which kind of power card a record is about: told by its own fields, else by a nested record. */
export interface PowerCardSpecFields {
  currentSpecVersionId?: Id
  powerCardSpecVersionId?: Id
  specVersionId?: Id

  currentPowerAmountPerCard?: Decimal
  powerAmountPerCard?: Decimal
  powerAmountPerCardSnapshot?: Decimal

  powerCardSpecification?: PowerCardSpecRecord
  currentPowerCardSpec?: PowerCardSpecRecord
  currentSpec?: PowerCardSpecRecord
  powerCardSpec?: PowerCardSpecRecord
  specVersion?: PowerCardSpecRecord
  spec?: PowerCardSpecRecord
}

export interface StoreManagerAccount extends PowerCardSpecFields {
  id: Id
  /** "ACTIVE" for a manager in office. */
  status: string
  /** The price of one card in yuan. */
  displayPurchasePrice?: Decimal
  powerCardAvailableQuantity?: number

  /** Its first run of digits is the level number: "L2" is level 2. */
  levelCode?: string | number
  level?: string | number
}

export interface PowerCardStock extends PowerCardSpecFields {
  availableQuantity?: number
  quantity?: number
}

/** Cards ordered from the platform. */
export interface InboundOrder extends PowerCardSpecFields {
  id: Id
  orderNo?: string
  quantity?: number
}

export interface PowerCardOrder {
  requestNo: string
  specVersionId: Id
  quantity: number
}

/** Answers `null` for a member who is no store manager. */
export const getMy = () => apiClient.get<StoreManagerAccount | null>('/energy/store-manager/my')

export const getStockPage = (query: PageQuery) =>
  apiClient.get<PageResult<PowerCardStock>>('/energy/store-manager/stock/page', query)

/** @public */
export const getStockBatchPage = (query: PageQuery) => apiClient.get('/energy/store-manager/stock-batch/page', query)

export const createInboundOrder = (order: PowerCardOrder) =>
  apiClient.post('/energy/store-manager/inbound-order/create', order, NUMBERED)

export const getInboundOrderPage = (query: PageQuery) =>
  apiClient.get<PageResult<InboundOrder>>('/energy/store-manager/inbound-order/page', query)

/** @public */
export const getInboundOrder = (id: Id) =>
  apiClient.get<InboundOrder>('/energy/store-manager/inbound-order/get', { id })

// Handing cards on

export interface TransferCounterpart {
  counterpartyUserId?: Id
  otherUserId?: Id
  userId?: Id
  targetUserId?: Id

  /** Without any of those: the sender of an inbound transfer. */
  fromUserId?: Id
  sourceUserId?: Id
  fromManagerId?: Id

  /** Or the receiver of any other. */
  toUserId?: Id
  receiverUserId?: Id
  targetManagerId?: Id
}

export interface StoreManagerTransfer extends TransferCounterpart {
  id: Id
  /** "INBOUND" or "OUTBOUND", in any letter case. */
  direction?: string
  quantity?: number
  completedAt?: BackendTime
}

/** @public */
export const activatePowerCard = (activation: object) =>
  apiClient.post('/energy/store-manager/power-card/activate', activation)

export const createPowerCardAllocation = (allocation: PowerCardOrder & { targetUserId: Id; remark: string }) =>
  apiClient.post('/energy/store-manager/power-card/allocation/create', allocation, NUMBERED)

/** @public */
export const createTransfer = (transfer: object) => apiClient.post('/energy/store-manager/transfer/create', transfer)

/** The keyword is a user id or a nickname. */
export const getTransferPage = (query: PageQuery & { status?: string; keyword?: string }) =>
  apiClient.get<PageResult<StoreManagerTransfer>>('/energy/store-manager/transfer/page', query)

/** @public */
export const getTransfer = (id: Id) => apiClient.get<StoreManagerTransfer>('/energy/store-manager/transfer/get', { id })

// Subordinate managers

export interface GrantableLevel {
  targetLevelId: Id
  levelName?: string

  levelCode?: string
  targetLevelCode?: string
}

export interface ManagerAuthorization extends TransferCounterpart {
  id: Id
  /** "ACCEPTED" once the authorisation is in force. */
  status?: string
  nickname?: string
  wechat?: string
  qq?: string

  granteeUserId?: Id
  memberUserId?: Id

  /** The id that users see. */
  uid?: Id
  memberDisplayId?: Id

  /** "ACCEPTED", "ACTIVE", "PENDING_AUDIT", "REJECTED" and others. */
  managerStatus?: string
  authorizationStatus?: string

  targetLevelCode?: string
  levelCode?: string
  targetLevel?: string | number
}

export const getGrantableLevels = () =>
  apiClient.get<GrantableLevel[]>('/energy/store-manager/authorization/grantable-levels')

export const applyAuthorization = (proposal: { granteeUserId: Id; targetLevelId: Id; remark: string }) =>
  apiClient.post('/energy/store-manager/authorization/apply', proposal)

export const getAuthorizationPage = (query: PageQuery & { status?: string; targetLevelId?: Id; userId?: Id }) =>
  apiClient.get<PageResult<ManagerAuthorization>>('/energy/store-manager/authorization/page', query)

/** @public */
export const getAuthorization = (id: Id) =>
  apiClient.get<ManagerAuthorization>('/energy/store-manager/authorization/get', { id })
