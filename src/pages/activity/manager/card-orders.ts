// The two writes that move cards. Each resolves whether it is over, and has told the user how it went.
import { persistentKey } from '@/tamsel/api/energy/helpers'
import {
  createInboundOrder,
  createPowerCardAllocation,
  getInboundOrderPage,
  getTransferPage,
} from '@/tamsel/api/energy/store-manager'
import { SILENT } from '@/tamsel/api/options'
import { isOver, sendOnce } from '@/tamsel/composables/send-once'
import { sameId } from '@/tamsel/helper/id'
import { rowsOf } from '@/tamsel/helper/list'
import { toast } from '@/tamsel/helper/toast'
import { type Id, isSuccess, unwrap } from '@/tamsel/request'
import { WHOLE_LIST } from '../power-card/lists'
import type { ManagerCenter } from './center'
import { levelOf, TOP_LEVEL } from './levels'
import { cardCount } from './stock'
import { counterpartOf, directionOf } from './transfers'

type Manager = Pick<ManagerCenter, 'account' | 'spec'>

function refuse(complaint: string) {
  toast(complaint)
  return false
}

async function restocksOf(quantity: number) {
  const orders = rowsOf(await unwrap(getInboundOrderPage(WHOLE_LIST, SILENT)))
  return orders.filter(order => order.quantity === quantity).map(({ id }) => id)
}

/** Whatever their status: a member who is no manager has yet to confirm the cards. */
async function allocationsTo(userId: Id, quantity: number) {
  const transfers = rowsOf(await unwrap(getTransferPage({ ...WHOLE_LIST, keyword: String(userId) }, SILENT)))
  return transfers
    .filter(
      row => row.quantity === quantity && directionOf(row).tone === 'expense' && sameId(counterpartOf(row), userId),
    )
    .map(({ id }) => id)
}

export async function submitInboundOrder({ account, spec: { id: specVersionId } }: Manager, typed: string) {
  const quantity = cardCount(typed)
  if (account.status !== 'ACTIVE' || levelOf(account) !== TOP_LEVEL) return refuse('仅有效的店长可以进货')
  if (!specVersionId) return refuse('暂未获取到有效的电力卡规格')

  const answer = await sendOnce(
    persistentKey(`store-manager-inbound:${specVersionId}:${quantity}`, account.id),
    requestNo => createInboundOrder({ requestNo, specVersionId, quantity }),
    () => restocksOf(quantity),
  )
  if (isSuccess(answer)) toast('进货申请已提交')
  return isOver(answer)
}

export async function submitPowerCardAllocation(
  { account, spec: { id: specVersionId } }: Manager,
  targetUserId: Id | undefined,
  typed: string,
) {
  const quantity = cardCount(typed)
  if (!targetUserId) return refuse('请先核验接收用户')
  if (!specVersionId) return refuse('暂未获取到有效电力卡规格')

  const answer = await sendOnce(
    persistentKey(`power-card-allocation:${targetUserId}:${specVersionId}:${quantity}`, account.id),
    requestNo =>
      createPowerCardAllocation({ requestNo, targetUserId, specVersionId, quantity, remark: '页面统一划拨' }),
    () => allocationsTo(targetUserId, quantity),
  )
  if (isSuccess(answer)) toast('划拨成功')
  return isOver(answer)
}
