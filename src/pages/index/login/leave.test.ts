/*
 * Checks where the login page leads, with a login and without one. Each query of the first table
 * goes through returnTargetOf, and the one target it gives is handed to both landing functions, so
 * the two outcomes belong to the same address. The second table is about the AI studio's own
 * target, which counts just when the main target yields no page and no module.
 */
import { expect, it } from 'vitest'
import { landingAfterLogin, landingWithoutLogin, returnTargetOf } from './leave'

const HOME = '/pages/index/index'
const USER = '/pages/index/user'
const MOVIE = '/pages/movie/order-detail?id=7'

// A goods address is good for giving up but not for a login: the third row starts on the home page
// after a login, and on the goods page without its id otherwise. It also shows `from` winning over
// `loginFrom`.
it.each([
  [{}, { page: HOME }, USER],
  [{ loginFrom: 'cart' }, { page: HOME }, '/pages/index/cart'],
  [{ from: '/pages/goods/index?id=643', loginFrom: 'cart' }, { page: HOME }, '/pages/goods/index'],
  [{ from: '/pages/recharge/index', type: '2' }, { page: '/pages/recharge/index?type=2' }, '/pages/recharge/index'],
  [{ from: '/pages/recharge/index', type: '3' }, { page: '/pages/recharge/index' }, '/pages/recharge/index'],
  [{ from: MOVIE, type: '2' }, { page: MOVIE }, MOVIE],
  [{ from: 'module%3Alive' }, { page: HOME, module: 'module:live' }, HOME],
  [{ from: '/pages/../secret' }, { page: HOME }, USER],
  [{ from: 'https://evil.example/pages/index/cart' }, { page: HOME }, USER],
  [{ from: '/pages/index/login' }, { page: HOME }, USER],
])('opened with %j, a login leads to %j and giving up to %s', (query, afterLogin, withoutLogin) => {
  const target = returnTargetOf(query)
  expect(landingAfterLogin(target)).toEqual(afterLogin)
  expect(landingWithoutLogin(target)).toBe(withoutLogin)
})

it.each([
  ['', '/pages/ai-create/index?feature=video&x=%26', '/pages/ai-create/index?feature=video&x=%26'],
  ['/pages/index/cart', '/pages/ai/index', '/pages/ai/index'],
  [MOVIE, '/pages/ai/index', MOVIE],
  ['', '/pages/nowhere/index', HOME],
  ['', '/pages/index/login', HOME],
  ['', '/pages/pay/index?id=7', HOME],
])('with the target %j and %j of the AI studio, a login leads to %s', (target, studioTarget, page) => {
  expect(landingAfterLogin(target, studioTarget)).toEqual({ page })
})
