import { AFTER_SALE_STATUS } from '@/tamsel/api/trade/after-sale'
import { FAILED_STATUSES } from '../after-sale'

const { APPLIED, ACCEPTED, RETURN_SENT, AWAITING_REFUND, REFUNDED } = AFTER_SALE_STATUS

export const AFTER_SALE_TABS: { name: string; statuses: number[] }[] = [
  { name: '全部', statuses: [] },
  { name: '申请中', statuses: [APPLIED] },
  { name: '处理中', statuses: [ACCEPTED, RETURN_SENT, AWAITING_REFUND] },
  { name: '已完成', statuses: [REFUNDED] },
  { name: '已拒绝', statuses: FAILED_STATUSES },
]
