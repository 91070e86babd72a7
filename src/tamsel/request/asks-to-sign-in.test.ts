// A session can end at any call. Only what the member has asked for opens the login popup over what they are doing.
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { getAddressList } from '@/tamsel/api/member/address'
import { getUserInfo } from '@/tamsel/api/member/user'
import { useLoad } from '@/tamsel/composables/use-load'
import { usePoll } from '@/tamsel/composables/use-poll'
import { type AuthScreen, closeAuthModal, showAuthModal, useModalStore } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import { answerOf, quietly, unwrap } from '.'

const backend = useStandIn()

const popup = () => useModalStore().auth
const ask = () => answerOf(getUserInfo())

beforeEach(async () => {
  await backend.signIn()
  await backend.expireTokens(true)
})
afterEach(() => void vi.useRealTimers())

test.each<[string, AuthScreen | '', () => unknown]>([
  ['a tap', 'smsLogin', ask],
  ['a call in the background', '', () => quietly(ask)],
  ['a tap that waits for the same renewal', 'smsLogin', () => Promise.all([quietly(ask), ask()])],
  ['a tap after a call in the background', 'smsLogin', async () => [await quietly(ask), await ask()]],
])('a session that ends by %s leaves the popup on "%s"', async (_, screen, call) => {
  await call()
  expect([popup(), useUserStore().isLogin]).toEqual([screen, false])
})

test.each<[AuthScreen, AuthScreen]>([
  ['accountLogin', 'accountLogin'],
  ['resetPassword', 'resetPassword'],
  ['changePassword', 'smsLogin'],
])('a popup that stands on "%s" is asked to sign in on "%s"', async (open, asked) => {
  showAuthModal(open)
  await ask()
  expect(popup()).toBe(asked)
})

test('whoever has closed the popup is not asked again at every return, but by their next tap', async () => {
  const { result: book, ...page } = inPage(() => useLoad(() => unwrap(getAddressList()), { member: true }))
  await backend.settled()
  expect(popup()).toBe('smsLogin')
  closeAuthModal()
  page.cover()
  page.uncover()
  await backend.settled()
  expect(popup()).toBe('')
  await book.reload()
  expect(popup()).toBe('smsLogin')
})

test('a poll asks nobody, rests without a member, and goes on for the next one', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  inPage(() => usePoll(getUserInfo, { everyMs: 1000 }))
  const callsWithin = async (ms: number) => {
    const before = (await backend.calls('/member/user/get')).length
    await vi.advanceTimersByTimeAsync(ms)
    return (await backend.calls('/member/user/get')).length - before
  }
  expect([await callsWithin(5000), popup(), useUserStore().isLogin]).toEqual([1, '', false])
  await backend.signIn()
  expect(await callsWithin(1100)).toBe(1)
})
