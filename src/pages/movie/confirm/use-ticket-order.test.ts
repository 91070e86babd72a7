import { beforeEach, expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import {
  createMovieOrder,
  getMovieFilmDates,
  getMovieOrder,
  getMovieOrderPage,
  getMovieSeatMap,
  getMovieShows,
} from '@/tamsel/api/movie'
import { submitOrder } from '@/tamsel/api/pay/order'
import { redirect } from '@/tamsel/router'
import { useModalStore } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import { movieDateList } from '../movie-time'
import { type MovieSelectionDraft, readMovieDraft, writeMovieDraft } from '../selection'
import { useTicketOrder } from './use-ticket-order'

vi.mock('@/tamsel/router', async original => ({ ...(await original()), redirect: vi.fn() }))

const backend = useStandIn()
/**
 * The orders that are there before a test. One more than this proves that an order was made, and
 * made once.
 */
const SEEDED_ORDERS = 12

/**
 * The calls build on each other: the film gives the day, the day the show, and the show the seat.
 * The owner has to be the member who signs in below, or the form throws the draft away.
 */
async function draftFor(cinemaId = '301'): Promise<MovieSelectionDraft> {
  const film = { cityId: '5', cinemaId, filmId: '2001' }
  const date = movieDateList(await getMovieFilmDates(film))[2] ?? ''
  const [show] = await getMovieShows({ ...film, date })
  const key = { ...film, date, showId: String(show?.id) }
  // The first free seat is taken, so two drafts made before either is ordered name the same one.
  // The tests with a rival buyer rely on that.
  const seat = (await getMovieSeatMap(key))?.seats?.find(({ status }) => status === 'AVAILABLE')
  const selection = { ...key, seatIds: [String(seat?.id)] }
  return { ownerId: '10001', requestId: 'first', selection, quote: { totalFen: seat?.priceFen } }
}

/**
 * `change` is spread last, so a test can send another requestId or a wrong total for the same
 * seat.
 */
const orderOf = ({ selection, requestId, quote }: MovieSelectionDraft, change = {}) =>
  createMovieOrder({ ...selection, requestId, mobile: '13800138000', expectedTotalFen: quote.totalFen, ...change })

async function openPage(change: Partial<MovieSelectionDraft> = {}) {
  // The draft has to be stored before the page opens, because the form takes its offer from there.
  // `change` replaces whole fields, such as the complete quote.
  writeMovieDraft({ ...(await draftFor()), ...change })
  const page = inPage(useTicketOrder)
  await backend.settled()
  page.result.agreed = true
  return { ...page, order: page.result }
}

beforeEach(() => backend.signIn())

// With `drop` the order is made and just its answer is lost. One loss is made good within the same
// submit; after three the form gives up with an error, and the member sends it again. Either way
// there are 13 orders at the end, 12 from before and one new.
test.each([1, 3])('an order whose answer is lost %i times is made once, however often it is sent', async times => {
  const { order } = await openPage()
  await backend.fail('/movie/order/create', { drop: true, times })
  await order.submitMovieOrder()
  if (times === 3) {
    expect(order.error).toBe('请检查网络后重试')
    await order.submitMovieOrder()
  }

  // The newest order comes first, so a page of one is enough to find its payment id. The total
  // still counts them all.
  const { list, total } = await getMovieOrderPage({ pageNo: 1, pageSize: 1 })
  expect([total, readMovieDraft()]).toEqual([SEEDED_ORDERS + 1, ''])
  expect(redirect).toHaveBeenCalledWith(`/pages/pay/index?id=${list[0]?.payOrderId}&orderType=3`, undefined)
})

test.each(['a look at another app', 'a restart'])(
  "%s after a lost answer leaves the offer, whose seats are the member's own by now, and the phone number of its order",
  async event => {
    const { order, cover, uncover, close } = await openPage()
    await backend.fail('/movie/order/create', { drop: true, times: 3 })
    // Differs from the member's own 13800138000, so finding it later shows that it was kept and
    // not filled in afresh.
    order.mobile = '13900139000'
    await order.submitMovieOrder()
    cover()
    // A restart closes the page and builds a new form, which has nothing but the storage to go by.
    // Uncovering returns to the same form, which loads its offer again.
    if (event === 'a restart') close()
    else uncover()
    const later = event === 'a restart' ? inPage(useTicketOrder).result : order
    await backend.settled()
    expect(later).toMatchObject({ offer: { status: 'ready' }, isUnanswered: true, mobile: '13900139000' })

    // The form after a restart is a new one, so the terms are agreed to again.
    later.agreed = true
    await later.submitMovieOrder()
    const { list, total } = await getMovieOrderPage({ pageNo: 1, pageSize: 1 })
    // Still one new order, although it was sent by two submits: the second finds the order that
    // the first had made.
    expect([total, list[0]?.mobileMasked]).toEqual([SEEDED_ORDERS + 1, '139****9000'])
  },
)

test('once an order that never arrived is refused, its phone number can be corrected', async () => {
  const { order } = await openPage()
  // Unlike `drop`, this request never reaches the backend. No seat is taken, and the other buyer
  // can have it two lines further down.
  await backend.fail('/movie/order/create', { status: 0, times: 3 })
  await order.submitMovieOrder()
  await orderOf(await draftFor(), { requestId: 'other' })
  await order.submitMovieOrder()
  // The refusal is an answer, so it is settled that no order exists. While that is open, the
  // number belongs to an order that may have been made.
  expect([order.error, order.isUnanswered]).toEqual([expect.stringContaining('已被选走'), false])
})

test('the price on screen is ordered, not the one of the seat map', async () => {
  const { order } = await openPage({ quote: { totalFen: 1 } })
  await order.submitMovieOrder()
  expect([order.error, readMovieDraft()]).toEqual(['', ''])
})

test("the next member's tickets do not go to the phone of the one before", async () => {
  const { order } = await openPage()
  order.mobile = '13900139000'
  // The form stays open during the logout, so it has to clear the number and the agreement itself.
  useUserStore().logout()
  await backend.settled()
  expect([order.mobile, order.agreed]).toEqual(['', false])
})

test('an answer that names no order keeps the draft, and opens no page', async () => {
  const { order } = await openPage()
  // The spy is shared by the whole file and still holds the calls of earlier tests, which would
  // spoil the last check.
  vi.mocked(redirect).mockClear()
  // Code 0 reads as a success, but there is no order in it to pay. The draft must stay, because it
  // is all the member has to try again with.
  await backend.fail('/movie/order/create', { answer: { code: 0, data: {} } })
  await order.submitMovieOrder()
  expect([order.error, readMovieDraft()]).toMatchObject(['电影票服务暂不可用，请稍后重试', { requestId: 'first' }])
  expect(redirect).not.toHaveBeenCalled()
})

test('the draft outlives a member record that has not come', async () => {
  // Set before the page opens, so it is the first load of the offer that finds no member record.
  await backend.fail('/member/user/get')
  const { order } = await openPage()
  expect(order.offer.message).toBe('登录信息正在更新，请稍后重试')
  // A reload is enough to make the offer ready, which shows that the draft was not taken for a
  // stranger's while the member was unknown.
  await order.offer.reload()
  expect([order.offer.status, order.mobile]).toEqual(['ready', '13800138000'])
})

test('a session that has ended is left to the login popup, and its member finds the form as it was', async () => {
  const { order } = await openPage()
  await backend.expireTokens(true)
  await order.submitMovieOrder()
  // The form shows no error of its own, since the popup already tells the member what to do.
  expect([order.error, useModalStore().auth]).toEqual(['', 'smsLogin'])
  await backend.signIn()
  await backend.settled()
  // A session that has ended is not a lost answer, so the form does not count the order as
  // unanswered.
  expect([order.error, order.agreed, order.isUnanswered]).toEqual(['', true, false])
})

test("somebody else's draft is removed", async () => {
  const { order } = await openPage({ ownerId: '10003' })
  expect([order.offer.message, readMovieDraft()]).toEqual(['购票信息已失效，请返回重新选择座位', ''])
})

test('every show quotes again, and a seat taken meanwhile takes the offer away', async () => {
  const { order, cover, uncover } = await openPage()
  cover()
  // The seat is taken while the page is covered, so the form can learn of it just by asking again
  // when it is shown.
  await orderOf(await draftFor(), { requestId: 'other' })
  uncover()
  await backend.settled()
  expect(order.offer).toMatchObject({ status: 'failed', message: expect.stringContaining('已被选走') })
})

test('an order that is answered late leaves the seats that were chosen since', async () => {
  const { order } = await openPage()
  await backend.fail('/movie/order/create', { delayMs: 500 })
  // Not awaited yet: the second draft has to be written while the first order is still under way.
  // When its answer comes, the draft in the storage has another requestId and must not be cleared.
  const placing = order.submitMovieOrder()
  writeMovieDraft({ ...(await draftFor('307')), requestId: 'second' })
  await placing
  expect(readMovieDraft()).toMatchObject({ requestId: 'second' })
})

test('the number that was typed for the tickets outlasts a look at another app', async () => {
  const { order, cover, uncover } = await openPage()
  order.mobile = '13900139000'
  cover()
  uncover()
  await backend.settled()
  expect([order.offer.status, order.mobile]).toEqual(['ready', '13900139000'])
})

test('ordering that has closed since the page opened sends nothing', async () => {
  const { order } = await openPage()
  // Closed after the offer was loaded, so the form still believes in an open sale until it
  // submits.
  await backend.control('movieSales', { orderEnabled: false })
  await order.submitMovieOrder()
  expect([order.error, order.isOpen]).toEqual(['当前场次已停止售票，请重新选择', false])
  // An error alone could also come from a refused order. The empty list of calls shows that the
  // form asked first and sent none.
  expect(await backend.calls('/movie/order/create')).toEqual([])
})

test('the stand-in refuses a wrong total, and frees the seats of an order that is not paid in time', async () => {
  const draft = await draftFor()
  await expect(orderOf(draft, { expectedTotalFen: 1 })).rejects.toThrow('票价已变化')
  const { id } = await orderOf(draft)
  // Fifteen minutes in milliseconds, after which the unpaid order is closed.
  await backend.stepTime(15 * 60_000)
  expect(await getMovieOrder({ id })).toMatchObject({ status: 'CLOSED' })
  // The same seat can be ordered again, under a new requestId, since the former one belongs to the
  // closed order.
  expect(await orderOf(draft, { requestId: 'again' })).toMatchObject({ status: 'PENDING_PAYMENT' })
})

// The last column is what stays spent in fen. Of 10,000 the issued tickets leave 4,800, the refund
// brings everything back, and the order under manual review keeps its 4,700 for the time being.
test.each([
  ['301', 'PAID ISSUING ISSUED ISSUED', 5200],
  ['307', 'PAID ISSUING REFUNDING REFUNDED', 0],
  ['308', 'PAID ISSUING MANUAL_REVIEW MANUAL_REVIEW', 4700],
])('a paid order of cinema %s goes %s', async (cinemaId, course, spentFen) => {
  await backend.control('assets', { balance: 10_000 })
  const { id, payOrderId } = await orderOf(await draftFor(cinemaId))
  await submitOrder({ id: Number(payOrderId), channelCode: 'wallet', channelExtras: {} })
  const statuses = []
  // The status is read before each step of ten seconds, so the four readings are taken at 0, 10,
  // 20 and 30 seconds.
  for (; statuses.length < 4; await backend.stepTime(10_000)) statuses.push((await getMovieOrder({ id })).status)
  expect(statuses.join(' ')).toBe(course)
  expect(await backend.control('assets')).toMatchObject({ balance: 10_000 - spentFen })
})

test('a phone number that was cleared is still clear after a look at another page', async () => {
  const { order, cover, uncover } = await openPage()
  // An empty number is a choice like any other. If the form took it for a missing one, it would
  // put the member's own number back on the next show.
  order.mobile = ''
  cover()
  uncover()
  await backend.settled()
  expect([order.offer.status, order.mobile]).toEqual(['ready', ''])
})
