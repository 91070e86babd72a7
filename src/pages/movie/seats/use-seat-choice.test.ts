import { beforeEach, expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import {
  createMovieOrder,
  getMovieFilmDates,
  getMovieSeatMap,
  getMovieShows,
  type MovieSelection,
} from '@/tamsel/api/movie'
import { useTicketOrder } from '../confirm/use-ticket-order'
import { movieDateList } from '../movie-time'
import { openMoviePage } from '../navigation'
import { readMovieDraft } from '../selection'
import { useSeatChoice } from './use-seat-choice'

// In both modules just the function that leads to another page is mocked; the rest stays real.
vi.mock('@/tamsel/router', async original => ({ ...(await original()), redirect: vi.fn() }))
vi.mock('../navigation', async original => ({ ...(await original()), openMoviePage: vi.fn() }))

const backend = useStandIn()

/** The seat map of a show two days ahead, with the two best seats chosen. */
async function openHall() {
  const film = { cityId: '5', cinemaId: '301', filmId: '2001' }
  const date = movieDateList(await getMovieFilmDates(film))[2] ?? ''
  const [show] = await getMovieShows({ ...film, date })
  const key = { ...film, date, showId: String(show?.id) }
  const page = inPage(() => useSeatChoice(key))
  // The hall must have been read before seats can be recommended from it.
  await backend.settled()
  page.result.recommend(2)
  return { ...page, key, choice: page.result }
}

/**
 * The expected total is fixed at 5200 fen, so the selection passed in should hold a single seat.
 */
const orderElsewhere = (selection: MovieSelection) =>
  createMovieOrder({ ...selection, mobile: '13800138000', requestId: 'other', expectedTotalFen: 5200 })

beforeEach(async () => {
  // Calls are counted by the tests below, so those of an earlier test must be forgotten.
  vi.mocked(openMoviePage).mockClear()
  await backend.signIn()
})

test('a tap on a seat while the choice is being confirmed changes neither the screen nor the order', async () => {
  const { choice } = await openHall()
  const before = choice.seatIds
  const confirmation = choice.confirmSeats()
  // The confirmation is still pending here, so these taps fall into the time in which toggle
  // ignores them.
  for (const seat of choice.selected) choice.toggle(seat)
  await confirmation
  expect(choice.seatIds).toEqual(before)
  expect(readMovieDraft()).toMatchObject({ ownerId: '10001', selection: { seatIds: before } })
  expect(openMoviePage).toHaveBeenCalledExactlyOnceWith('confirm')
})

test('a seat that somebody else has taken is said and drawn as sold, and the other stays chosen', async () => {
  const { choice, key } = await openHall()
  const [first = '', second] = choice.seatIds
  // Our map was read before this order, so it still shows the seat as free when the choice is
  // confirmed.
  await orderElsewhere({ ...key, seatIds: [first] })
  await choice.confirmSeats()
  // confirmSeats starts the new reading of the hall without waiting for it; the sold seat shows up
  // only after that.
  await backend.settled()
  // The refusal's own message survives the reload because it already names the lost seat, and no
  // draft is written.
  expect([choice.message, readMovieDraft()]).toEqual([expect.stringContaining('已被选走'), ''])
  expect(choice.hall.data?.seats.find(({ id }) => id === first)?.status).toBe('SOLD')
  expect(choice.seatIds).toEqual([second])

  await choice.confirmSeats()
  expect(readMovieDraft()).toMatchObject({ selection: { seatIds: [second] } })
})

test('back on the page, seats that can no longer be had are named and no longer chosen', async () => {
  const { choice, key, cover, uncover } = await openHall()
  const [first = '', second] = choice.seatIds
  const name = choice.selected[0]?.name
  // 99 is above the limit, so this leaves the seats alone and puts up a message that does not name
  // the lost seat. The notice on return must replace it.
  choice.recommend(99)
  cover()
  await orderElsewhere({ ...key, seatIds: [first] })
  uncover()
  await backend.settled()
  expect([choice.seatIds, choice.message]).toEqual([[second], `${name}已不可选，请核对所选座位`])
})

test.each(['still holds its seats', 'has lapsed, and one seat is taken'])(
  'back from an order that %s, only what others have taken is named',
  async state => {
    const { choice, key, cover, uncover } = await openHall()
    const [first = '', second] = choice.seatIds
    const name = choice.selected[0]?.name
    await choice.confirmSeats()
    cover()
    // The order is made on a second page while the seat page stays alive beneath it, where it
    // hears SEATS_ORDERED.
    const { result: order, close } = inPage(useTicketOrder)
    await backend.settled()
    order.agreed = true
    await order.submitMovieOrder()
    close()
    if (state.startsWith('has lapsed')) {
      // After sixteen minutes the unpaid order no longer holds its seats, so somebody else can
      // take the first one.
      await backend.stepTime(16 * 60_000)
      await orderElsewhere({ ...key, seatIds: [first] })
    }
    uncover()
    await backend.settled()
    // While the order holds both seats, they leave the choice without a word. Once it has lapsed,
    // the second is free again and stays chosen, and the first is named as lost.
    const left = state.startsWith('has lapsed') ? [[second], `${name}已不可选，请核对所选座位`] : [[], '']
    expect([order.error, choice.seatIds, choice.message]).toEqual(['', ...left])
  },
)

test('whoever has left the page before the price came is led nowhere', async () => {
  const { choice, cover } = await openHall()
  const confirmation = choice.confirmSeats()
  // The page is covered while the quote is still on its way, so confirmSeats ends before it writes
  // a draft or navigates.
  cover()
  await confirmation
  expect(readMovieDraft()).toBe('')
  expect(openMoviePage).not.toHaveBeenCalled()
})

test('a price that did not come can be asked for again', async () => {
  const { choice } = await openHall()
  // Status 0 plays a lost connection. It spoils one request, so the second confirmation gets its
  // price.
  await backend.fail('/movie/order/quote', { status: 0 })
  await choice.confirmSeats()
  expect([choice.message, choice.seatIds.length]).toEqual(['请检查网络后重试', 2])
  await choice.confirmSeats()
  expect([choice.message, vi.mocked(openMoviePage).mock.calls]).toEqual(['', [['confirm']]])
})

test('other seats of the same show are another order', async () => {
  const { choice } = await openHall()
  // Had both drafts the same request id, the order for three seats could pass for a repeat of the
  // one for two.
  const requestIds = new Set<unknown>()
  for (const count of [2, 3]) {
    choice.recommend(count)
    await choice.confirmSeats()
    requestIds.add((readMovieDraft() || undefined)?.requestId)
  }
  expect(requestIds.size).toBe(2)
})

test('a hall that sells fewer seats an order lets no more be chosen', async () => {
  const { choice, key } = await openHall()
  // The real map is read first and copied into the answer, so the new hall differs from it in
  // maxSeats alone.
  await backend.fail('/movie/seat-map', { answer: { code: 0, data: { ...(await getMovieSeatMap(key)), maxSeats: 2 } } })
  await choice.hall.reload()
  choice.recommend(3)
  // Three is now above the limit: the recommendation finds no block and the two seats chosen
  // before remain.
  expect([choice.seatIds.length, choice.message]).toEqual([2, '暂时没有连续的3人座位'])
})
