import { showModal } from '@/kit/messages'
import { cancelOrder, deleteOrder, type OrderButton, receiveOrder, type TradeOrder } from '@/tamsel/api/trade/order'
import { type Answer, type Id, succeeds } from '@/tamsel/request'
import { go } from '@/tamsel/router'

interface OrderAction {
  label: string
  /** True when it has changed the order. */
  perform(order: TradeOrder): Promise<boolean>
}

const link = (label: string, path: string, idField: 'id' | 'payOrderId' | 'combinationRecordId'): OrderAction => ({
  label,
  async perform(order) {
    go(path, { id: order[idField] })
    return false
  },
})

const change = (label: string, question: string, write: (id: Id) => Promise<Answer>): OrderAction => ({
  label,
  async perform({ id }) {
    const { confirm } = await showModal({ title: '提示', content: question })
    return confirm && succeeds(write(id))
  },
})

export const ORDER_ACTIONS: Record<OrderButton, OrderAction> = {
  pay: link('继续支付', '/pages/pay/index', 'payOrderId'),
  combination: link('拼团详情', '/pages/activity/groupon/detail', 'combinationRecordId'),
  express: link('查看物流', '/pages/order/express/log', 'id'),
  comment: link('评价', '/pages/goods/comment/add', 'id'),
  cancel: change('取消订单', '确定要取消订单吗?', cancelOrder),
  confirm: change('确认收货', '确认收货吗？', receiveOrder),
  delete: change('删除订单', '确定要删除订单吗?', deleteOrder),
}

/** Those of a page's buttons that the order offers, in the page's sequence. */
export const offeredButtons = (order: TradeOrder, pageButtons: OrderButton[]) =>
  pageButtons.filter(button => order.buttons?.includes(button))
