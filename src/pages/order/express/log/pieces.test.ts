import { expect, test } from 'vitest'
import { splitNumbers } from './pieces'

/** A mobile number in brackets, another number in braces, and a bar between pieces. */
const marked = (content: string) =>
  splitNumbers(content)
    .map(({ text, isNumber, isPhone }) => (isPhone ? `[${text}]` : isNumber ? `{${text}}` : text))
    .join('|')

test.each([
  ['请联系13800000066，谢谢', '请|联|系|[13800000066]|，|谢|谢'],
  ['12号柜，码8841', '{12}|号|柜|，|码|{8841}'],
  ['13800000066或15900000077', '[13800000066]|或|[15900000077]'],
  ['单20417 13800000066柜3', '单|2|0|4|1|7| |[13800000066]|柜|{3}'],
  ['138000000661', '[13800000066]|{1}'],
  ['', ''],
])('%s', (content, pieces) => {
  expect(marked(content)).toBe(pieces)
})
