import dayjs from 'dayjs'
import type { StoreManagerTransfer, TransferCounterpart } from '@/tamsel/api/energy/store-manager'
import type { BackendTime } from '@/tamsel/api/values'
import { firstGiven, textOf } from '@/tamsel/helper/text'

type Directed = Pick<StoreManagerTransfer, 'direction'>

const DIRECTIONS = new Map([
  ['INBOUND', { text: '收入', tone: 'income' }],
  ['OUTBOUND', { text: '支出', tone: 'expense' }],
])

const directionCode = ({ direction }: Directed) => textOf(direction).toUpperCase()

export const directionOf = (transfer: Directed) => DIRECTIONS.get(directionCode(transfer)) ?? { text: '--', tone: '' }

export function counterpartOf(row: TransferCounterpart & Directed) {
  const named = firstGiven(row.counterpartyUserId, row.otherUserId, row.userId, row.targetUserId)
  const sender = row.fromUserId ?? row.sourceUserId ?? row.fromManagerId
  const receiver = row.toUserId ?? row.receiverUserId ?? row.targetManagerId
  return named ?? (directionCode(row) === 'INBOUND' ? sender : receiver) ?? '--'
}

function dateOf(time: BackendTime | undefined) {
  if (Array.isArray(time)) {
    const [year = Number.NaN, month = Number.NaN, day = Number.NaN, hour = 0, minute = 0, second = 0] = time
    return new Date(year, month - 1, day, hour, minute, second)
  }
  const text = textOf(time)
  if (typeof time === 'number' || /^\d+$/.test(text)) {
    const isInSeconds = String(Math.trunc(Number(text))).length === 10
    return new Date(Number(text) * (isInSeconds ? 1000 : 1))
  }
  return new Date(text.includes('T') ? text : text.replaceAll('-', '/'))
}

/** [2024, 6, 5, 9, 3, 7] → "6.5 09：03：07" */
export function formatTransferTime(time: BackendTime | undefined) {
  const date = dayjs(dateOf(time))
  return date.isValid() ? date.format('M.D HH：mm：ss') : '--'
}
