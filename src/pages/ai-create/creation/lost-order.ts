// An order carries no request number, so the backend cannot tell a retry from a second purchase. When its answer is
// lost, only the member can find out whether it was placed.
import { StrayAnswer } from '@/biz/studio/api/client'
import { WORKS_PAGE } from '@/biz/studio/work-list'
import { KitError } from '@/kit/error'
import { hideToast, showModal } from '@/kit/messages'
import { go } from '@/tamsel/router'

export const NO_ORDER_NUMBER = '生成失败：未返回任务编号'

/** The order may have been placed and paid for. */
export class LostOrder extends Error {}

/** For the one call that costs compute: a failure before or after it is an ordinary one. */
export const buying = <Answer>(order: Promise<Answer>) =>
  order.catch((cause: unknown) => {
    throw cause instanceof KitError || cause instanceof StrayAnswer ? new LostOrder('', { cause }) : cause
  })

export async function offerWorks({ message }: LostOrder) {
  // The client has toasted a failure, which this may not be.
  hideToast()
  const { confirm } = await showModal({
    title: message || '未收到提交结果',
    content: '任务可能已经提交。请先到“作品”查看，以免重复消耗算力。',
    cancelText: '留在本页',
    confirmText: '查看作品',
  })
  if (confirm) go(WORKS_PAGE)
}
