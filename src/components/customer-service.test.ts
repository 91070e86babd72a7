/*
 * Checks which way customer service opens on each platform, where the link is taken from, and what
 * the user is told when there is none or it does not open. The backend and the phone are
 * simulated, and `openUrl` is a mock, so the tests see the address without leaving the page.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { openUrl } from '@/kit/device'
import { openCustomerService } from './customer-service'

// Only `openUrl` is replaced; the rest of the module stays real.
vi.mock('@/kit/device', async original => ({ ...(await original()), openUrl: vi.fn() }))

const CONFIG = '/member/config/get'
const backend = useStandIn()
const phone = useSimulatedPhone()

beforeEach(() => {
  // The reset also removes a rejection set by an earlier test. A promise must be given again,
  // since the code calls `.catch` on the result.
  vi.mocked(openUrl).mockReset().mockResolvedValue(undefined)
})

test.each([
  ['App', /^weixin:.*voltara-mall/],
  ['H5', /^https:.*voltara-mall$/],
])('on %s the configured WeCom link opens as %s', async (platform, address) => {
  phone.set('platform', platform)
  await openCustomerService({})
  expect(openUrl).toHaveBeenCalledWith(expect.stringMatching(address))
})

test("the WeChat mini program opens the platform's own chat instead", async () => {
  phone.set('platform', 'WechatMiniProgram')
  phone.script('openContact', { silent: true })
  await openCustomerService({ url: 'https://a.example' })
  expect([phone.calls('openContact').length, vi.mocked(openUrl).mock.calls]).toEqual([1, []])
})

test('the recharge link is found in `result` too', async () => {
  await backend.fail(CONFIG, {
    answer: { code: 0, result: { kefu: 'https://a.example', rechargeKefu: 'https://b.example' } },
  })
  await openCustomerService({ type: 'recharge' })
  expect(openUrl).toHaveBeenCalledWith('https://b.example')
})

test.each([{ status: 0 }, { answer: { code: 0, data: {} } }])('no link comes of %j', async fault => {
  await backend.fail(CONFIG, fault)
  await openCustomerService({})
  expect(backend.toast()).toBe('客服暂未配置')
})

test.each([undefined, 'https://a.example'])('a link that does not open is told (%s)', async url => {
  vi.mocked(openUrl).mockRejectedValue(new Error('no app'))
  await openCustomerService({ url })
  // Polled, because opening is not awaited and the message can come after the call has returned.
  await expect.poll(backend.toast).toBe('无法打开微信，请稍后重试')
})
