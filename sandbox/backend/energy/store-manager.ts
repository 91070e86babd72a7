// A store manager's stock: what comes in from the platform, and what is handed on.
import type { PowerCardOrder } from '@/tamsel/api/energy/store-manager'
import seeds from '../../data/store-managers.json' with { type: 'json' }
import { type Member, memberNamed, memberState, members } from '../core/accounts'
import { type Call, defineArea, findById, pageOf, refuse } from '../core/area'
import { clockOn, midnight } from '../core/clock'
import { seeded } from '../core/seed'
import { nextId, type World } from '../core/world'
import { levelOf, type Office, officeOf, offices, ownOffice } from './offices'
import { activateCards, type Batch, POWER_PER_CARD, sendCards, serialNo } from './power-card'

const SPEC = { id: 7101, powerAmountPerCard: String(POWER_PER_CARD) }
const PURCHASE_PRICE = '199.90'
/**
 * The order is listed at once, but its cards reach the stock only after this time.
 */
const RESTOCK_TAKES_MS = 20_000
const BUSY_MANAGER = { id: 10001, transfers: 30 }

/**
 * Serves past and new restocks alike, with `time` as the moment of ordering. The id is drawn first
 * because the order number is built from it.
 */
function newRestock(world: World, { quantity, time }: Batch) {
  const id = nextId(world)
  const spec = { specVersionId: SPEC.id, powerAmountPerCardSnapshot: SPEC.powerAmountPerCard }
  return { id, orderNo: serialNo('JH', time, id), ...spec, quantity, createTime: time }
}

/**
 * New restocks are put in front of these, so the seed rows are taken to have the newest first.
 */
const restocksOf = memberState((world, { id }) =>
  seeded<Batch[]>(world, Reflect.get(seeds.restocks, id) ?? []).map(past => newRestock(world, past)),
)

const newTransfer = (world: World, direction: string, counterpartyUserId: Member['id'], { quantity, time }: Batch) => ({
  id: nextId(world),
  direction,
  counterpartyUserId,
  quantity,
  completedAt: time,
})

/** One a day, in shop hours. Every fourth came from a manager of the same rank; the others went to subordinates in turn. */
function pastTransfers(world: World) {
  const receivers = seeds.offices.filter(({ superiorId }) => superiorId === BUSY_MANAGER.id)
  return Array.from({ length: BUSY_MANAGER.transfers }, (_, at) => {
    // Counted from the world's creation and not from the present, so a history built later, after
    // the clock was stepped, has the same days.
    const opening = clockOn(midnight(world.createdAt, -at - 1), '09:00')
    // Fixed arithmetic gives varied but repeatable values: 1 to 12 cards, between 09:00 and 19:00.
    // The first is 1 card at 12:59:47, the second 8 cards at 16:59:34.
    const batch = { quantity: 1 + ((at * 7) % 12), time: opening + (((at + 1) * 14_387) % 36_000) * 1000 }
    // The third, seventh, eleventh and so on come in. With no subordinates the remainder is NaN,
    // no receiver is found, and the transfer comes in as well.
    const receiver = at % 4 === 2 ? undefined : receivers[at % receivers.length]
    return receiver ? newTransfer(world, 'OUTBOUND', receiver.id, batch) : newTransfer(world, 'INBOUND', 20083, batch)
  })
}

/** A manager's own transfers, or the other side of the busy manager's. */
const transfersOf = memberState((world, { id }) => {
  // Built anew for each member. Both sides agree on quantity and time because these follow from
  // the position alone, but each side's rows have ids of their own.
  const past = pastTransfers(world)
  if (id === BUSY_MANAGER.id) return past
  return past
    .filter(({ counterpartyUserId }) => counterpartyUserId === id)
    .map(transfer => ({
      ...transfer,
      direction: transfer.direction === 'INBOUND' ? 'OUTBOUND' : 'INBOUND',
      counterpartyUserId: BUSY_MANAGER.id as Member['id'],
    }))
})

/**
 * Request number to the id it was answered with. Restocks and allocations share the map, so a
 * member's number counts for both.
 */
const answeredRequests = memberState(() => new Map<string, number>())

/** Does a write once for its request number, and answers every repeat as it answered the first. */
function once({ world, member, body }: Call<PowerCardOrder>, write: (office: Office, batch: Batch) => number) {
  const { requestNo, specVersionId, quantity } = body
  // These checks come before the lookup, so a repeat must pass them too.
  const office = ownOffice(world, member)
  if (!requestNo) refuse(400, '请求号不能为空')
  if (Number(specVersionId) !== SPEC.id) refuse(1030040002, '电力卡规格不存在或已停用')
  // Refuses 0, 1.5, NaN and a number sent as text.
  if (!Number.isSafeInteger(quantity) || quantity < 1) refuse(400, '数量必须为正整数')

  const answered = answeredRequests(world, member)
  // `write` runs only for a number not yet answered. If it refuses, the line below isn't reached
  // and the number stays free.
  const id = answered.get(requestNo) ?? write(office, { quantity, time: world.now() })
  answered.set(requestNo, id)
  return id
}

/**
 * Delivers the cards in one of three ways; the caller has already taken them from the giver's
 * stock and adds the giver's own record afterwards.
 */
function handOver(world: World, giver: Member, receiver: Member, batch: Batch) {
  const office = officeOf(world, receiver)
  // Must come before the question of an office: the giver has one too, and the cards would go
  // straight back into the stock.
  if (receiver === giver) return activateCards(world, giver, batch, 'ACTIVATION')
  // An ordinary member gets an order to confirm, not a transfer record.
  if (!office) return sendCards(world, receiver, batch.quantity)
  office.stock += batch.quantity
  transfersOf(world, receiver).unshift(newTransfer(world, 'INBOUND', giver.id, batch))
}

export default defineArea({
  operations: {
    'GET /energy/store-manager/my'({ world, member }) {
      // A retired manager's office is still answered, as DISABLED; null means that the member has
      // none.
      const office = findById(offices(world), member.id)
      if (!office) return null
      return {
        id: office.id,
        status: office.isRetired ? 'DISABLED' : 'ACTIVE',
        levelCode: levelOf(office.level).code,
        displayPurchasePrice: PURCHASE_PRICE,
        powerCardAvailableQuantity: office.stock,
        powerCardSpecification: SPEC,
      }
    },

    'GET /energy/store-manager/stock/page'({ world, member, query }) {
      const office = officeOf(world, member)
      // A member without an office gets an empty page, not a refusal.
      return pageOf(office ? [{ spec: SPEC, availableQuantity: office.stock }] : [], query)
    },

    'GET /energy/store-manager/inbound-order/page': ({ world, member, query }) =>
      pageOf(restocksOf(world, member), query),

    'POST /energy/store-manager/inbound-order/create': (call: Call<PowerCardOrder>) =>
      once(call, (office, batch) => {
        const { world, member } = call
        // Checked inside the write, so it applies to new requests; a repeat gets its old answer
        // without it.
        if (office.level !== 1) refuse(1030040003, '仅一级店长可以向平台进货')
        const restock = newRestock(world, batch)
        restocksOf(world, member).unshift(restock)
        // Adds to whatever the stock is by then, so cards handed out in the meantime stay
        // deducted.
        world.at(batch.time + RESTOCK_TAKES_MS, () => {
          office.stock += batch.quantity
        })
        return restock.id
      }),

    'POST /energy/store-manager/power-card/allocation/create': (
      call: Call<PowerCardOrder & { targetUserId: Member['id'] }>,
    ) =>
      once(call, (office, batch) => {
        const { world, member, body } = call
        const receiver = findById(members(world), body.targetUserId) ?? refuse(1030040004, '接收用户不存在')
        // The whole stock may be given away, but not more. Both refusals come before the first
        // change, so a refused allocation moves nothing.
        if (batch.quantity > office.stock) refuse(1030040005, '电力卡库存不足')
        office.stock -= batch.quantity
        handOver(world, member, receiver, batch)
        const transfer = newTransfer(world, 'OUTBOUND', receiver.id, batch)
        // In front, as the list has the newest first. An allocation to oneself gets this outgoing
        // record and no incoming one.
        transfersOf(world, member).unshift(transfer)
        return transfer.id
      }),

    'GET /energy/store-manager/transfer/page'({ world, member, query }) {
      const { keyword = '' } = query
      const found = transfersOf(world, member).filter(
        ({ counterpartyUserId: id }) =>
          String(id) === keyword || memberNamed(world, id).user.nickname.includes(keyword),
      )
      return pageOf(found, query)
    },
  },
})
