import { normalizePhone, PHONE_LENGTH } from '@/biz/recharge/account'
import { isElectricity } from '@/biz/recharge/kinds'
import type { RechargeCoupon } from '@/tamsel/api/coupon'
import { createRechargeOrder, precheckRechargeOrder } from '@/tamsel/api/recharge'
import { randomText } from '@/tamsel/helper/id'
import { firstPresent, textOf } from '@/tamsel/helper/text'
import { answerOf, type Id, isSuccess, messageOf, payloadOf } from '@/tamsel/request'
import type { Draft } from './amounts'

export type Placement = { orderId: Id; payOrderId: Id } | { failure: string }

const getRechargeAccount = (draft: Draft) =>
  isElectricity(draft.ordertype) ? textOf(draft.account) : normalizePhone(draft.phone)

function isComplete(draft: Draft) {
  const account = getRechargeAccount(draft)
  const hasAccount = isElectricity(draft.ordertype) ? account !== '' : account.length === PHONE_LENGTH
  return Boolean(draft.ordertype && textOf(draft.id)) && hasAccount
}

/** An id that is too long for a number stays text: as a number it would name another coupon. */
function couponIdOf({ couponUserId, id }: RechargeCoupon) {
  const given = firstPresent(couponUserId, id) ?? id
  return Number.isSafeInteger(Number(given)) ? Number(given) : given
}

function extrasOf(draft: Draft, coupon?: RechargeCoupon) {
  const { province, city, area, cardType, identityLast, typeName, type } = draft
  const electricity = { province, city, area, cardType, identityLast, accountType: typeName || type }
  return {
    ...(isElectricity(draft.ordertype) ? electricity : {}),
    telName: (draft.needRechargeRealNameVerify && draft.rechargeRealName) || undefined,
    couponIds: coupon && [couponIdOf(coupon)],
  }
}

/** A pre-check gives a token and the creation spends it, both under a request number that is new each time. */
export async function placeOrder(draft: Draft, coupon?: RechargeCoupon): Promise<Placement> {
  if (!isComplete(draft)) return { failure: '充值信息不完整，请返回重新选择' }
  const request = {
    clientRequestNo: `recharge-${Date.now()}-${randomText(8)}`,
    productId: textOf(draft.id),
    rechargeAccount: getRechargeAccount(draft),
  }

  const check = await answerOf(precheckRechargeOrder(request))
  if (!isSuccess(check)) return { failure: messageOf(check, '充值信息预校验失败') }
  const preOrderToken = payloadOf(check)
  if (!preOrderToken) return { failure: '预校验未返回下单凭证' }

  const creation = await answerOf(createRechargeOrder({ ...request, preOrderToken, ...extrasOf(draft, coupon) }))
  if (!isSuccess(creation)) return { failure: messageOf(creation, '创建充值订单失败') }
  const { orderId, payOrderId } = payloadOf(creation) ?? {}
  return orderId && payOrderId ? { orderId, payOrderId } : { failure: '创建订单未返回完整的订单信息' }
}
