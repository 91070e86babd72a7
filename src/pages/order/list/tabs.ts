import { MALL_ORDER_STATUS, type OrderPageQuery } from '@/tamsel/api/trade/order'

export const ORDER_TABS: { name: string; filter?: Pick<OrderPageQuery, 'status' | 'commentStatus'> }[] = [
  { name: '全部' },
  { name: '待付款', filter: { status: MALL_ORDER_STATUS.UNPAID } },
  { name: '待发货', filter: { status: MALL_ORDER_STATUS.UNDELIVERED } },
  { name: '待收货', filter: { status: MALL_ORDER_STATUS.DELIVERED } },
  { name: '待评价', filter: { status: MALL_ORDER_STATUS.RECEIVED, commentStatus: false } },
]

/** The index of the tab for the query's `type`, a status code; else that of "全部". */
export function tabOfType(type: string | undefined) {
  const index = ORDER_TABS.findIndex(({ filter }) => filter?.status === Number(type))
  return type && index > 0 ? index : 0
}
