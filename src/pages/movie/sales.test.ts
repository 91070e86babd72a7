/*
 * Checks the minute at which a show goes off sale: 19:14 still sells, the stop time 19:15 does
 * not, and a config without orderEnabled sells nothing.
 */
import { expect, test } from 'vitest'
import { isShowOnSale } from './sales'

const OPEN = { enabled: true, orderEnabled: true }
const SHOW = { id: 1, startTime: '2026-03-01 19:30', stopSellTime: '2026-03-01 19:15' }

test.each([
  ['19:14', OPEN, true],
  ['19:15', OPEN, false],
  ['19:14', { enabled: true }, false],
])('at %s, with %j, the show of 19:30 is on sale: %s', (clock, config, isOnSale) => {
  expect(isShowOnSale(SHOW, config, Date.parse(`2026-03-01T${clock}+08:00`))).toBe(isOnSale)
})
