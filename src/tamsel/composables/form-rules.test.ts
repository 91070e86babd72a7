import { expect, it } from 'vitest'
import { passwordRule } from './form-rules'

const WEAK = '需包含字母和数字,长度在6-12之间'

it.each([
  ['', '请输入密码'],
  ['abc123', undefined],
  ['abcdef', WEAK],
  ['123456', WEAK],
  ['abc12', WEAK],
  ['abc 123', WEAK],
  ['!abc123', WEAK],
  ['abcdefghij0123456789', undefined],
  ['abc!?.', undefined],
  [`a${'!'.repeat(12)}`, undefined],
  [`a${'!'.repeat(13)}`, WEAK],
])('the password %j gives %s', (password, message) => {
  expect(passwordRule.map(rule => rule(password)).find(Boolean)).toBe(message)
})
