// What the recharge centre is opened with, to be filled in: the account of an earlier order, by "再次充值", or a number
// from the history.
import type { ElectricityAccountDetails, RechargeOrder } from '@/tamsel/api/recharge'
import { textOf } from '@/tamsel/helper/text'

export interface RechargeRepeatDraft extends ElectricityAccountDetails {
  orderType: number
  account: string
}

/** Nothing without a whole account: the digits left of "138****8000" would be somebody else's number. */
export function repeatDraftOf(
  order: RechargeOrder,
  info: Partial<RechargeOrder> = {},
  fullAccount?: unknown,
): RechargeRepeatDraft | undefined {
  const account = [typeof fullAccount === 'string' ? fullAccount : '', info.rechargeAccount, order.rechargeAccount]
    .map(textOf)
    .find(text => text && !text.includes('*'))
  if (!account) return undefined
  const details = info.appRechargeUserOrderDetailRespVO
  return {
    orderType: Number(info.orderType || order.orderType),
    account,
    province: textOf(details?.province),
    city: textOf(details?.city),
    area: textOf(details?.area),
    cardType: textOf(details?.cardType),
    accountType: textOf(details?.accountType),
    identityLast: textOf(details?.identityLast),
  }
}
