import { expect, it } from 'vitest'
import { isVersionNotice } from './version'

it.each([
  [{ title: '今晚热更新，无需重装' }, true],
  [{ title: '客服电话更新' }, false],
  [{}, false],
  [null, false],
])('%j is a version notice: %s', (notice, expected) => {
  expect(isVersionNotice(notice)).toBe(expected)
})
