import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { saveSelectedCity } from '../cities'
import { useMovieHome } from './use-movie-home'

const backend = useStandIn()

test('a search for a cinema that is deleted by hand brings all of them back', async () => {
  saveSelectedCity({ id: 5, name: '杭州' }, 'manual')
  const home = inPage(useMovieHome).result
  await home.chooseMode('cinemas')
  const all = home.count

  home.keyword = '没有这家'
  await home.restart()
  expect(home.emptyText).toBe('没有找到相关结果，换个关键词试试')
  home.keyword = ''
  await backend.settled()
  expect([home.count, all > 0]).toEqual([all, true])
})

test('neither another city nor what is still to come shows the films that were on screen', async () => {
  saveSelectedCity({ id: 5, name: '杭州' }, 'manual')
  const { result: home, cover, uncover } = inPage(useMovieHome)
  await backend.settled()
  const names = () => home.films.map(({ name }) => name)
  const showing = names()
  await home.chooseComing(true)
  expect(names()).not.toEqual([])
  expect(names().filter(name => showing.includes(name))).toEqual([])
  cover()
  saveSelectedCity({ id: 1, name: '北京' }, 'manual')
  uncover()
  expect([home.city?.name, names()]).toEqual(['北京', []])
})

test('the films stay on a return that gets no answer', async () => {
  saveSelectedCity({ id: 5, name: '杭州' }, 'manual')
  const { result: home, cover, uncover } = inPage(useMovieHome)
  await backend.settled()
  const { count } = home
  await backend.fail('/movie/films', { status: 500, times: 9 })
  cover()
  uncover()
  await backend.settled()
  expect([home.count, home.error]).toEqual([count, ''])
})
