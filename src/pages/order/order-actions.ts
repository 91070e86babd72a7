import { showModal } from '@/kit/messages'
import {
  cancelOrder,
  deleteOrder,
  getOrderDetail,
  MALL_ORDER_STATUS,
  type OrderButton,
  receiveOrder,
  type TradeOrder,
} from '@/tamsel/api/trade/order'
import { retriable } from '@/tamsel/mall/retriable'
import { type Answer, answerOf, type Id, isSettled, isSuccess } from '@/tamsel/request'
import { go } from '@/tamsel/router'

interface OrderAction {
  label: string
  /** Whether it has changed the order; nothing when it was not meant to. */
  perform(order: TradeOrder): Promise<boolean | undefined>
}

const link = (label: string, path: string, idField: 'id' | 'payOrderId' | 'combinationRecordId'): OrderAction => ({
  label,
  async perform(order) {
    go(path, { id: order[idField] })
    return undefined
  },
})

const isIn = (status: number) => (answer: Answer<TradeOrder>) => isSuccess(answer) && answer.data.status === status
const isGone = (answer: Answer<TradeOrder>) => isSettled(answer) && !isSuccess(answer)

/** `shows` tells from the order whether the change was made. */
const change = (
  label: string,
  question: string,
  write: (id: Id) => Promise<Answer>,
  shows: (answer: Answer<TradeOrder>) => boolean,
): OrderAction => {
  const carryOut = retriable(write, async id => shows(await answerOf(getOrderDetail(id))))
  return {
    label,
    async perform({ id }) {
      const { confirm } = await showModal({ title: '提示', content: question })
      return confirm ? carryOut(id) : undefined
    },
  }
}

export const ORDER_ACTIONS: Record<OrderButton, OrderAction> = {
  pay: link('继续支付', '/pages/pay/index', 'payOrderId'),
  combination: link('拼团详情', '/pages/activity/groupon/detail', 'combinationRecordId'),
  express: link('查看物流', '/pages/order/express/log', 'id'),
  comment: link('评价', '/pages/goods/comment/add', 'id'),
  cancel: change('取消订单', '确定要取消订单吗?', cancelOrder, isIn(MALL_ORDER_STATUS.CLOSED)),
  confirm: change('确认收货', '确认收货吗？', receiveOrder, isIn(MALL_ORDER_STATUS.RECEIVED)),
  delete: change('删除订单', '确定要删除订单吗?', deleteOrder, isGone),
}

/** Those of a page's buttons that the order offers, in the page's sequence. */
export const offeredButtons = (order: TradeOrder, pageButtons: OrderButton[]) =>
  pageButtons.filter(button => order.buttons?.includes(button))
