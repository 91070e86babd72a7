/*
 * Reads one raw price both as text and as a number: null and the empty text show a dash yet count
 * as 0 fen.
 */
import { expect, test } from 'vitest'
import { movieFenText, priceFenOf } from './prices'

test.each([
  [1234, '12.34', 1234],
  ['1234', '12.34', 1234],
  [null, '—', 0],
  ['', '—', 0],
  [undefined, '—', null],
  [-1, '—', null],
  [12.5, '—', null],
])('%j reads %s and is the price %s', (priceFen, text, price) => {
  expect([movieFenText(priceFen), priceFenOf({ priceFen })]).toEqual([text, price])
})
