import { apiClient, type Id, type PageQuery, type RequestCustom, request } from '@/tamsel/request'
import { LOGIN, NUMBERED } from '../options'
import type { Decimal, ListOrPage } from '../values'

// Where one fact can come under several names, they stand together, the preferred one first. Rates are fractions
// (0.05 is 5 %) unless their comment says percent.

// Accounts and their ledger

export interface EnergyAssetAccount {
  /** "COMPUTE", "ELECTRICITY", "QUANTUM_FRAGMENT" and others. */
  assetType?: string
  type?: string
  code?: string

  availableAmount?: Decimal
  availableBalance?: Decimal
  balance?: Decimal
  totalAmount?: Decimal
  amount?: Decimal

  /** "AVAILABLE" for what can be spent. */
  balanceBucket?: string
  transferFeeRate?: Decimal
}

export interface ComputeLedgerQuery extends PageQuery {
  assetType: 'COMPUTE' | 'QUANTUM_FRAGMENT'
  balanceBucket: 'AVAILABLE'
  direction: 'INCOME' | 'EXPENSE' | 'TRANSFER' | 'ALL'
  category?: 'ACTIVITY' | 'SUBSIDY' | 'DEDUCTION'
  counterpartyUserId?: Id
}

export interface ComputeLedgerRecord {
  id: Id
  /** "COLLECTOR_SUBSIDY" marks a collector's subsidy. */
  recordType?: string
  counterpartyUserId?: Id
  counterpartyAvatar?: string
  /** What a transfer row shows. Signed, like every amount here. */
  displayAmount?: Decimal
  displayName?: string

  changeAmount?: Decimal
  amount?: Decimal
  changeValue?: Decimal
  quantity?: Decimal

  bizTypeName?: string
  bizType?: string
  bizTypeCode?: string
  remark?: string
  description?: string

  occurredTime?: number | string
  occurredAt?: number | string
  createTime?: number | string
  createdAt?: number | string
  transactionTime?: number | string
}

/** A caller's options replace the default as a whole, the login check included. */
export const getAccountList = (custom: Partial<RequestCustom> = LOGIN) =>
  request<ListOrPage<EnergyAssetAccount>>({ url: '/energy/asset/account/list', method: 'GET', custom })

export const getLedger = (params: ComputeLedgerQuery, custom: Partial<RequestCustom> = LOGIN) =>
  request<ListOrPage<ComputeLedgerRecord>>({ url: '/energy/asset/ledger', method: 'GET', params, custom })

// Report

export type AssetTrend = 'UP' | 'DOWN' | 'FLAT'

export interface AssetReportCategory {
  displayName?: string
  categoryName?: string
  categoryCode?: string

  amount: Decimal
  /** From 0 to 100. */
  percentage: Decimal
  color?: string
}

export type AssetReportFigure = 'todayIncome' | 'todayExpense' | 'weekIncome' | 'weekExpense'

/** Each figure comes with its change against the period before, in percent, and the direction of that change. */
type AssetReportFigures = Record<AssetReportFigure | `${AssetReportFigure}ComparisonRate`, Decimal | null> &
  Record<`${AssetReportFigure}Trend`, AssetTrend>

export interface AssetReportSummary extends Partial<AssetReportFigures> {
  cumulativeEarnedCompute?: Decimal
  incomeCategories?: AssetReportCategory[]
  expenseCategories?: AssetReportCategory[]
}

export const getReportSummary = (query: { periodType: string }) =>
  apiClient.get<AssetReportSummary>('/energy/asset/report/summary', query)

/** @public */
export const getReportDetailPage = (query: PageQuery) => apiClient.get('/energy/asset/report/detail/page', query)

// Transfers

export interface ComputeTransfer {
  receiverUserId: Id
  /** A whole number, as text. */
  amount: string
}

export interface TransferMaxAmount {
  maxTransferAmount?: Decimal
  feeRate?: Decimal
}

export interface TransferQuote {
  feeRate?: Decimal
  feePercent?: Decimal

  availableCompute: Decimal
  feeAmount: Decimal
  totalDebitAmount: Decimal
  receivedAmount: Decimal
  availableAfter: Decimal
  balanceSufficient?: boolean

  /** A collector's transfer splits into the part inside the day's preferential quota and the excess. */
  preferentialAmount?: Decimal
  excessAmount?: Decimal
  /** The fee rate of the excess. */
  baseFeeRate?: Decimal
  dailyRemainingQuota?: Decimal | null
  collectorSubsidyAmount?: Decimal | null
  /** The subsidy on the receiver's side. */
  collectorIncomeAmount?: Decimal
}

/** @public */
export const getComputeTransferRecipient = (receiverUserId: Id) =>
  apiClient.get('/energy/asset/compute-transfer/recipient', { receiverUserId })

export const getComputeTransferMaxAmount = () =>
  apiClient.get<TransferMaxAmount>('/energy/asset/compute-transfer/max-amount')

export const quoteComputeTransfer = (transfer: ComputeTransfer) =>
  apiClient.post<TransferQuote>('/energy/asset/compute-transfer/quote', transfer)

export const transferCompute = (transfer: ComputeTransfer & { idempotencyKey: string }) =>
  apiClient.post('/energy/asset/compute-transfer', transfer, NUMBERED)

/** @public */
export const getTransferPage = (query: PageQuery) => apiClient.get('/energy/asset/transfer/page', query)
