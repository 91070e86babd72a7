// Cards on their way to a member, and what becomes of them: a card that arrives turns into electricity at once.
import dayjs from 'dayjs'
import type { PowerCardRecord, PowerCardUserOrder } from '@/tamsel/api/energy/power-card'
import seeds from '../../data/store-managers.json' with { type: 'json' }
import { credit } from '../assets/book'
import { type Member, memberNamed, memberState } from '../core/accounts'
import { defineArea, findById, pageOf, refuse } from '../core/area'
import { seeded } from '../core/seed'
import { nextId, type World } from '../core/world'

export const POWER_PER_CARD = 100
const RECEIVE_WITHIN_MS = 7 * 24 * 3_600_000

/** So many cards, at that time. */
export interface Batch {
  quantity: number
  time: number
}

type CardRecord = Required<PowerCardRecord>

/** ("PC", time, 900017) → "PC20260305900017" */
export const serialNo = (prefix: string, time: number, id: number) => `${prefix}${dayjs(time).format('YYYYMMDD')}${id}`

const pastOrders = (world: World, { id }: Member) =>
  seeded<(Batch & { isWaiting?: boolean })[]>(world, Reflect.get(seeds.orders, id) ?? [])

const gainAndUse = (world: World, { quantity, time }: Batch, sourceType: string) =>
  [
    { recordType: 'ACQUIRE', sourceType },
    { recordType: 'USE', sourceType: 'SYSTEM' },
  ].map((kind): CardRecord => {
    const id = nextId(world)
    return { ...kind, id, recordNo: serialNo('CR', time, id), status: 'SUCCESS', quantity, occurredAt: time }
  })

const recordsOf = memberState((world, member) =>
  pastOrders(world, member).flatMap(past => (past.isWaiting ? [] : gainAndUse(world, past, 'MANAGER_TRANSFER'))),
)

export function activateCards(world: World, member: Member, batch: Batch, sourceType: string) {
  const business = { bizType: 'POWER_CARD_ACTIVATION', name: '电力卡激活', time: batch.time }
  credit(world, member, { electricity: batch.quantity * POWER_PER_CARD }, business)
  recordsOf(world, member).unshift(...gainAndUse(world, batch, sourceType))
}

function complete(world: World, member: Member, order: PowerCardUserOrder, time: number) {
  if (order.status === 'COMPLETED') return
  order.status = 'COMPLETED'
  activateCards(world, member, { quantity: order.quantity, time }, 'STORE_MANAGER_TRANSFER')
}

function newOrder(world: World, member: Member, { quantity, time }: Batch, isWaiting = false) {
  const id = nextId(world)
  const receiveDeadline = time + RECEIVE_WITHIN_MS
  const order: PowerCardUserOrder = {
    id,
    orderNo: serialNo('PC', time, id),
    status: isWaiting ? 'WAIT_RECEIVE' : 'COMPLETED',
    receiveDeadline,
    quantity,
    totalPowerAmount: String(quantity * POWER_PER_CARD),
  }
  world.at(receiveDeadline, () => complete(world, member, order, receiveDeadline))
  return order
}

const ordersOf = memberState((world, member) =>
  pastOrders(world, member).map(past => newOrder(world, member, past, past.isWaiting)),
)

/** The cards wait until the member confirms them, or the time for that is up. */
export function sendCards(world: World, member: Member, quantity: number) {
  ordersOf(world, member).unshift(newOrder(world, member, { quantity, time: world.now() }, true))
}

const ownOrder = (world: World, member: Member, id: unknown) =>
  findById(ordersOf(world, member), id) ?? refuse(1030041001, '电力卡订单不存在')

export default defineArea({
  operations: {
    'GET /energy/power-card/user-order/page': ({ world, member, query }) => pageOf(ordersOf(world, member), query),

    'GET /energy/power-card/user-order/get': ({ world, member, query }) => ownOrder(world, member, query.id),

    'PUT /energy/power-card/user-order/receive'({ world, member, query }) {
      complete(world, member, ownOrder(world, member, query.id), world.now())
      return true
    },

    'GET /energy/power-card/record/page': ({ world, member, query }) => pageOf(recordsOf(world, member), query),

    'GET /energy/power-card/record/summary'({ world, member }) {
      const total = (type: string) =>
        recordsOf(world, member).reduce((sum, row) => sum + (row.recordType === type ? row.quantity : 0), 0)
      return { acquiredQuantity: total('ACQUIRE'), usedQuantity: total('USE') }
    },
  },

  controls: {
    sendPowerCards(world, { memberId, orders = 1 }: { memberId?: Member['id']; orders?: number }) {
      for (let sent = 0; sent < orders; sent++) sendCards(world, memberNamed(world, memberId), 1)
    },
  },
})
