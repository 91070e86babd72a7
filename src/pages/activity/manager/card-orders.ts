// The two writes that move cards. Each resolves whether it was done, and has told the user either way.
import { persistentKey } from '@/tamsel/api/energy/helpers'
import { createInboundOrder, createPowerCardAllocation } from '@/tamsel/api/energy/store-manager'
import { useOnlyOnce } from '@/tamsel/composables/use-only-once'
import { toast } from '@/tamsel/helper/toast'
import { type Answer, type Id, isSuccess } from '@/tamsel/request'
import { UnsavedWriteError } from '@/tamsel/request/request-numbers'
import type { ManagerCenter } from './center'
import { levelOf, TOP_LEVEL } from './levels'
import { cardCount } from './stock'

type Manager = Pick<ManagerCenter, 'account' | 'spec'>

function refuse(complaint: string) {
  toast(complaint)
  return false
}

/** `operation` names all that makes up the order: under the number of an open one, another would pass as its retry. */
async function sendOnce(operation: string, scope: Id | undefined, call: (requestNo: string) => Promise<Answer>) {
  const { send } = useOnlyOnce((_: null, requestNo: string) => call(requestNo), persistentKey(operation, scope))
  try {
    return isSuccess(await send(null))
  } catch (error) {
    return error instanceof UnsavedWriteError && refuse(error.message)
  }
}

export async function submitInboundOrder({ account, spec: { id: specVersionId } }: Manager, typed: string) {
  const quantity = cardCount(typed)
  if (account.status !== 'ACTIVE' || levelOf(account) !== TOP_LEVEL) return refuse('仅有效的店长可以进货')
  if (!specVersionId) return refuse('暂未获取到有效的电力卡规格')

  const isDone = await sendOnce(`store-manager-inbound:${specVersionId}:${quantity}`, account.id, requestNo =>
    createInboundOrder({ requestNo, specVersionId, quantity }),
  )
  if (isDone) toast('进货申请已提交')
  return isDone
}

export async function submitPowerCardAllocation(
  { account, spec: { id: specVersionId } }: Manager,
  targetUserId: Id | undefined,
  typed: string,
) {
  const quantity = cardCount(typed)
  if (!targetUserId) return refuse('请先核验接收用户')
  if (!specVersionId) return refuse('暂未获取到有效电力卡规格')

  const isDone = await sendOnce(
    `power-card-allocation:${targetUserId}:${specVersionId}:${quantity}`,
    account.id,
    requestNo =>
      createPowerCardAllocation({ requestNo, targetUserId, specVersionId, quantity, remark: '页面统一划拨' }),
  )
  if (isDone) toast('划拨成功')
  return isDone
}
