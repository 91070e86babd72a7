import { expect, onTestFinished, test, vi } from 'vitest'
import { typeInto } from '#sandbox/hands'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { getMovieFilms } from '@/tamsel/api/movie'
import * as router from '@/tamsel/router'
import { writeMovieDraft } from './selection'

const backend = useStandIn()
const open = await loadPages(
  backend,
  '/pages/movie/cinema',
  '/pages/movie/confirm',
  '/pages/movie/film',
  '/pages/movie/order-list',
)

test('a film leads to the cinemas of the chosen day, and to all of them again once the search is emptied', async () => {
  const film = (await getMovieFilms({ cityId: 5, coming: false })).at(-1)
  const { root, tap } = await open(`/pages/movie/film?id=${film?.id}&cityId=5`)
  expect(root.querySelector('h2')?.textContent).toBe(film?.name)

  const days = [...root.querySelectorAll('[role=tab]')].map(({ textContent }) => textContent?.trim() ?? '')
  // The first request was for the day chosen on opening; this tap causes the second, whose query
  // the later ones are compared with.
  await tap(days[1] ?? '')
  await typeInto(root, '搜索影院', '没有这家')
  for (const form of root.querySelectorAll('form')) form.requestSubmit()
  await backend.settled()
  await typeInto(root, '搜索影院', '')
  await backend.settled()
  const asked = (await backend.calls('/movie/cinemas')).map(({ query }) => query)
  const [first, second] = asked
  expect(first?.date).not.toBe(second?.date)
  // Exactly two requests may follow the change of day: one with the keyword, and one equal to the
  // second request, without a keyword, once the field is empty. No form is submitted for the
  // latter.
  expect(asked.slice(2)).toEqual([{ ...second, keyword: '没有这家' }, second])

  const go = vi.spyOn(router, 'go').mockImplementation(() => {})
  root.querySelector<HTMLElement>('.cinema-row')?.click()
  expect(go).toHaveBeenCalledWith(
    '/pages/movie/cinema',
    expect.objectContaining({ filmId: second?.filmId, date: second?.date }),
  )
})

test.each(['cinema?id=301&filmId=2001', 'film?id=2001'])(
  'the page of a %s that was left open sells no show that has begun, and offers no day that is over',
  async address => {
    // With Date alone faked, real timers keep running, so waiting for the backend still comes to
    // an end.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-01T12:00+08:00') })
    onTestFinished(() => void vi.useRealTimers())
    const { root, cover, uncover } = await open(`/pages/movie/${address}&cityId=5`)
    const firstDay = () => root.querySelector('[role=tab]')?.textContent?.trim()
    const offers = () => root.textContent?.match(/购票/g)?.length ?? 0
    // The clock is moved while the page is covered, so that it finds the new time on being shown
    // again.
    async function returnAt(time: string) {
      cover()
      vi.setSystemTime(new Date(time))
      uncover()
      await backend.settled()
    }
    const atNoon = offers()
    await returnAt('2026-03-01T23:59+08:00')
    // Late on 1 March the day itself is not over, so its tab stays, though none of its shows can
    // be bought.
    expect([firstDay(), offers()]).toEqual(['3月1日', 0])
    // Even when the dates cannot be read, the day that is over must leave the tabs.
    await backend.fail('/movie/film-dates', { answer: { code: 500 } })
    await returnAt('2026-03-02T12:00+08:00')
    expect(firstDay()).toBe('3月2日')
    await returnAt('2026-03-03T12:00+08:00')
    expect([firstDay(), offers()]).toEqual(['3月3日', atNoon])
  },
)

test('the order that was tapped is the one that opens', async () => {
  const go = vi.spyOn(router, 'go').mockImplementation(() => {})
  await backend.signIn()
  const { root } = await open('/pages/movie/order-list')
  const second = root.querySelectorAll<HTMLElement>('.order-card')[1]
  second?.click()
  // The id passed to the router must be the one printed on the tapped card; Object() turns a
  // missing query into an empty object, so the check fails with a message and not with a
  // TypeError.
  const [path, query] = go.mock.lastCall ?? []
  expect(path).toBe('/pages/movie/order-detail')
  expect(second?.textContent).toContain(`订单 ${Object(query).id}`)
})

test('the sum to pay is that of all seats', async () => {
  await backend.signIn()
  const [seat, show] = [{ id: 1, name: '5排6座', priceFen: 5200 }, { id: 9 }]
  // Two seats at 5200 fen make 10400 fen, shown as ¥104.00.
  const quote = { show, seats: [seat, { ...seat, id: 2 }], totalFen: 10_400 }
  const selection = {
    cityId: '5',
    cinemaId: '301',
    filmId: '2001',
    date: '2026-03-01',
    showId: '9',
    seatIds: ['1', '2'],
  }
  // The owner is the member who has just signed in; ownedMovieDraft gives null for a draft of
  // anybody else.
  writeMovieDraft({ ownerId: '10001', requestId: 'first', selection, quote })
  // The answer set here has code 0 and carries the same quote as the draft, so both sources agree
  // on the sum.
  await backend.fail('/movie/order/quote', { answer: { code: 0, data: quote } })
  const { root } = await open('/pages/movie/confirm')
  expect(root.textContent).toMatch(/合计 2张¥104\.00.*实付金额 ¥104\.00/)
})
