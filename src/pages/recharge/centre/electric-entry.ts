// What the electricity form holds, and the ways in which it is filled and read.
import {
  joinGiven,
  type NormalAccount,
  normalizeRechargeAccount,
  paymentTypeAt,
  paymentTypeName,
  RECHARGE_PAYMENT_TYPES,
  type Region,
} from '@/biz/recharge/account'
import type { PricedProduct } from '@/biz/recharge/pricing'
import type { RechargeRepeatDraft } from '@/biz/recharge/repeat-draft'
import { RECHARGE_ORDER_TYPE } from '@/tamsel/api/recharge'
import { textOf } from '@/tamsel/helper/text'
import type { RechargeOrderDraft } from '@/tamsel/stores/order'
import { productFields } from './products'

export const CHECK_CODE_LENGTH = 6

export interface ElectricEntry extends Region {
  account: string
  /** The check code: the end of the holder's identity number. */
  identityLast: string
  /** The paying unit. */
  carrier: string
  paymentType: string
}

export const NO_ACCOUNT = { account: '', identityLast: '', province: '', city: '', area: '' }

export const needsCheckCode = ({ carrier }: ElectricEntry) => carrier.includes('南方电网')

export const regionOf = (selection: Partial<Record<keyof Region, { name: string }>>): Region => ({
  province: selection.province?.name ?? '',
  city: selection.city?.name ?? '',
  area: selection.area?.name ?? '',
})

export const regionText = ({ province, city, area }: Region) => (province && city && area ? province + city + area : '')

export const historyMeta = ({ province, city, carrier, paymentType }: NormalAccount) =>
  joinGiven([province, city, carrier, paymentTypeName(paymentType)], ' · ') || '点击填入户号'

export function electricFault(entry: ElectricEntry) {
  if (!regionText(entry)) return '请先选择充值地区'
  if (!entry.paymentType) return '请先缴费类型'
  if (!entry.account) return '请先输入户号'
  if (!needsCheckCode(entry)) return ''
  if (!entry.identityLast) return '请先输入校验码'
  return entry.identityLast.length === CHECK_CODE_LENGTH ? '' : '请先输入6位校验码'
}

/** The check code is no part of it: it is never saved. */
export const accountOf = (entry: ElectricEntry) =>
  normalizeRechargeAccount({ ...entry, type: RECHARGE_ORDER_TYPE.ELECTRICITY })

export const repeatedEntry = (draft: RechargeRepeatDraft): Omit<ElectricEntry, 'carrier'> => ({
  account: textOf(draft.account),
  identityLast: textOf(draft.identityLast),
  province: textOf(draft.province),
  city: textOf(draft.city),
  area: textOf(draft.area),
  paymentType: paymentTypeAt(Math.max(0, RECHARGE_PAYMENT_TYPES.indexOf(textOf(draft.accountType)))),
})

export const electricDraft = (
  { carrier, paymentType, ...entry }: ElectricEntry,
  product: PricedProduct,
): RechargeOrderDraft => ({
  ...entry,
  ...productFields(product),
  ordertype: RECHARGE_ORDER_TYPE.ELECTRICITY,
  phone: '',
  cardType: carrier,
  type: paymentType,
  typeName: paymentTypeName(paymentType),
})
