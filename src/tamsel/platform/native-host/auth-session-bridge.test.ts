import { afterEach, expect, test, vi } from 'vitest'
import { cachedHostAuthSession, requestHostAuthSession } from './auth-session-bridge'

afterEach(() => vi.unstubAllGlobals())

test.each([
  [
    { data: 'ok', token: 't', expiresTime: 0, user: { tid: 7 } },
    { token: 't', expiresTime: 0, userInfo: { tid: 7 }, tenantId: '7' },
  ],
  [{ data: { accessToken: 't', state: 'anonymous' } }, null],
])('the host answers %j', (answer, session) => {
  vi.stubGlobal('VoltaraRuntime', { sendEvent: (_: string, __: object, reply: (to: object) => void) => reply(answer) })
  const heard: unknown[] = []
  expect(requestHostAuthSession(given => heard.push(given))).toBe(true)
  expect([heard, cachedHostAuthSession]).toEqual([[session], session])
})

test('outside the host nothing is asked', () => {
  vi.stubGlobal('VoltaraRuntime', undefined)
  expect(requestHostAuthSession()).toBe(false)
})
