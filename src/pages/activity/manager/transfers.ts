/*
 * Turns a raw transfer row into what a list shows: its direction, the other party's id and its
 * time. Both the direction label and the choice of party go through one upper-cased code, so
 * 'inbound' and 'INBOUND' are alike. What cannot be told becomes '--'.
 */
import dayjs from 'dayjs'
import type { StoreManagerTransfer, TransferCounterpart } from '@/tamsel/api/energy/store-manager'
import { readTime, type TimeValue } from '@/tamsel/helper/date'
import { firstPresent, textOf } from '@/tamsel/helper/text'

type Directed = Pick<StoreManagerTransfer, 'direction'>

const DIRECTIONS = new Map([
  ['INBOUND', { text: '收入', tone: 'income' }],
  ['OUTBOUND', { text: '支出', tone: 'expense' }],
])

const directionCode = ({ direction }: Directed) => textOf(direction).toUpperCase()

export const directionOf = (transfer: Directed) => DIRECTIONS.get(directionCode(transfer)) ?? { text: '--', tone: '' }

export function counterpartOf(row: TransferCounterpart & Directed) {
  const named = firstPresent(row.counterpartyUserId, row.otherUserId, row.userId, row.targetUserId)
  // Used only when no counterpart is named outright: the sender for an inbound row, the receiver
  // for any other, even one without a direction.
  const sender = row.fromUserId ?? row.sourceUserId ?? row.fromManagerId
  const receiver = row.toUserId ?? row.receiverUserId ?? row.targetManagerId
  return named ?? (directionCode(row) === 'INBOUND' ? sender : receiver) ?? '--'
}

/** [2024, 6, 5, 9, 3, 7] → "6.5 09：03：07" */
export function formatTransferTime(time: TimeValue) {
  const date = dayjs(readTime(time))
  return date.isValid() ? date.format('M.D HH：mm：ss') : '--'
}
