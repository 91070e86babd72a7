import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { API_HOSTS } from '#sandbox/backend/core/hosts'
import { useStandIn } from '#sandbox/testing'
import { refreshRuntimeDomains, restoreStoredLine } from '@/tamsel/platform/runtime-config'
import { useUserStore } from '@/tamsel/stores/user'
import { request } from '.'

const backend = useStandIn()
const [FIRST] = API_HOSTS
const PRIVATE = '/member/user/get'
const REFRESH = '/member/auth/refresh-token'

const refreshIsOut = () => vi.waitUntil(async () => (await backend.calls(REFRESH)).length, { interval: 1 })

beforeEach(async () => {
  restoreStoredLine()
  await refreshRuntimeDomains()
  await backend.signIn()
  await useUserStore().getInfo()
  await backend.expireTokens()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
})
afterEach(() => void vi.useRealTimers())

/** The first base takes the refresh, and then falls silent for whoever looks. */
async function fallSilent() {
  await refreshIsOut()
  await backend.silenceHost(FIRST)
  await vi.advanceTimersByTimeAsync(4000)
}

const LATE = { delayMs: 300 }

/** A refresh token serves once, so a refresh that is under way may hold the only tokens there will be. */
test.each([
  {
    name: 'is late, while another base answers',
    fault: LATE,
    async meanwhile() {
      await refreshIsOut()
      await backend.fail('/product/category/list', { status: 502 })
      await request({ url: '/product/category/list' })
    },
    refreshes: 1,
  },
  {
    name: 'is late on a base that answers a probe',
    fault: LATE,
    meanwhile: () => vi.advanceTimersByTimeAsync(4000),
    refreshes: 1,
  },
  { name: 'is late on a base that has fallen silent', fault: LATE, meanwhile: fallSilent, refreshes: 2 },
  {
    name: 'never reached its silent base',
    async meanwhile() {
      await backend.silenceHost(FIRST)
      await vi.advanceTimersByTimeAsync(4000)
    },
    refreshes: 2,
  },
  {
    name: 'is refused late, because the second was faster',
    fault: { ...LATE, answer: { code: 401 } },
    meanwhile: fallSilent,
    refreshes: 2,
  },
  { name: 'meets HTTP 502 on one base', fault: { status: 502 }, refreshes: 2 },
])('a member whose refresh $name stays signed in', async ({ fault, meanwhile, refreshes }) => {
  if (fault) await backend.fail(REFRESH, fault)
  const read = request({ url: PRIVATE })
  await meanwhile?.()

  expect(await read).toMatchObject({ data: { id: 10001 } })
  expect(await backend.calls(REFRESH)).toHaveLength(refreshes)
  expect(useUserStore().isLogin).toBe(true)
  expect(backend.toast()).toBeUndefined()
})
