/*
 * Turns a ledger record into the title, amount and time of its row. The backend may fill any of
 * several fields for each, so every text is taken from the first suitable one in a fixed order.
 * Values that cannot be read fall back to something that can be shown.
 */
import type { ComputeLedgerRecord } from '@/tamsel/api/energy/asset'
import { formatDecimal } from '@/tamsel/api/energy/helpers'
import { chinaTimeText, formatDateText, readTime, type TimeValue } from '@/tamsel/helper/date'
import { firstPresent, textOf } from '@/tamsel/helper/text'

const LEDGER_BIZ_NAMES = new Map([['MERCHANT_ONBOARDING_PLEDGE', '商家入驻质押']])

/**
 * A capital first, then only capitals, digits and _ : -. A plain "AI" therefore counts as a code
 * too.
 */
const BUSINESS_CODE = /^[A-Z][A-Z\d_:-]*$/
const WRITTEN_TIME = /^(\d{4}-\d\d-\d\d)[ T](\d\d:\d\d)(:\d\d)?/

/** A code such as "COLLECTOR_SUBSIDY_V2" is nothing to show. */
const readableLedgerName = (text: unknown) => (BUSINESS_CODE.test(textOf(text)) ? '' : textOf(text))

export function ledgerRecordTitle(record: ComputeLedgerRecord, fallback: string) {
  const { bizType, bizTypeCode, bizTypeName, remark, description } = record
  const fixed = [bizType, bizTypeCode, bizTypeName].map(code => LEDGER_BIZ_NAMES.get(textOf(code)))
  const written = [bizTypeName, bizType, bizTypeCode, remark, description].map(readableLedgerName)
  // Fixed names stand before written ones, so a known code wins over any text that the record
  // brings.
  return firstPresent(...fixed, ...written) ?? fallback
}

export const transferRecordTitle = ({ displayName, recordType }: ComputeLedgerRecord, fallback: string) =>
  displayName || (recordType === 'COLLECTOR_SUBSIDY' ? '收藏补贴' : fallback)

/**
 * The sign is removed here so that signedLedgerAmount can set its own without doubling it; null
 * and undefined count as 0.
 */
const withoutSign = (amount: unknown) => formatDecimal(textOf(amount ?? 0).replace(/^[+-]/, ''), 6)

export const unsignedLedgerAmount = (record: ComputeLedgerRecord) =>
  withoutSign(record.changeAmount ?? record.amount ?? record.changeValue ?? record.quantity)

export function signedLedgerAmount(record: ComputeLedgerRecord) {
  const amount = record.displayAmount ?? record.changeAmount
  // The sign comes from the numeric value, not from the text, so "12" gets a plus and "+0" gets
  // none.
  if (Number(amount) < 0) return `-${withoutSign(amount)}`
  return Number(amount) > 0 ? `+${withoutSign(amount)}` : withoutSign(amount)
}

/** By China's clock, as the other ledgers. A written time is shown as the backend wrote it, whatever its zone. */
export function formatLedgerTime(value: TimeValue) {
  const text = textOf(value)
  // Only empty text ends here. The number 0 is the text "0" and goes on as a time.
  if (!text) return '--'
  // Without a match the empty list leaves day undefined; a time without seconds gets ":00".
  const [, day, clock, seconds = ':00'] = text.match(WRITTEN_TIME) ?? []
  if (day) return `${day} ${clock}${seconds}`
  if (Array.isArray(value)) return formatDateText(value)
  const time = readTime(value)
  return Number.isNaN(time) ? text : chinaTimeText(time)
}

export const ledgerRecordTime = (record: ComputeLedgerRecord) =>
  formatLedgerTime(
    firstPresent(record.occurredTime, record.occurredAt, record.createTime, record.createdAt, record.transactionTime),
  )
