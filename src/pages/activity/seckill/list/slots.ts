import type { SeckillConfig } from '@/tamsel/api/promotion/seckill'
import { chinaDay, fromChinaTime } from '@/tamsel/helper/date'
import { ACTIVITY_STATUS } from '@/tamsel/mall/codes'
import { activityStatus } from '@/tamsel/mall/promotion'

export type Slot = ReturnType<typeof slotsOfToday>[number]

/** The slots as they stand at one moment. `endsAt` is absent for a slot that names no end. */
export function slotsOfToday(configs: SeckillConfig[], now: number) {
  const todayAt = (time: string) => (time ? fromChinaTime(`${chinaDay(now)} ${time}`) : Number.NaN)
  return configs.map(config => ({
    ...config,
    name: config.startTime,
    endsAt: todayAt(config.endTime) || undefined,
    status: activityStatus(todayAt(config.startTime), todayAt(config.endTime), now),
  }))
}

/** The last slot that is running, else the first. */
export const openingSlot = (slots: Slot[]) =>
  Math.max(0, slots.map(({ status }) => status).lastIndexOf(ACTIVITY_STATUS.STARTED))
