/*
 * Checks that a member stays signed in when the refresh of an expired token runs into trouble on
 * its way. A read or write is refused, its refresh is delayed, lost or swallowed, and fake time is
 * advanced until the request layer has decided whether to send a second refresh. The tests count
 * the refreshes and look at the login that is left, since a refresh token serves once and a
 * needless second call could be refused.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { API_HOSTS } from '#sandbox/backend/core/hosts'
import { useStandIn } from '#sandbox/testing'
import { refreshRuntimeDomains, restoreStoredLine } from '@/tamsel/platform/runtime-config'
import { useModalStore } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import { request } from '.'

const backend = useStandIn()
const [FIRST] = API_HOSTS
const PRIVATE = '/member/user/get'
const ORDER = '/trade/order/create'
const REFRESH = '/member/auth/refresh-token'

/** The refresh is carried out at once, and heard of late. */
const LATE = { delayMs: 300 }

beforeEach(async () => {
  restoreStoredLine()
  // Done while the first base still answers, so every test starts there with the second in
  // reserve.
  await refreshRuntimeDomains()
  await backend.signIn()
  await useUserStore().getInfo()
  await backend.expireTokens()
  // Whoever silences a base at once still lets the read be refused there.
  await backend.fail(PRIVATE, { delayMs: 50 })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
})
afterEach(() => void vi.useRealTimers())

const refreshIsOut = () => vi.waitUntil(async () => (await backend.calls(REFRESH)).length, { interval: 1 })
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

/**
 * The backend has carried out the refresh before the base falls silent, so the old refresh token
 * is already used up when a second call goes out.
 */
async function fallSilentAfterIt() {
  await refreshIsOut()
  await backend.silenceHost(FIRST)
  await pass(4000)
}

/**
 * The other order: the base is silent first, so the refresh is recorded but gets no answer from
 * it.
 */
async function swallowIt() {
  await backend.silenceHost(FIRST)
  await refreshIsOut()
}

// The number is what each row turns on: a late answer alone justifies no second refresh while the
// base still answers a probe. Where a second does go out and one of the two is refused, the tokens
// of the other count.
test.each<[trouble: string, refreshes: number, fault: object | undefined, meanwhile?: () => Promise<unknown>]>([
  ['meets HTTP 502', 2, { status: 502 }],
  [
    'is late, while another base answers other calls',
    1,
    LATE,
    async () => {
      await refreshIsOut()
      await backend.fail('/product/category/list', { status: 502 })
      await request({ url: '/product/category/list' })
    },
  ],
  ['is late on a base that answers a probe', 1, LATE, () => pass(4000)],
  ['is late on a base that has fallen silent', 2, LATE, fallSilentAfterIt],
  ['is refused late, because a second was faster', 2, { ...LATE, answer: { code: 401 } }, fallSilentAfterIt],
  ['is swallowed by a silent base', 2, undefined, () => swallowIt().then(() => pass(4000))],
  [
    'is swallowed by a base that answers the first probe only',
    2,
    undefined,
    async () => {
      await swallowIt()
      await backend.setHostOnline(FIRST, true)
      await pass(2000)
      await backend.silenceHost(FIRST)
      await pass(6000)
    },
  ],
])('a member whose refresh %s stays signed in, after %i of them', async (_trouble, refreshes, fault, meanwhile) => {
  if (fault) await backend.fail(REFRESH, fault)
  const read = request({ url: PRIVATE })
  await meanwhile?.()

  expect(await read).toMatchObject({ data: { id: 10001 } })
  expect(await backend.calls(REFRESH)).toHaveLength(refreshes)
  expect(useUserStore().isLogin).toBe(true)
  expect(backend.toast()).toBeUndefined()
})

test('a refused write does not go back to a base that has fallen silent since', async () => {
  await backend.fail(REFRESH, LATE)
  const write = request({ url: ORDER, method: 'POST' })
  await fallSilentAfterIt()
  expect(await write).toMatchObject({ code: expect.any(Number) })
  // The repeat asks for the active base anew, so it follows the move to the second.
  expect((await backend.calls(ORDER)).map(({ host }) => host)).toEqual(API_HOSTS)
})

// The dropped answer held the new tokens and the old refresh token is spent, so only a new login
// helps.
test('a member whose new tokens are lost on their way is asked to sign in, not left with failures', async () => {
  await backend.fail(REFRESH, { ...LATE, drop: true })
  const read = request({ url: PRIVATE })
  await fallSilentAfterIt()
  await expect(read).rejects.toMatchObject({ code: 401 })
  expect([useUserStore().isLogin, useModalStore().auth]).toEqual([false, 'smsLogin'])
})
