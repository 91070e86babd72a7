import type { CombinationActivity, CombinationRecord } from '@/tamsel/api/promotion/combination'
import type { PointActivity } from '@/tamsel/api/promotion/point'
import type { RewardActivity } from '@/tamsel/api/promotion/reward-activity'
import type { SeckillActivity, SeckillConfig } from '@/tamsel/api/promotion/seckill'
import activitySeeds from '../../data/activities.json' with { type: 'json' }
import type { Member } from '../core/accounts'
import { seeded } from '../core/seed'
import { type World, worldState } from '../core/world'
import { type Goods, isInScope } from '../product/catalogue'

/** One place in a group. Answers add the goods' name, picture and price from the activity. */
export interface GroupPlace extends Omit<CombinationRecord, 'spuName' | 'picUrl' | 'combinationPrice'> {
  /** 0 for the head of the group. */
  headId: number
  /** Absent for the strangers of the seed data. */
  memberId?: Member['id']
}

interface Activities {
  combination: CombinationActivity[]
  combinationRecords: GroupPlace[]
  seckillConfigs: SeckillConfig[]
  seckill: (SeckillActivity & { configIds: number[] })[]
  point: PointActivity[]
  reward: RewardActivity[]
}

export const GROUP_STATUS = { RUNNING: 0, SUCCEEDED: 1, FAILED: 2 }

/** A place in a group that has not filled up in time is lost. */
export const failWhenDue = (world: World, place: GroupPlace, onFailed?: () => void) =>
  world.at(place.expireTime, () => {
    if (place.status !== GROUP_STATUS.RUNNING) return
    place.status = GROUP_STATUS.FAILED
    onFailed?.()
  })

export const activities = worldState(world => {
  const all = seeded<Activities>(world, activitySeeds)
  for (const place of all.combinationRecords) failWhenDue(world, place)
  return all
})

export const isRunning = (world: World, { startTime, endTime }: { startTime: number; endTime: number }) =>
  startTime <= world.now() && world.now() <= endTime

/** The running reward activity that covers a goods item. */
export const rewardActivityOf = (world: World, spu: Goods) =>
  activities(world).reward.find(
    activity => isRunning(world, activity) && isInScope(spu, activity.productScope, activity.productSpuIds),
  )
