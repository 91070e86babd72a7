import { expect, test } from 'vitest'
import { typeInto } from '#sandbox/hands'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { getMovieFilms } from '@/tamsel/api/movie'

const backend = useStandIn()
const open = await loadPages('/pages/movie/film')

test('a film lists the cinemas of the chosen day, and all of them again once the search is emptied', async () => {
  const film = (await getMovieFilms({ cityId: 5, coming: false })).at(-1)
  const { root, tap } = open(`/pages/movie/film?id=${film?.id}&cityId=5`)
  await backend.settled()
  expect(root.querySelector('h2')?.textContent).toBe(film?.name)

  const days = [...root.querySelectorAll('[role=tab]')].map(({ textContent }) => textContent?.trim() ?? '')
  await tap(days[1] ?? '')
  await typeInto(root, '搜索影院', '没有这家')
  for (const form of root.querySelectorAll('form')) form.requestSubmit()
  await backend.settled()
  await typeInto(root, '搜索影院', '')
  await backend.settled()
  const asked = (await backend.calls('/movie/cinemas')).map(({ query }) => query)
  const [first, second] = asked
  expect(first?.date).not.toBe(second?.date)
  expect(asked.slice(2)).toEqual([{ ...second, keyword: '没有这家' }, second])
})
