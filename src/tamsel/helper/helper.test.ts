import { expect, test } from 'vitest'
import { timeFormat } from './date'
import { sameId } from './id'
import { fenToYuan } from './money'

test.each([
  [1990, '19.90'],
  [5, '0.05'],
  [-105, '-1.05'],
  ['900719925474099', '9007199254740.99'],
  [undefined, '0.00'],
])('%s fen are %s yuan', (fen, yuan) => expect(fenToYuan(fen)).toBe(yuan))

test('a time may come as a date, a text, milliseconds or seconds', () => {
  const date = new Date(2026, 2, 4, 15, 6, 7)
  const texts = [date, '2026-03-04 15:06:07', +date, String(+date / 1000)].map(time =>
    timeFormat(time, 'yyyy.mm.dd hh:MM:ss'),
  )
  expect(new Set(texts)).toEqual(new Set(['2026.03.04 15:06:07']))
  expect([null, 'soon'].map(time => timeFormat(time))).toEqual(['', ''])
})

test('ids are the same across number and text, but never when missing', () => {
  expect([sameId(7, '7'), sameId(undefined, undefined), sameId('', '')]).toEqual([true, false, false])
})
