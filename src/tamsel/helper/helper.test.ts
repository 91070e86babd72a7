import { expect, test } from 'vitest'
import { timeFormat, timeFrom } from './date'
import { sameId } from './id'
import { fenToYuan, yuanToFen } from './money'

test.each([
  [1990, '19.90'],
  [5, '0.05'],
  [-105, '-1.05'],
  ['900719925474099', '9007199254740.99'],
  [undefined, '0.00'],
])('%s fen are %s yuan', (fen, yuan) => expect(fenToYuan(fen)).toBe(yuan))

test.each<[string, number?, number?]>([
  ['16.1', 1610, 1610],
  [' 0.29 ', 29, 29],
  ['5.', 500, 500],
  ['.5', 50, 50],
  ['0', 0, 0],
  ['1.005', undefined, 101],
  ['0.004', undefined, 0],
  ...['', '.', '-1', '1e3', '1,000', '1.2.3', '9'.repeat(15)].map((text): [string, undefined, undefined] => [
    text,
    undefined,
    undefined,
  ]),
])('"%s" typed in yuan is %s fen, and %s when rounded', (text, fen, rounded) => {
  expect([yuanToFen(text), yuanToFen(text, { round: true })]).toEqual([fen, rounded])
})

test.each([
  ['2026-03-04 12:05:00', '刚刚'],
  ['2026-03-04 11:59:01', '刚刚'],
  ['2026-03-04 11:00:01', '59分钟前'],
  ['2026-03-03 12:00:01', '23小时前'],
  ['2026-02-05 11:00:00', '27天前'],
  ['2025-03-05 12:00:00', '11个月前'],
  ['2024-03-04 12:00:00', '2年前'],
  ['soon', ''],
])('at noon of 4 March 2026, %s reads "%s"', (time, text) => {
  expect(timeFrom(time, new Date(2026, 2, 4, 12).getTime())).toBe(text)
})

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
