// A film order from its creation to its tickets, and the orders that the world begins with.
import type { MovieOrderStatus } from '@/tamsel/api/movie'
import seeds from '../../data/films.json' with { type: 'json' }
import { type Member, memberNamed } from '../core/accounts'
import { seeded } from '../core/seed'
import { type World, worldState } from '../core/world'
import { close, closeWhenDue, openPayOrder, refund, type StoredPayOrder } from '../pay/ledger'
import { payOutside, sendSeededProof } from '../pay/replay'
import { dateIn, MINUTE_MS, type Screening, screeningOf } from './programme'
import { type Seat, seatsOf } from './seating'

/**
 * The quota rule in pay/compute.ts lists this value, which puts film orders under the monthly
 * quota.
 */
const FILM_ORDER_TYPE = 3
const TIME_TO_PAY_MS = 15 * MINUTE_MS
/**
 * An order paid at time t is ISSUING at t + 10 s and, unless its cinema says otherwise, ISSUED at
 * t + 20 s.
 */
const STEP_MS = 10_000

interface Booking {
  id: number
  member: Member
  screening: Screening
  seats: Seat[]
  mobile: string
  /**
   * Absent on seeded orders, so a repeated request never matches one of them.
   */
  requestId?: string
  createTime: number
}

export interface FilmOrder extends Booking {
  status: MovieOrderStatus
  payOrder: StoredPayOrder
}

export const totalOf = (seats: Seat[]) => seats.reduce((sum, seat) => sum + seat.priceFen, 0)

/**
 * A status without a successor ends the chain: PENDING_PAYMENT, CLOSED, ISSUED and REFUNDED. A
 * cinema can replace ISSUED with another outcome, and if that is REFUNDING the chain runs on to
 * REFUNDED.
 */
function nextStatus({ status, screening }: FilmOrder): MovieOrderStatus | undefined {
  if (status === 'PAID') return 'ISSUING'
  if (status === 'ISSUING') return screening.cinema.afterIssuing ?? 'ISSUED'
  return status === 'REFUNDING' ? 'REFUNDED' : undefined
}

/**
 * The status is set first because the successor is read from the order itself. The time is handed
 * on from step to step rather than read from the clock, so the steps stay evenly spaced.
 */
function enter(order: FilmOrder, status: MovieOrderStatus, time: number) {
  order.status = status
  if (status === 'REFUNDED') refund(order.payOrder)
  const next = nextStatus(order)
  if (next) order.payOrder.world.at(time + STEP_MS, () => enter(order, next, time + STEP_MS))
}

/**
 * Neither lists the order nor starts its payment; callers do both. The price is fixed here from
 * the seats, and later answers read it from the pay order.
 */
export function openOrder(world: World, booking: Booking) {
  const { id, member, screening, seats, createTime } = booking
  const payOrder = openPayOrder(world, {
    member,
    orderType: FILM_ORDER_TYPE,
    merchantOrderId: id,
    subject: `电影票《${screening.show.filmName}》${seats.length}张`,
    price: totalOf(seats),
    createTime,
    expiresInMs: TIME_TO_PAY_MS,
    // The callback refers to the order declared below, so it must not run before this call has
    // returned.
    onClosed: time => enter(order, 'CLOSED', time),
  })
  const order: FilmOrder = { ...booking, status: 'PENDING_PAYMENT', payOrder }
  return order
}

/** From here on the order follows its payment, or the lack of one. */
export function awaitPayment(world: World, order: FilmOrder) {
  // Only orders that pass through here react to a payment, and a payment without a time counts as
  // made now.
  order.payOrder.onPaid = ({ successTime = world.now() }) => enter(order, 'PAID', successTime)
  closeWhenDue(world, order.payOrder)
}

type OrderSeed = Omit<(typeof seeds.orders)[number], 'status' | 'createTime'> & {
  status: MovieOrderStatus
  createTime: number
}

function replay(world: World, { id, status, createTime, proofUrl, ...seed }: OrderSeed) {
  const member = memberNamed(world, seed.memberId)
  // Seeded days are relative to the world's present day, so the date is computed and not stored.
  const screening = screeningOf(world, seed.cinemaId, seed.filmId, dateIn(world, seed.day), seed.slot)
  // Asks for seats without held ones. currentSeats would read filmOrders, which is still being
  // built from these very seeds.
  const seats = seatsOf(screening).filter(seat => seed.seatIds.includes(seat.id))
  const order = openOrder(world, { id, member, screening, seats, mobile: member.user.mobile, createTime })
  const { payOrder } = order
  const paidTime = createTime + MINUTE_MS

  if (proofUrl) sendSeededProof(payOrder, proofUrl, paidTime)
  if (status === 'PENDING_PAYMENT') awaitPayment(world, order)
  else if (status === 'CLOSED') close(payOrder)
  else {
    // The payment is dated a minute after creation, but the status is entered now. An order seeded
    // as ISSUING therefore moves on 10 s after the world begins, not at a time long past.
    payOutside(payOrder, paidTime)
    enter(order, status, world.now())
  }
  return order
}

/** Everybody's, the newest first. */
export const filmOrders = worldState(world => seeded<OrderSeed[]>(world, seeds.orders).map(seed => replay(world, seed)))

/** The hall as it is now: an order holds its seats until it is closed or refunded. */
export function currentSeats(world: World, screening: Screening) {
  // Compares show ids because each lookup builds a new screening object. Unpaid orders hold their
  // seats too.
  const held = filmOrders(world)
    .filter(order => order.screening.show.id === screening.show.id && !['CLOSED', 'REFUNDED'].includes(order.status))
    .flatMap(order => order.seats.map(seat => seat.id))
  return seatsOf(screening, held)
}
