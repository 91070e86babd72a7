import { expect, it } from 'vitest'
import { resolveRichtextTitle } from './title'

it.each([
  [undefined, 'Privacy-Policy', '隐私政策'],
  ['隐私政策', 'user-agreement', '用户协议'],
  [' 《 隐私协议》', undefined, '隐私政策'],
  [encodeURIComponent('《用户协议》'), '', '用户协议'],
  ['满100%赠', 'constructor', '满100%赠'],
  [undefined, undefined, ''],
])('the title %j with the type %j is %j', (title, type, resolved) => {
  expect(resolveRichtextTitle(title, type)).toBe(resolved)
})
