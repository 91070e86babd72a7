// What the order list and the order detail both offer on an order.
import { orderTypeOf } from '@/biz/recharge/kinds'
import { canRepeatRecharge } from '@/biz/recharge/order'
import { repeatDraftOf } from '@/biz/recharge/repeat-draft'
import { defineEvent } from '@/kit/events'
import { showModal } from '@/kit/messages'
import { currentPage } from '@/kit/pages'
import { deleteExpiredOrder, getOrderInfo, getRechargeOrderAccount, type RechargeOrder } from '@/tamsel/api/recharge'
import { toast, toastSuccess } from '@/tamsel/helper/toast'
import { answerOf, type Id, isSuccess, messageOf, payloadOf } from '@/tamsel/request'
import { go, openPage } from '@/tamsel/router'
import { RECHARGE_PAGE } from '@/tamsel/router/paths'
import { cashierUrl } from './routes'

/** The list hears of it also when it lies under the detail that has deleted the order. */
export const RECHARGE_ORDER_DELETED = defineEvent<Id>('RECHARGE_ORDER_DELETED')

const beingRepeated = new Set<string>()

async function openRepeat(order: RechargeOrder) {
  const askedFrom = currentPage()
  const info = payloadOf(await getOrderInfo({ orderNo: order.id }))
  const fullAccount = payloadOf(await getRechargeOrderAccount(order.id))
  const draft = repeatDraftOf(order, info, fullAccount)
  if (!draft) return toast('订单资料不完整，请刷新后重试')
  if (currentPage() !== askedFrom) return
  go(RECHARGE_PAGE, { type: orderTypeOf(draft.orderType) }, { handover: draft })
}

export async function repeatRecharge(order: RechargeOrder) {
  const id = String(order.id)
  if (!canRepeatRecharge(order) || beingRepeated.has(id)) return
  beingRepeated.add(id)
  await openRepeat(order).catch(() => toast('读取订单资料失败'))
  beingRepeated.delete(id)
}

/** Resolves whether the order is gone. */
export async function deleteExpiredRecharge({ id }: RechargeOrder) {
  const content = '删除后将不再显示这笔已过期订单，确定删除吗？'
  const { confirm } = await showModal({ title: '删除订单', content, destructive: true })
  if (!confirm) return false
  const answer = await answerOf(deleteExpiredOrder(id))
  const isDeleted = isSuccess(answer)
  if (isDeleted) toastSuccess('已删除')
  else toast(messageOf(answer, '删除失败'))
  if (isDeleted) RECHARGE_ORDER_DELETED.emit(id)
  return isDeleted
}

export const goPay = (order: RechargeOrder) => openPage(cashierUrl(order))
