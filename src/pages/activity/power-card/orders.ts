import type { PowerCardUserOrder } from '@/tamsel/api/energy/power-card'

export interface OrderFilter {
  key: 'all' | 'pending' | 'shipping' | 'receiving' | 'completed'
  name: string
  takes(order: PowerCardUserOrder): boolean
}

export const isWaiting = ({ status }: PowerCardUserOrder) => status === 'WAIT_RECEIVE'

export const ALL_ORDERS: OrderFilter = { key: 'all', name: '全部', takes: () => true }

/** Cards are paid for and handed over offline, so no order is ever in the first two stages. */
export const ORDER_STAGES: OrderFilter[] = [
  { key: 'pending', name: '待付款', takes: () => false },
  { key: 'shipping', name: '待发货', takes: () => false },
  { key: 'receiving', name: '待收货', takes: isWaiting },
  { key: 'completed', name: '已完成', takes: ({ status }) => status === 'COMPLETED' },
]
