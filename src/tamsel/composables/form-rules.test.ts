import { expect, it } from 'vitest'
import { passwordRule } from './form-rules'

const WEAK = '需包含字母和数字,长度在6-12之间'

// What is accepted here has to fit into the login page's field.
it.each([
  ['', '请输入密码'],
  ['abc123', undefined],
  ['abcdef', WEAK],
  ['123456', WEAK],
  ['abc12', WEAK],
  ['abc 123', WEAK],
  ['!abc123', WEAK],
  ['abcdefghij012345', undefined],
  ['abcdefghij0123456', WEAK],
  ['abc!?.', undefined],
  [`a${'!'.repeat(12)}`, undefined],
  [`a${'!'.repeat(13)}`, WEAK],
])('the new password %j gives %s', (password, message) => {
  expect(passwordRule.map(rule => rule(password)).find(Boolean)).toBe(message)
})
