/*
 * Serves the combination, seckill and point activities through shared handlers, along with seckill
 * slots, reward activities and the activities of one goods item. Each shared handler takes a kind
 * and picks that list from the world's activities at every call. Lists pass through `rowsOf`,
 * which adds goods data, whereas details return the activity with its products.
 */
import type { GoodsActivity } from '@/tamsel/api/promotion/activity'
import { type Call, defineArea, findById, findByIds, pageOf, refuse } from '../core/area'
import { clockText } from '../core/clock'
import type { World } from '../core/world'
import { findSpu } from '../product/catalogue'
import { activities, isRunning } from './activities'

const ACTIVITY_TYPE = { SECKILL: 1, COMBINATION: 3 }

/**
 * What the three kinds share. `endTime` is optional, and `notOver` treats an activity without one
 * as endless.
 */
interface Activity {
  id: number
  spuId: number
  products: unknown
  endTime?: number
}

/** An activity as lists give it: without its SKUs, with what a card shows of its goods. */
function rowsOf(world: World, list: Activity[]) {
  // The goods' fields come after the activity's and so win over fields of the same name. If the
  // goods are unknown, they are undefined and the row still appears.
  return list.map(({ products, ...activity }) => {
    const { picUrl, introduction, marketPrice } = findSpu(world, activity.spuId) ?? {}
    return { ...activity, picUrl, introduction, marketPrice }
  })
}

/**
 * Activities that have not started yet pass too; `isRunning` is the stricter check. One that ends
 * exactly now is still kept.
 */
const notOver = <Item extends Activity>(world: World, list: Item[]) =>
  list.filter(({ endTime = Number.POSITIVE_INFINITY }) => endTime >= world.now())

const activityById = <Item extends { id: number }>(list: Item[], id: unknown) =>
  findById(list, id) ?? refuse(1013008000, '活动不存在')

/**
 * A missing `configId` becomes NaN, which matches no slot, so the result is empty.
 */
const seckillsOfSlot = (world: World, configId: unknown) =>
  notOver(world, activities(world).seckill).filter(({ configIds }) => configIds.includes(Number(configId)))

type Kind = 'combination' | 'seckill' | 'point'

const detail = (kind: Kind) => (call: Call) => activityById<Activity>(activities(call.world)[kind], call.query.id)

/**
 * Activities that are over are still found by id, unlike in the pages.
 */
const listByIds = (kind: Kind) => (call: Call) =>
  rowsOf(call.world, findByIds<Activity>(activities(call.world)[kind], call.query.ids))

const page = (kind: Kind) => (call: Call) =>
  pageOf(rowsOf(call.world, notOver<Activity>(call.world, activities(call.world)[kind])), call.query)

export default defineArea({
  operations: {
    'GET /promotion/combination-activity/page': page('combination'),
    'GET /promotion/combination-activity/list-by-ids': listByIds('combination'),
    'GET /promotion/combination-activity/get-detail': detail('combination'),

    'GET /promotion/point-activity/page': page('point'),
    'GET /promotion/point-activity/list-by-ids': listByIds('point'),
    'GET /promotion/point-activity/get-detail': detail('point'),

    'GET /promotion/seckill-activity/page': ({ world, query }) =>
      pageOf(rowsOf(world, seckillsOfSlot(world, query.configId)), query),
    'GET /promotion/seckill-activity/list-by-ids': listByIds('seckill'),
    'GET /promotion/seckill-activity/get-detail': detail('seckill'),
    'GET /promotion/seckill-config/list': ({ world }) => activities(world).seckillConfigs,

    'GET /promotion/seckill-activity/get-now'({ world }) {
      // Cuts the date off and leaves the time of day, which is compared with the slots' start
      // times as text. Both must therefore have zero-padded hours first.
      const clock = clockText(world.now()).slice(11)
      // The last slot already begun is the current one, which relies on the slots being listed by
      // rising start time. With slots at 08:00 and 10:00, 09:30 picks 08:00; before 08:00 there is
      // none, so `config` is null and no activities follow.
      const config =
        activities(world)
          .seckillConfigs.filter(({ startTime }) => startTime <= clock)
          .at(-1) ?? null
      // Belonging to the slot is not enough: the activity's own start and end must also include
      // the present moment.
      const running = seckillsOfSlot(world, config?.id).filter(activity => isRunning(world, activity))
      return { config, activities: rowsOf(world, running) }
    },

    'GET /promotion/reward-activity/get': ({ world, query }) => activityById(activities(world).reward, query.id),

    'GET /promotion/activity/list-by-spu-id'({ world, query }): GoodsActivity[] {
      const { seckill, combination } = activities(world)
      return [
        ...seckill.map(activity => ({ ...activity, type: ACTIVITY_TYPE.SECKILL })),
        ...combination.map(activity => ({ ...activity, type: ACTIVITY_TYPE.COMBINATION })),
      ]
        .filter(activity => activity.spuId === Number(query.spuId) && isRunning(world, activity))
        .map(({ id, type, name }) => ({ id, type, name }))
    },
  },
})
