// The two writes that move cards. Each resolves whether it is over, and has told the user how it went.
import { persistentKey } from '@/tamsel/api/energy/helpers'
import {
  createInboundOrder,
  createPowerCardAllocation,
  getInboundOrderPage,
  getTransferPage,
} from '@/tamsel/api/energy/store-manager'
import { isOver, sendOnce } from '@/tamsel/composables/send-once'
import { idsOf } from '@/tamsel/helper/list'
import { toast } from '@/tamsel/helper/toast'
import { type Id, isSuccess, unwrap } from '@/tamsel/request'
import type { ManagerCenter } from './center'
import { levelOf, TOP_LEVEL } from './levels'
import { cardCount } from './stock'

const LATEST = { pageNo: 1, pageSize: 20 }

type Manager = Pick<ManagerCenter, 'account' | 'spec'>

function refuse(complaint: string) {
  toast(complaint)
  return false
}

const restocks = async () => idsOf(await unwrap(getInboundOrderPage(LATEST)))

const transfersWith = async (userId: Id) => idsOf(await unwrap(getTransferPage({ ...LATEST, keyword: String(userId) })))

export async function submitInboundOrder({ account, spec: { id: specVersionId } }: Manager, typed: string) {
  const quantity = cardCount(typed)
  if (account.status !== 'ACTIVE' || levelOf(account) !== TOP_LEVEL) return refuse('仅有效的店长可以进货')
  if (!specVersionId) return refuse('暂未获取到有效的电力卡规格')

  const answer = await sendOnce({
    title: `进货 ${quantity} 张`,
    key: persistentKey(`store-manager-inbound:${specVersionId}:${quantity}`, account.id),
    send: requestNo => createInboundOrder({ requestNo, specVersionId, quantity }),
    look: restocks,
  })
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

  const answer = await sendOnce({
    title: `划拨 ${quantity} 张`,
    key: persistentKey(`power-card-allocation:${targetUserId}:${specVersionId}:${quantity}`, account.id),
    send: requestNo =>
      createPowerCardAllocation({ requestNo, targetUserId, specVersionId, quantity, remark: '页面统一划拨' }),
    look: () => transfersWith(targetUserId),
  })
  if (isSuccess(answer)) toast('划拨成功')
  return isOver(answer)
}
