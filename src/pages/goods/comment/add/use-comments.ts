import {
  createOrderItemComment,
  getOrderDetail,
  type OrderItemCommentDraft,
  type TradeOrderItem,
} from '@/tamsel/api/trade/order'
import { useLoad } from '@/tamsel/composables/use-load'
import { sameId } from '@/tamsel/helper/id'
import { toast } from '@/tamsel/helper/toast'
import { retriable } from '@/tamsel/mall/retriable'
import { dataOf, type Id, unwrap } from '@/tamsel/request'

const FULL_MARKS = 5

const withDraft = (item: TradeOrderItem): { item: TradeOrderItem; draft: OrderItemCommentDraft } => ({
  item,
  draft: {
    orderItemId: item.id,
    anonymous: false,
    descriptionScores: FULL_MARKS,
    benefitScores: FULL_MARKS,
    content: '',
    picUrls: [],
  },
})

/** A draft for each line of an order that has no comment yet. A line leaves the list when its comment has been taken. */
export function useComments(orderId: string | undefined) {
  const lines = useLoad(readLines, {
    on: 'load',
    member: true,
    onMissing: () => toast(orderId ? '无待评价订单' : '缺少订单信息，请检查'),
  })

  async function readLines() {
    const order = orderId ? await unwrap(getOrderDetail(orderId)) : undefined
    const open = order?.items?.filter(({ commentStatus }) => !commentStatus)
    return open?.length ? open.map(withDraft) : undefined
  }

  async function hasComment(itemId: Id) {
    const order = orderId ? await dataOf(getOrderDetail(orderId)) : undefined
    return order?.items?.find(({ id }) => sameId(id, itemId))?.commentStatus ?? false
  }

  const comment = retriable((_, draft: OrderItemCommentDraft) => createOrderItemComment(draft), hasComment)

  /** One after the other, whatever became of the one before. Resolves whether all have been taken. */
  async function publish() {
    const left = []
    for (const line of lines.data ?? []) if (!(await comment(line.item.id, line.draft))) left.push(line)
    if (left.length > 0 && lines.data) lines.data = left
    return left.length === 0
  }

  return { lines, publish }
}
