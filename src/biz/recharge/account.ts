import { RECHARGE_ORDER_TYPE, type RechargeOrderType } from '@/tamsel/api/recharge'
import { RECHARGE_PAYMENT_TYPE, type RechargeAccount } from '@/tamsel/api/recharge/account'
import { fieldsOf } from '@/tamsel/helper/record'
import { isValidMobile, phoneDigitsOf, textOf } from '@/tamsel/helper/text'

export const PHONE_LENGTH = 11
const ACCOUNTS_KEPT = 5

/** A payment type's code is its place in this list, from 1. */
export const RECHARGE_PAYMENT_TYPES = ['住宅', '企事业', '店铺']

export const paymentTypeAt = (index: number) => String(index + 1)
export const paymentTypeName = (code: string) => RECHARGE_PAYMENT_TYPES[Number(code) - 1] ?? ''

export interface Region {
  province: string
  city: string
  area: string
}

export type NormalAccount = Required<Omit<RechargeAccount, 'id'>> & { id?: string }

export const joinGiven = (parts: unknown[], separator: string) => parts.filter(Boolean).join(separator)

export const normalizePhone = (value: unknown) => phoneDigitsOf(value).slice(0, PHONE_LENGTH)

export function normalizeRechargeAccount(record: unknown): NormalAccount {
  const { id, type, account, remark, province, city, area, carrier, paymentType } = fieldsOf(record)
  return {
    ...(textOf(id) ? { id: textOf(id) } : {}),
    type: Number(type) as RechargeOrderType,
    account: textOf(account),
    remark: textOf(remark),
    province: textOf(province),
    city: textOf(city),
    area: textOf(area),
    carrier: textOf(carrier),
    paymentType: textOf(paymentType) || RECHARGE_PAYMENT_TYPE.HOME,
  }
}

/** The first thing that is wrong; the empty text for a complete account. A district is not required. */
export function validateRechargeAccount(record: unknown) {
  const { type, account, province, city, carrier, paymentType } = normalizeRechargeAccount(record)
  if (type === RECHARGE_ORDER_TYPE.PHONE) return isValidMobile(account) ? '' : '请先填写正确的手机号'
  if (type !== RECHARGE_ORDER_TYPE.ELECTRICITY) return '账户类型无效'
  if (!/^\d{1,30}$/.test(account)) return '请先填写正确的缴费户号'
  if (!province || !city) return '请先选择完整充值地区'
  return carrier && paymentTypeName(paymentType) ? '' : '请先选择缴费单位和类型'
}

/** The first five electricity accounts, each once. Older versions of the app stored bare account numbers. */
export function dedupeRechargeAccounts(list: unknown) {
  return (Array.isArray(list) ? list : [])
    .map(entry => (typeof entry === 'string' ? { account: entry } : fieldsOf(entry)))
    .map(fields => normalizeRechargeAccount({ ...fields, type: RECHARGE_ORDER_TYPE.ELECTRICITY }))
    .filter(({ account }, index, all) => account && all.findIndex(other => other.account === account) === index)
    .slice(0, ACCOUNTS_KEPT)
}

/** "13800138000" → "138****8000" */
export function maskRechargeAccount(value: unknown, shown = false) {
  const account = textOf(value)
  if (!account || shown) return account || '--'
  if (account.length <= 4) return '*'.repeat(account.length)
  if (account.length <= 7) return account.slice(0, 1) + '*'.repeat(account.length - 2) + account.slice(-1)
  return `${account.slice(0, 3)}****${account.slice(-4)}`
}
