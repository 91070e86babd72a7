/*
 * Tells the way of a parcel from a fixed journey and the order's ship time. Nothing about the
 * tracks is stored: each request compares the journey with the world's clock and the order's
 * status, so moving the clock on reveals more steps.
 */
import type { Courier } from '@/tamsel/api/trade/delivery'
import type { ExpressTrack } from '@/tamsel/api/trade/order'
import { defineArea, findById, refuse } from '../core/area'
import type { World } from '../core/world'
import { ORDER_STATUS, type StoredOrder } from './lifecycle'
import { ownOrder } from './order'

const HOUR_MS = 3_600_000

/**
 * Ids are positions counted from 1, so a new name belongs at the end; putting it earlier would
 * renumber the rest.
 */
const COURIERS: Courier[] = ['青鸟速运', '四海快递', '驿路达', '云帆物流', '邻里快送'].map((name, index) => ({
  id: index + 1,
  name,
}))

/** What happens to a parcel, so many hours after it was shipped. */
const JOURNEY: [hours: number, title: string, content: string][] = [
  [0, '已发货', '包裹已出库，等待快递员揽收'],
  [1.6, '已揽收', '快件已由嘉兴南湖营业点揽收'],
  [8.3, '运输中', '快件已到达华东转运中心，正在分拣'],
  [15.7, '到达网点', '快件已到达您所在城市的第 3 营业部'],
  [21.2, '派送中', '快递员陈师傅（13800000066）正在为您派送，无人在家时将放入 12 号快递柜'],
  [25.9, '已签收', '快件已签收，感谢您的耐心等待'],
]

export const courierOf = (id: unknown) => findById(COURIERS, id) ?? refuse(1011004000, '快递公司不存在')

/** The newest first. Only the buyer's receipt signs for a parcel, and then its whole way is told. */
function tracksOf(world: World, { record, shipTime }: StoredOrder): ExpressTrack[] {
  // An order that hasn't been shipped has no ship time, and so no tracks.
  if (!shipTime) return []
  const tracks = JOURNEY.map(([hours, title, content]) => ({ title, content, time: shipTime + hours * HOUR_MS }))
  // Ten hours after shipping, the steps at 0, 1.6 and 8.3 hours are told. After thirty hours the
  // signing step is still held back unless the order has been received.
  const told =
    record.status === ORDER_STATUS.RECEIVED ? tracks : tracks.slice(0, -1).filter(({ time }) => time <= world.now())
  // A buyer may confirm receipt before the journey has run its course; steps still ahead then get
  // the present time instead of a future one.
  return told.map(track => ({ ...track, time: Math.round(Math.min(track.time, world.now())) })).reverse()
}

export default defineArea({
  operations: {
    'GET /trade/delivery/express/list': () => COURIERS,
    'GET /trade/order/express-track-list': call => tracksOf(call.world, ownOrder(call)),
  },
})
