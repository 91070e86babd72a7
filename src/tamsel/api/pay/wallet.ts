/*
 * Reads the member's wallet and its ledger, and takes a top-up from its creation to the proof of a
 * personal-QR payment. `createWalletRecharge` answers the top-up record, whose id then serves as
 * `rechargeId`: first to fetch the collection code, then to hand in the address of the screenshot.
 * The shapes of the code and of the review are shared with the pay orders, but here the key is the
 * top-up and not its pay order.
 */
import { NO_LOADING, SILENT } from '@/tamsel/api/options'
import type {
  LooseFlag,
  PersonalQrAuditRecord,
  PersonalQrConfigRecord,
  PersonalQrReviewFields,
} from '@/tamsel/api/pay/order'
import { type Id, type PageQuery, type PageResult, request, requestList } from '@/tamsel/request'

export const WALLET_TRANSACTION_TYPE = { ALL: '', INCOME: '1', EXPENSE: '2' } as const

export const WALLET_RECHARGE_REFUND_STATUS = { NONE: 0, REFUNDED: 10 } as const

export interface PayWallet {
  balance: number
}

export interface WalletTransaction {
  id: Id
  title: string
  /** Below 0 for an expense. */
  price: number
  bizId?: Id
  transactionNo?: string
  operationType?: string
  createTime: number
}

/**
 * The period travels as two flat keys with the index inside the name, while
 * `getWalletTransactionSummary` takes it as one `createTime` pair. A list and its totals agree
 * only if both are given the same bounds.
 */
export type WalletTransactionQuery = PageQuery & { type?: string; 'createTime[0]'?: string; 'createTime[1]'?: string }

export interface WalletSummary {
  totalIncome: number
  totalExpense: number
}

export interface WalletRechargePackage {
  id: Id
  payPrice: number
  /** Given on top. */
  bonusPrice: number
}

/** A top-up names itself by `id` or by `rechargeOrderId`. */
export interface WalletRecharge extends PersonalQrReviewFields {
  id?: Id
  rechargeOrderId?: Id
  /**
   * A different id from the top-up's own: calls on pay orders take this one, the personal-QR calls
   * below take the top-up's. Both are of type `Id`, so the compiler won't notice a mix-up.
   */
  payOrderId?: Id
  payPrice: number
  bonusPrice: number
  /**
   * Paid may arrive as true, 1 or "1", so a strict comparison with one of them misses the others.
   */
  payStatus: LooseFlag
  refundStatus: number
  payChannelName?: string | null
  payOrderChannelOrderNo?: string | null
  payTime?: number | null
}

export const getPayWallet = () => request<PayWallet>({ url: '/pay/wallet/get', method: 'GET', custom: SILENT })

export const getWalletTransactionPage = (params: WalletTransactionQuery) =>
  request<PageResult<WalletTransaction>>({
    url: '/pay/wallet/transaction/page',
    method: 'GET',
    params,
    custom: NO_LOADING,
  })

export const getWalletTransactionSummary = (params: { createTime: readonly [start: string, end: string] }) =>
  request<WalletSummary>({ url: '/pay/wallet/transaction/summary', method: 'GET', params, custom: NO_LOADING })

export const getWalletRechargePackageList = () =>
  requestList<WalletRechargePackage>({ url: '/pay/wallet/recharge-package/list', method: 'GET', custom: NO_LOADING })

export const getWalletRechargePage = (params: PageQuery) =>
  request<PageResult<WalletRecharge>>({ url: '/pay/wallet/recharge/page', method: 'GET', params, custom: NO_LOADING })

/**
 * `payPrice` is required even when a `packageId` names the package; without one, the amount alone
 * describes the top-up.
 */
export const createWalletRecharge = (data: { packageId?: Id; payPrice: number }) =>
  request<WalletRecharge>({ url: '/pay/wallet/recharge/create', method: 'POST', data })

export const getPersonalQrConfig = (rechargeId: Id) =>
  request<PersonalQrConfigRecord>({
    url: '/pay/wallet/recharge/personal-qr/config',
    method: 'GET',
    params: { rechargeId },
    custom: SILENT,
  })

export const submitPersonalQrReview = (data: { rechargeId: Id; paymentProofUrl: string }) =>
  request<PersonalQrAuditRecord>({ url: '/pay/wallet/recharge/personal-qr/submit-proof', method: 'POST', data })
