import { expect, onTestFinished, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { showActionSheet, showModal } from '@/kit/messages'
import { messages } from '@/kit/messages/state'
import { handOver, handoverTo } from '@/kit/pages/handovers'
import { login } from '@/tamsel/api/member/auth'
import { succeeds } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { dismissQuestionsWithTheirMember, forgetHandoversWithTheirMember } from './session'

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

test('what a member was asked outlasts a lapse, and is dismissed when another takes their place', async () => {
  await backend.signIn()
  dismissQuestionsWithTheirMember()
  const answers = Promise.allSettled([showModal({ title: '确认支付' }), showActionSheet({ itemList: ['拍摄'] })])
  useUserStore().lapse()
  await backend.signIn()
  await backend.settled()
  expect(messages.questions).toHaveLength(2)

  await backend.signIn(10002)
  expect(await answers).toMatchObject([
    { value: { confirm: false, cancel: true } },
    { reason: { errMsg: expect.stringContaining('cancel') } },
  ])
  expect(messages.questions).toEqual([])
})

test('what a visitor or a member has handed to a page is theirs alone', async () => {
  const visit = { id: 'visit', url: '/pages/recharge/index' }
  forgetHandoversWithTheirMember()
  handOver([visit], 'account')
  await backend.signIn()
  useUserStore().lapse()
  await backend.signIn()
  await backend.settled()
  expect(handoverTo(visit)).toBe('account')
  await backend.signIn(10002)
  await backend.settled()
  expect(handoverTo(visit)).toBeUndefined()
})
