import type { PayOrderType, PersonalQrConfigRecord } from '@/tamsel/api/pay/order'
import { textOf } from '@/tamsel/helper/text'
import { isOn, recordIn, timeOf, type Wrapped } from './fields'

/** The personal collection code that a pay order can be paid to. */
export interface PersonalQrConfig {
  enabled: boolean
  qrCodeUrl: string
  title: string
  accountName: string
  accountTip: string
  autoReviewEnabled: boolean
  /** What the user must write on the transfer. */
  paymentRemark: string
  /** The fen to transfer; 0 when the backend names no amount. */
  payAmount: number
  payAmountExpireTime: number | string | null
}

export const allowsPersonalQr = (orderType: PayOrderType | null | undefined) =>
  !['', 'benefit', 'coupon-package'].includes(textOf(orderType))

/** Without an answer it gives the defaults. */
export function normalizePersonalQrConfig(answer?: Wrapped<PersonalQrConfigRecord>): PersonalQrConfig {
  const config = recordIn(answer)
  const qrCodeUrl = textOf(config.qrCodeUrl ?? config.qrCode ?? config.payQrCodeUrl)
  return {
    enabled: isOn(config.enabled) || qrCodeUrl !== '',
    qrCodeUrl,
    title: String(config.title || '个人收款码'),
    accountName: String(config.accountName || config.收款人 || ''),
    accountTip: String(config.accountTip || config.paymentHint || config.remark || '请按订单金额付款，付款后提交审核'),
    autoReviewEnabled: isOn(config.autoReviewEnabled) || isOn(config.autoAuditEnabled),
    paymentRemark: String(config.paymentRemark || config.remarkCode || ''),
    payAmount: Number(config.payAmount ?? config.amount) || 0,
    payAmountExpireTime: timeOf(config.payAmountExpireTime) || null,
  }
}
