/*
 * Quotes, creates, lists and cancels film orders, and draws the ticket codes. Quote and creation
 * pass through the same seat check, so a quoted choice is judged again when it is bought. Creation
 * adds to the order list kept by the lifecycle module, which then moves each order along; reads
 * only translate its present state. Members reach no orders but their own.
 */
import { renderSVG } from 'uqr'
import type { MovieOrder, MovieSelection, NewMovieOrder } from '@/tamsel/api/movie'
import type { Id } from '@/tamsel/request'
import { type Call, defineArea, findById, pageOf, refuse } from '../core/area'
import { nextId, type World } from '../core/world'
import { close, serialNumber } from '../pay/ledger'
import { isUnderReview } from '../pay/personal-qr'
import { movieSales } from './catalogue'
import { awaitPayment, currentSeats, type FilmOrder, filmOrders, openOrder, totalOf } from './lifecycle'
import { screeningNamed } from './programme'
import { LOVE_SEAT, type Seat } from './seating'

const TICKET_HOST = 'tickets.voltara.example'
const BAD_SEATS = 1030002000

/**
 * Statuses not listed here have no message.
 */
const MESSAGES: Record<string, string> = { REFUNDING: '影院未能出票，款项将原路退回' }

const priced = (seats: Seat[]) => seats.map(({ id, name, priceFen }) => ({ id, name, priceFen }))

function ticketOf({ id, seats }: FilmOrder) {
  // Derived from the id, so each read gives the same code. Id 12 gives 91,851,852, which leaves
  // 1,851,852 and becomes 11851852. The offset and the modulus keep codes at eight digits.
  const ticketCode = String(10_000_000 + ((id * 7_654_321) % 90_000_000))
  return { seatNames: seats.map(seat => seat.name), ticketCode, qrCodeUrl: `https://${TICKET_HOST}/qr/${ticketCode}` }
}

const orderAnswer = (order: FilmOrder): MovieOrder => ({
  id: order.id,
  orderNo: serialNumber('M', order.createTime, order.id),
  status: order.status,
  message: MESSAGES[order.status],
  personalQrReview: isUnderReview(order.payOrder),
  payOrderId: order.payOrder.id,
  expireTime: order.payOrder.expireTime,
  createTime: order.createTime,
  show: order.screening.show,
  seats: priced(order.seats),
  tickets: order.status === 'ISSUED' ? [ticketOf(order)] : [],
  mobileMasked: `${order.mobile.slice(0, 3)}****${order.mobile.slice(7)}`,
  totalFen: order.payOrder.price,
})

function checkedChoice(world: World, { showId, seatIds = [] }: MovieSelection) {
  const screening = screeningNamed(world, showId)
  // Needed although the list is filtered: today's list includes one show whose sale has already
  // ended. The exact moment of stopping counts as stopped.
  if (screening.stopSellTime <= world.now()) refuse(1030001001, '该场次已停止售票')
  const seats = currentSeats(world, screening).filter(({ id }) => seatIds.includes(id))
  // The length comparison catches unknown ids and duplicates alike: 3-4 sent twice finds one seat
  // for two ids.
  if (seats.length === 0 || seats.length !== seatIds.length) refuse(BAD_SEATS, '座位信息有误，请重新选座')
  if (seats.length > screening.maxSeats) refuse(BAD_SEATS, `本场次每单最多购买${screening.maxSeats}张`)
  // Gaps in the grid and broken seats are refused here as well, not just sold ones.
  const taken = seats.find(({ status }) => status !== 'AVAILABLE')
  if (taken) refuse(BAD_SEATS, `${taken.name}已被选走，请重新选座`)
  // A left half at 5-3 needs 5-4, and a right half at 5-4 needs 5-3. Ordinary seats carry 0 and
  // need no partner.
  const lacksPartner = ({ loveSeat, row, column }: Seat) =>
    loveSeat && !seatIds.includes(`${row}-${column + (loveSeat === LOVE_SEAT.LEFT ? 1 : -1)}`)
  if (seats.some(lacksPartner)) refuse(BAD_SEATS, '情侣座需成对购买')
  return { screening, seats }
}

/**
 * Another member's order looks the same as one that does not exist.
 */
const ownOrders = ({ world, member }: Call) => filmOrders(world).filter(order => order.member === member)

const refuseUnknownOrder = () => refuse(1030003000, '电影订单不存在')

function create(call: Call<NewMovieOrder>) {
  const { world, member, body } = call
  const { requestId, mobile, expectedTotalFen } = body
  if (!requestId) refuse(400, '请求编号不能为空')
  // A repeated request gets its first order back. This must precede the seat check, which would
  // find the seats taken by that same order.
  const earlier = ownOrders(call).find(order => order.requestId === requestId)
  if (earlier) return earlier

  const { enabled, orderEnabled, message } = movieSales(world)
  if (!enabled || !orderEnabled) refuse(1030000000, message || '电影票暂未开放购买')
  if (!/^1\d{10}$/.test(mobile)) refuse(400, '手机号格式不正确')
  const choice = checkedChoice(world, body)
  // Guards against a price that moved after the quote. A missing total becomes NaN and is refused
  // too.
  if (Number(expectedTotalFen) !== totalOf(choice.seats)) refuse(1030003001, '票价已变化，请返回重新确认')
  const order = openOrder(world, { ...choice, id: nextId(world), member, mobile, requestId, createTime: world.now() })
  // Added at the front to keep the newest first. Nothing between the seat check and this line
  // awaits, so two requests cannot both pass the check for one seat.
  filmOrders(world).unshift(order)
  awaitPayment(world, order)
  return order
}

export default defineArea({
  operations: {
    'POST /movie/order/quote'({ world, body, member: _signedIn }: Call<MovieSelection>) {
      const { screening, seats } = checkedChoice(world, body)
      return { show: screening.show, seats: priced(seats), totalFen: totalOf(seats) }
    },

    'POST /movie/order/create': (call: Call<NewMovieOrder>) => orderAnswer(create(call)),

    'GET /movie/order/page': call => pageOf(ownOrders(call).map(orderAnswer), call.query),

    'GET /movie/order/get'(call) {
      const { id, payOrderId } = call.query
      // The order id wins when both are given. If neither is, the comparison is with NaN and finds
      // nothing.
      const isNamed = (order: FilmOrder) => (id ? order.id === Number(id) : order.payOrder.id === Number(payOrderId))
      return orderAnswer(ownOrders(call).find(isNamed) ?? refuseUnknownOrder())
    },

    'POST /movie/order/cancel'(call: Call<{ id: Id }>) {
      const { status, payOrder } = findById(ownOrders(call), call.body.id) ?? refuseUnknownOrder()
      // An order whose payment proof is under review can't be cancelled, even though it still
      // counts as unpaid.
      if (status !== 'PENDING_PAYMENT' || isUnderReview(payOrder)) refuse(1030003002, '当前订单不能取消')
      close(payOrder)
      return true
    },
  },

  files: {
    [`GET ${TICKET_HOST}/qr/:code`]: ({ params }: Call) =>
      new Response(renderSVG(params.code ?? '', { border: 4 }), { headers: { 'content-type': 'image/svg+xml' } }),
  },
})
