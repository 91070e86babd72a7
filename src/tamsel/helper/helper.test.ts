import { expect, test } from 'vitest'
import { formatDateText, ledgerTimeText, readTime, timeFormat, timeFrom } from './date'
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
  ['16,1', 1610, 1610],
  [' 0.29 ', 29, 29],
  ['5.', 500, 500],
  ['.5', 50, 50],
  ['0', 0, 0],
  ['1.005', undefined, 101],
  ['0.004', undefined, 0],
  ...['', '.', '-1', '1e3', '1,000', '1,234.5', '1.2.3', '9'.repeat(15)].map((text): [string, undefined, undefined] => [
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

const MOMENT = new Date(2026, 0, 2, 8, 5, 9)

test.each([
  ['a date', MOMENT],
  ['milliseconds', +MOMENT],
  ['milliseconds in a text', ` ${+MOMENT} `],
  ['seconds', +MOMENT / 1000],
  ['seconds in a text', String(+MOMENT / 1000)],
  ['seconds with a fraction', +MOMENT / 1000 + 0.25],
  ['a list', [2026, 1, 2, 8, 5, 9]],
  ['a local text', '2026-01-02 08:05:09'],
  ['a local text with a "T" and nanoseconds', '2026-01-02T08:05:09.123456789'],
  ['a text with a zone', MOMENT.toISOString()],
])('a time may come as %s', (_, time) => expect(formatDateText(time)).toBe('2026-01-02 08:05:09'))

test.each(['2026-01-02T08:05:09+0800', '2026-01-02 08:05:09.000000+08:00', '2026-01-02 00:05:09Z'])(
  '%s keeps its zone',
  text => expect(readTime(text)).toBe(Date.UTC(2026, 0, 2, 0, 5, 9)),
)

test.each([null, '', 0, '0', 'soon', [], [2026], 1e20, Number.NaN])('%j is no time', value =>
  expect(timeFormat(value)).toBe(''),
)

test('ids are the same across number and text, but never when missing', () => {
  expect([sameId(7, '7'), sameId(undefined, undefined), sameId('', '')]).toEqual([true, false, false])
})

test.each([
  [Date.UTC(2026, 2, 4, 16, 5, 9), '2026-03-05 00:05:09'],
  ['2026-03-04T16:05:09Z', '2026-03-05 00:05:09'],
  ['2026-03-05 00:05:09', '2026-03-05 00:05:09'],
  [[2026, 3, 5, 0, 5, 9], '2026-03-05 00:05:09'],
  [undefined, ''],
])("a ledger's %o stands under China's day, on a phone of any zone", (time, text) =>
  expect(ledgerTimeText(time)).toBe(text),
)
