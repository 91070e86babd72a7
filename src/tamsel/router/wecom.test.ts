import { afterEach, beforeEach, expect, test, vi } from 'vitest'

beforeEach(() => vi.resetModules())
afterEach(() => vi.unstubAllEnvs())

test.each([
  ['https://wecom.voltara.example/kfid/', true],
  // An operator without such chats.
  ['', false],
])('with the prefix "%s" a link of WeCom is a chat: %s; others never are', async (prefix, isChat) => {
  vi.stubEnv('VITE_WECOM_SERVICE_PREFIX', prefix)
  const { isWecomServiceLink } = await import('./wecom')
  expect(isWecomServiceLink('https://wecom.voltara.example/kfid/mall')).toBe(isChat)
  expect(isWecomServiceLink('https://shop.example/')).toBe(false)
})
