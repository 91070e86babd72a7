import { rateText } from '@/biz/energy/figures'
import { formatDecimal } from '@/tamsel/api/energy/helpers'
import type { Decimal } from '@/tamsel/api/values'
import { splitDuration } from '@/tamsel/composables/use-countdown'
import { isDateText, type TimeValue, timeFormat } from '@/tamsel/helper/date'

const NO_TIME_YET = '等待处理'

export const collectorAmount = (value: Decimal | null | undefined) =>
  value === undefined || value === null ? '--' : formatDecimal(value, 6)

export const collectorRate = (rate: Decimal | null | undefined) => rateText(rate, 4)

export function exitCountdownText(secondsLeft: number | undefined) {
  if (secondsLeft === undefined) return '等待服务端确认'
  if (secondsLeft === 0) return '正在确认退出资格'
  const { hours, minutes, seconds } = splitDuration(secondsLeft * 1000)
  return `${Math.floor(hours / 24)}天 ${hours % 24}时 ${minutes}分 ${seconds}秒`
}

/** A date text is shown as it stands, and a list to the minute. */
export function formatCollectorTime(value: TimeValue) {
  if (isDateText(value)) return value.replace('T', ' ').slice(0, 19)
  return timeFormat(value, Array.isArray(value) ? 'yyyy-mm-dd hh:MM' : 'yyyy-mm-dd hh:MM:ss') || NO_TIME_YET
}
