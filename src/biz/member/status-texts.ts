// What the states of a withdrawal and of a commission are called, and the colour of each.
import type { StateTone } from '@/components/status-chip.vue'
import { BROKERAGE_RECORD_STATUS, WITHDRAW_STATUS } from '@/tamsel/api/trade/brokerage'

const WITHDRAW_TEXTS: Record<number, string> = {
  [WITHDRAW_STATUS.IN_REVIEW]: '审核中',
  [WITHDRAW_STATUS.APPROVED]: '审核通过',
  [WITHDRAW_STATUS.PAID]: '提现成功',
  [WITHDRAW_STATUS.REJECTED]: '审核不通过',
  [WITHDRAW_STATUS.FAILED]: '提现失败',
}

const RECORD_TEXTS: Record<number, string> = {
  [BROKERAGE_RECORD_STATUS.PENDING]: '待结算',
  [BROKERAGE_RECORD_STATUS.SETTLED]: '已结算',
}

const WITHDRAW_TONES: Record<number, StateTone> = {
  [WITHDRAW_STATUS.PAID]: 'green',
  [WITHDRAW_STATUS.REJECTED]: 'red',
  [WITHDRAW_STATUS.FAILED]: 'red',
}

const RECORD_TONES: Record<number, StateTone> = {
  [BROKERAGE_RECORD_STATUS.PENDING]: 'amber',
  [BROKERAGE_RECORD_STATUS.SETTLED]: 'green',
}

export const withdrawStatusText = (status: number) => WITHDRAW_TEXTS[status] ?? '处理中'

export const brokerageRecordStatusText = (status: number) => RECORD_TEXTS[status] ?? '已取消'

export const withdrawStatusTone = (status: number) => WITHDRAW_TONES[status] ?? 'amber'

export const brokerageRecordStatusTone = (status: number) => RECORD_TONES[status] ?? 'grey'
