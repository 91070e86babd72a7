import { expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { createMovieOrder, getMovieFilmDates, getMovieShows, type MovieSelection } from '@/tamsel/api/movie'
import { movieDateList } from '../movie-time'
import { useSeatChoice } from './use-seat-choice'

vi.mock('@/tamsel/router', async original => ({ ...(await original()), go: vi.fn() }))

const backend = useStandIn()

/** A hall in which the member has chosen two seats. */
async function chosenSeats() {
  await backend.signIn()
  const film = { cityId: '5', cinemaId: '301', filmId: '2001' }
  const date = movieDateList(await getMovieFilmDates(film))[2] ?? ''
  const [show] = await getMovieShows({ ...film, date })
  const key = { ...film, date, showId: String(show?.id) }
  const page = inPage(() => useSeatChoice(key))
  await backend.settled()
  page.result.recommend(2)
  const [first = '', second = ''] = page.result.seatIds
  return { ...page, hall: page.result, key, first, second }
}

const order = (selection: MovieSelection) =>
  createMovieOrder({ ...selection, mobile: '13800138000', requestId: 'other', expectedTotalFen: 5200 })

test('a seat that somebody else has taken is drawn as sold, and the other stays chosen', async () => {
  const { hall, key, first, second } = await chosenSeats()
  await order({ ...key, seatIds: [first] })
  await hall.confirmSeats()
  await backend.settled()
  expect(hall.message).toContain('已被选走')
  expect(hall.hall.data?.seats.find(({ id }) => id === first)?.status).toBe('SOLD')
  expect(hall.seatIds).toEqual([second])
})

test('back from the cashier, the seats that were ordered are no longer chosen', async () => {
  const { hall, key, first, second, cover, uncover } = await chosenSeats()
  cover()
  await order({ ...key, seatIds: [first] })
  uncover()
  await backend.settled()
  expect(hall.seatIds).toEqual([second])
})
