// "再次充值": an earlier order's account travels through storage to the recharge centre, and serves one opening.
import { offerStorage, peekStorage, setStorage } from '@/kit/storage'
import type { ElectricityAccountDetails, RechargeOrder } from '@/tamsel/api/recharge'
import { textOf } from '@/tamsel/helper/text'

const KEY = 'rechargeRepeatDraft'

export interface RechargeRepeatDraft extends Required<ElectricityAccountDetails> {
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

export const storeRepeatDraft = (draft: RechargeRepeatDraft) => setStorage(KEY, draft)

export function takeRepeatDraft() {
  const draft = peekStorage<RechargeRepeatDraft>(KEY) || undefined
  offerStorage(KEY, undefined)
  return draft
}
