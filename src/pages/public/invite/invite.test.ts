import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { getStorage } from '@/kit/storage'
import { useInviteForm } from './use-invite-form'

const backend = useStandIn()
const LOOKUP = '/member/user/invite-info'
const REGISTER = '/member/auth/v2/register'
const owner = (userInviteCode: string) => ({ code: 0, data: { uid: 7, nickname: userInviteCode, userInviteCode } })

function filledIn(inviteCode: string) {
  const { result } = inPage(() => useInviteForm({ mobile: '13900000001', inviteCode }))
  result.form.code = '123456'
  result.form.isAgreed = true
  return result
}

test('a link’s code is kept and looked up, and registering waits for exactly its owner', async () => {
  await backend.fail(LOOKUP, { answer: owner('FIRST'), delayMs: 600 })
  await backend.fail(LOOKUP, { answer: owner('SECOND') })
  const { form, inviter, submitInviteForm } = filledIn('FIRST')
  expect(getStorage('inviteH5Code')).toBe('FIRST')
  await expect.poll(() => inviter.isChecking, { interval: 5 }).toBe(true)
  await submitInviteForm()
  expect(backend.toast()).toBe('正在核验邀请码，请稍候')

  form.inviteCode = 'SECOND'
  await expect.poll(() => inviter.preview, { timeout: 5000 }).toBeDefined()
  await backend.settled()
  await submitInviteForm()
  expect(await backend.calls(REGISTER)).toMatchObject([{ body: { inviteCode: 'SECOND' } }])

  // Refused for its code, the form is there for another try.
  await submitInviteForm()
  expect(await backend.calls(REGISTER)).toHaveLength(2)
})

test.each([
  ['A', '邀请码长度应为 2-32 位'],
  ['A&B', '请确认邀请码有效'],
])('the typed code %s says %s, and nothing is sent', async (typed, text) => {
  const { form, submitInviteForm } = filledIn('')
  form.inviteCode = typed
  await submitInviteForm()
  expect([backend.toast(), await backend.calls(REGISTER)]).toEqual([text, []])
})

test.each([
  [{ answer: owner('OTHER') }, '未查询到邀请人'],
  [{ status: 500 }, '邀请码核验失败，请稍后重试'],
])('a look-up that meets %j says %s', async (fault, text) => {
  await backend.fail(LOOKUP, fault)
  const { inviter } = filledIn('FIRST')
  await expect.poll(() => inviter.error, { timeout: 5000 }).toBe(text)
})
