// An order carries no request number, so the backend cannot tell a retry from a second purchase. When its answer is
// lost, only the member can find out whether it was placed.
import { StrayAnswer } from '@/biz/studio/api/client'
import { WORKS_PAGE } from '@/biz/studio/work-list'
import { KitError } from '@/kit/error'
import { hideToast, showModal } from '@/kit/messages'
import { errorText } from '@/tamsel/helper/error'
import { go } from '@/tamsel/router'

export const NO_ORDER_NUMBER = '生成失败：未返回任务编号'

/** The order may have been placed and paid for. */
export class LostOrder extends Error {}

/** Of several orders, the first have been placed and paid for; the next one has failed. */
export class PartlyPlaced extends Error {
  constructor(
    readonly count: number,
    readonly failure: unknown,
  ) {
    super()
  }
}

/** For the one call that costs compute: a failure before or after it is an ordinary one. */
export const buying = <Answer>(order: Promise<Answer>) =>
  order.catch((cause: unknown) => {
    throw cause instanceof KitError || cause instanceof StrayAnswer ? new LostOrder('', { cause }) : cause
  })

const LOOK_FIRST = '任务可能已经提交。请先到“作品”查看，以免重复消耗算力。'

function explain(error: LostOrder | PartlyPlaced) {
  if (error instanceof LostOrder) return { title: error.message || '未收到提交结果', content: LOOK_FIRST }
  const { count, failure } = error
  const outcome = failure instanceof LostOrder ? LOOK_FIRST : `任务未提交：${errorText(failure, '生成失败')}`
  return { title: `已提交${count}个任务`, content: `第${count + 1}个${outcome}` }
}

export async function offerWorks(error: LostOrder | PartlyPlaced) {
  // The client has toasted a failure, which this may not be.
  hideToast()
  const { confirm } = await showModal({
    ...explain(error),
    cancelText: '留在本页',
    confirmText: '查看作品',
  })
  if (confirm) go(WORKS_PAGE)
}
