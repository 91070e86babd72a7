import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { getMovieFilmDates } from '@/tamsel/api/movie'
import { formatMovieDateTime, movieDateList } from '../movie-time'
import { useProgramme } from './use-programme'

const backend = useStandIn()

// At noon in China there are shows to come on every day.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date().setUTCHours(4, 0) }))
afterEach(() => void vi.useRealTimers())

const FILM = { cityId: '5', filmId: '2001' }

test('the day that was chosen for a film holds at the cinema too; one without shows gives way to the first', async () => {
  const days = movieDateList(await getMovieFilmDates(FILM))
  const opened = []
  // The third day is on offer and stays. The day in 2020 is not, so the first one offered takes
  // its place.
  for (const date of [days[2], '2020-01-01']) {
    const { result: programme } = inPage(() => useProgramme({ ...FILM, id: '301', date }))
    await backend.settled()
    const [show] = programme.shows.data ?? []
    // The day is read from a loaded show as well, so a date that changed without its shows would
    // be noticed.
    opened.push([programme.date, formatMovieDateTime(show?.startTime).slice(0, 10)])
  }
  expect(opened).toEqual([days[2], days[0]].map(day => [day, day]))
})

test("the shows of one film do not stand for another's while its dates are missing", async () => {
  const { result: programme } = inPage(() => useProgramme({ ...FILM, id: '301' }))
  await backend.settled()
  await backend.fail('/movie/film-dates', { status: 0, times: 2 })
  programme.chooseFilm('2002')
  await backend.settled()
  // The shows of the former film are still at hand and "ready". It is `schedule` that must say
  // "failed", because the dates of the new film are missing.
  expect([programme.shows.status, programme.schedule.status]).toEqual(['ready', 'failed'])
})

test("the shows of one day do not stand under another's date while its own are missing", async () => {
  const { result: programme } = inPage(() => useProgramme({ ...FILM, id: '301' }))
  await backend.settled()
  await backend.fail('/movie/shows', { status: 0, times: 2 })
  programme.chooseDate(programme.dates.data?.[1] ?? '')
  // Looked at before the backend settles: the old rows have to go at the moment of the choice, not
  // when the answer comes.
  expect(programme.shows.data).toBeUndefined()
  await backend.settled()
  // The dates are still ready here, so `schedule` passes on the failure of the shows.
  expect([programme.shows.data, programme.schedule.status]).toEqual([undefined, 'failed'])
})
