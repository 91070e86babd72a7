import { expect, it } from 'vitest'
import { alipayCertifyLink } from './alipay'
import { interpretLivenessResult } from './liveness'
import { normalizeRealnameStatus } from './status'

it.each([
  [{ isAuthenticated: true }, true],
  [{ alreadyAuthenticated: true }, true],
  [{ status: ' Authenticated ' }, true],
  [{ isAuthenticated: 'true', alreadyAuthenticated: 1, status: 'UNAUTHENTICATED' }, false],
  [null, false],
])('reads %j as verified: %s', (data, authenticated) => {
  expect(normalizeRealnameStatus(data).authenticated).toBe(authenticated)
})

it.each([
  ['1000', '', undefined],
  [2006, 'Z1019', undefined],
  [1003, 'Z1019', '请开启相机权限后重试'],
  [1003, 'Z9999', '你已取消实名认证'],
  [1001, '', '认证组件异常，请重试'],
  [undefined, 'constructor', '认证组件异常，请重试'],
])('after the face check %j with %j says %j', (code, subCode, text) => {
  expect(interpretLivenessResult(code, subCode)).toBe(text)
})

it.each([
  'https://verify.voltara.example',
  'https://identity.voltara.example#top',
  'HTTPS://a-1.B.Verify.voltara.example:443/check?id=1&next=%2F',
])('opens %s in Alipay', url => {
  expect(alipayCertifyLink(` ${url} `)).toBe(
    `alipays://platformapi/startapp?appId=20000067&url=${encodeURIComponent(url)}`,
  )
})

it.each([
  'http://verify.voltara.example/',
  'https://user@verify.voltara.example/',
  'https://verify.voltara.example:443@evil.example/',
  'https://verify.voltara.example:8443/',
  'https://verify.voltara.example.evil.example/',
  'https://myverify.voltara.example/',
  'https://-a.verify.voltara.example/',
  'https://.verify.voltara.example/',
  'https://verify.voltara.example/a b',
  'https://verify.voltara.example/a\nb',
  'https://verify.voltara.example/\\evil.example',
  undefined,
])('refuses to open %j', url => {
  expect(alipayCertifyLink(url)).toBe('')
})
