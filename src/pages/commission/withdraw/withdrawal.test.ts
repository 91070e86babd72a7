import { expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import { useForm } from '@/tamsel/composables/use-form'
import { useUserStore } from '@/tamsel/stores/user'
import { emptyForm, type WithdrawForm, withdrawDraft, withdrawRules } from './methods'
import { useWithdrawal } from './use-withdrawal'

const backend = useStandIn()
const phone = useSimulatedPhone()
const CREATE = '/trade/brokerage-withdraw/create'

async function fillIn(form: object, memberId?: number) {
  await backend.signIn(memberId)
  const { result } = inPage(useWithdrawal)
  await backend.settled()
  Object.assign(result.form, { price: '16.1', ...form })
  return result
}

test.each<readonly [Partial<WithdrawForm>, unknown]>([
  ...['', '0', '-1', '16.11', '1.001'].map(price => [{ price }, '请输入正确的提现金额'] as const),
  [{ price: '16.1' }, '请选择提现方式'],
  [
    { price: '16.1', type: '1' },
    { type: '1', price: 1610 },
  ],
  [
    { price: '1', type: '3', qrCodeUrl: 'qr.png', userAccount: 'x' },
    { type: '3', price: 100, qrCodeUrl: 'qr.png' },
  ],
  [
    { price: '1', type: '2', userAccount: '6222', bankAddress: '' },
    { type: '2', price: 100, userAccount: '6222' },
  ],
])('with 16.10 to withdraw, %j gives %j', (typed, outcome) => {
  const { form, validate } = useForm(
    () => ({ ...emptyForm(), ...typed }),
    withdrawRules(() => 1610),
  )
  expect(validate() ? withdrawDraft(form) : backend.toast()).toStrictEqual(outcome)
})

test.each([
  ['App', 'wx_app'],
  ['WechatOfficialAccount', 'wx_pub'],
  ['WechatMiniProgram', 'wx_lite'],
])('on %s two quick taps file one withdrawal to WeChat change, by %s', async (platform, transferChannelCode) => {
  phone.set('platform', platform)
  const { form, brokerageInfo, submit } = await fillIn({ type: '5', userName: '林知夏' })
  void submit()
  void submit()
  await backend.settled()
  expect(await backend.calls(CREATE)).toMatchObject([
    { body: { price: 1610, userAccount: '32-lin', transferChannelCode } },
  ])

  messages.questions[0]?.dismiss()
  await backend.settled()
  expect([form, brokerageInfo.data?.brokeragePrice]).toEqual([emptyForm(), 26840 - 1610])
})

test('without a linked WeChat account nothing is filed, and the binding starts where it can', async () => {
  const { submit } = await fillIn({ type: '5', userName: '许多多' }, 10005)
  phone.set('platform', 'H5')
  await submit()
  expect(backend.toast()).toBe('当前平台暂不支持微信绑定')

  phone.set('platform', 'App')
  phone.script('login', { answer: { errMsg: 'login:ok', code: 'xu.1' } })
  await submit()
  expect(await backend.calls('/member/social-user/bind')).toHaveLength(1)
  expect(await backend.calls(CREATE)).toEqual([])
})

test('a member who comes back from WeChat without linking it can ask again', async () => {
  phone.script('login', { silent: true })
  const { submit, submitting } = await fillIn({ type: '5', userName: '许多多' }, 10005)
  void submit()
  await vi.waitUntil(() => phone.calls('login').length === 1)
  window.simulatedPhone.leaveApp()
  window.simulatedPhone.enterApp()
  await vi.waitUntil(() => !submitting.value, { timeout: 4000 })
})

test('commission that could not be read is unknown, not 0', async () => {
  await backend.fail('/trade/brokerage-user/get', { status: 500, times: 9 })
  const { brokerageInfo } = await fillIn({})
  expect([brokerageInfo.status, brokerageInfo.data]).toEqual(['failed', undefined])
})

test('the next member does not send their commission to the payee of the one before', async () => {
  const { form } = await fillIn({ type: '2', userAccount: '6222000011112222', userName: '林知夏' })
  useUserStore().logout()
  await backend.signIn(10005)
  await backend.settled()
  expect(form).toEqual(emptyForm())
})

test('a refusal is shown in the backend’s words, and the form stays filled', async () => {
  const { form, submit } = await fillIn({ type: '1', price: '9.99' })
  await submit()
  expect([backend.toast(), form.price]).toEqual(['提现金额不能低于 10.00 元', '9.99'])
})
