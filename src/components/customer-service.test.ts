import { beforeEach, expect, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { openUrl } from '@/kit/device'
import { openCustomerService } from './customer-service'

vi.mock('@/kit/device', async original => ({ ...(await original()), openUrl: vi.fn() }))

const CONFIG = '/member/config/get'
const backend = useStandIn()

beforeEach(() => {
  vi.mocked(openUrl).mockReset().mockResolvedValue(undefined)
})

test('the configured WeCom link opens in WeChat', async () => {
  await openCustomerService({})
  expect(openUrl).toHaveBeenCalledWith(expect.stringMatching(/^weixin:.*voltara-mall/))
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
  await expect.poll(backend.toast).toBe('无法打开微信，请稍后重试')
})
