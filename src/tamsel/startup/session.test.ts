import { expect, onTestFinished, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { login } from '@/tamsel/api/member/auth'
import { succeeds } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'

const backend = useStandIn()

test.each([
  ['full', ['setItem']],
  ['blocked', ['getItem', 'setItem', 'removeItem']],
] as const)('whoever signs in while the storage is %s is told why it fails', async (_state, failing) => {
  for (const method of failing) {
    const call = vi.spyOn(Storage.prototype, method).mockImplementation(() => {
      throw new DOMException('refused', 'QuotaExceededError')
    })
    onTestFinished(() => call.mockRestore())
  }
  expect(await succeeds(login({ mobile: '13800138000', password: 'voltara123' }))).toBe(false)
  expect([backend.toast(), useUserStore().isLogin]).toEqual(['手机存储空间已满或被禁用，无法登录', false])
})
