import type { PowerCardRecord } from '@/tamsel/api/energy/power-card'
import { minuteText } from './lists'
import { ordersPicture } from './pictures'

const SOURCE_TEXTS = new Map([
  ['MANAGER_TRANSFER', '店长转赠'],
  ['STORE_MANAGER_TRANSFER', '店长划拨'],
  ['ACTIVATION', '店长激活'],
  ['PURCHASE', '购买'],
  ['SYSTEM', '系统'],
])

const GAIN = { verb: '获得', sign: '+', icon: ordersPicture('plus') }
const USE = { verb: '使用', sign: '-', icon: ordersPicture('minus') }

export function recordView({ id, recordNo, recordType, sourceType, status, quantity, occurredAt }: PowerCardRecord) {
  const isGain = recordType === 'ACQUIRE'
  const { verb, sign, icon } = isGain ? GAIN : USE
  return {
    id,
    isGain,
    icon,
    number: recordNo || '--',
    time: minuteText(occurredAt),
    title: `${verb}电力卡`,
    source: SOURCE_TEXTS.get(sourceType ?? '') ?? (sourceType || '--'),
    amount: `${sign}${quantity ?? 0}`,
    state: status === 'SUCCESS' ? `${verb}成功` : status || '--',
  }
}
