import { expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { getStorage, setStorage } from '@/kit/storage'
import * as router from '@/tamsel/router'
import { useWechatBind } from './use-wechat-bind'

const backend = useStandIn()

test('a refused code binds nothing, and another number starts without it', async () => {
  const restartOn = vi.spyOn(router, 'restartOn').mockResolvedValue()
  setStorage('wechat-bind-ticket', 'ticket')
  const { form, errors, checked, submit, changeMobile } = inPage(() => useWechatBind({ mobile: '13912345678' })).result
  form.isAgreed = true
  await backend.fail('/member/auth/wechat/check-mobile', { answer: { code: 0, data: { status: 'UNREGISTERED' } } })
  await submit()
  form.code = '654321'
  await backend.fail('/member/auth/wechat/complete', { answer: { code: 1_002_014_000, msg: '验证码不正确' } })
  await submit()
  expect([backend.toast(), getStorage('wechat-bind-ticket'), restartOn.mock.calls]).toEqual([
    '验证码不正确',
    'ticket',
    [],
  ])

  form.code = '65'
  await submit()
  expect(errors.value.code).toBe('请输入正确的短信验证码')
  changeMobile()
  expect([checked.value, form.code, errors.value.code]).toEqual([undefined, '', undefined])
})

test.each([
  ['with the state of our own sign-in', { state: 'mine' }, 0, undefined],
  ['with the state of another', { state: 'theirs' }, 0, '微信授权已失效，请重新授权'],
  ['without a state', {}, 0, undefined],
  ['long after a sign-in that was given up', {}, 3_600_000, '微信授权已失效，请重新授权'],
  ['while no sign-in is under way', { state: 'mine' }, undefined, '微信授权已失效，请重新授权'],
])('a ticket in the address %s', (_, query, age, words) => {
  if (age !== undefined)
    setStorage('wechat-authorization', { purpose: 'login', state: 'mine', begunAt: Date.now() - age })
  inPage(() => useWechatBind({ bindTicket: 'ticket', ...query }))
  expect(backend.toast()).toBe(words)
})

test.each([
  ['has run out', -1000, '微信授权已失效，请重新授权'],
  ['still holds', 60_000, undefined],
])('a ticket that %s, with %i ms left, says %s', (_, lifeMs, words) => {
  setStorage('wechat-bind-ticket', 'ticket')
  setStorage('wechat-bind-expire-at', Date.now() + lifeMs)
  inPage(() => useWechatBind({}))
  expect(backend.toast()).toBe(words)
})
