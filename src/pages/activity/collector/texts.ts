import { rateText } from '@/biz/energy/figures'
import { formatDecimal } from '@/tamsel/api/energy/helpers'
import type { BackendTime, Decimal } from '@/tamsel/api/values'
import { splitDuration, twoDigits } from '@/tamsel/composables/use-countdown'
import { formatDateText } from '@/tamsel/helper/date'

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

/** A list or a text is the backend's local time and is shown as it stands; a count is shown in the phone's. */
export function formatCollectorTime(value: BackendTime | null | undefined) {
  if (!value) return NO_TIME_YET
  if (Array.isArray(value)) {
    const [month, day, hour, minute] = [1, 2, 3, 4].map(at => twoDigits(value[at] ?? 0))
    return `${value[0]}-${month}-${day} ${hour}:${minute}`
  }
  if (typeof value === 'string' && !/^\d+$/.test(value.trim())) return value.replace('T', ' ').slice(0, 19)
  const count = Math.trunc(Number(value))
  return formatDateText(new Date(String(count).length <= 10 ? count * 1000 : count)) || NO_TIME_YET
}
