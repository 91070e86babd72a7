import { beforeEach, describe, expect, it, vi } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { useUserStore } from '@/tamsel/stores/user'
import { useProvider } from '.'

const backend = useStandIn()
const phone = useSimulatedPhone()

const GRANTED = { errMsg: 'getPhoneNumber:ok', code: '13800138000.1' }

describe("Alipay's mini program", () => {
  const alipay = useProvider('alipay')
  beforeEach(() => phone.set('platform', 'alipayMiniProgram'))

  it('asks consent for the first template that each title names, once the templates are loaded', async () => {
    const onAccepted = vi.fn()
    phone.script('requestSubscribeMessage', { answer: { ok: true } })
    await alipay.subscribeMessage('订单', onAccepted)
    await useProvider().load()
    await alipay.subscribeMessage('订单', onAccepted)
    phone.script('requestSubscribeMessage', { answer: { ok: false } })
    await alipay.subscribeMessage(['退款', '开奖', '拼团'], onAccepted)

    expect(phone.calls('requestSubscribeMessage')).toEqual([
      ['tpl-order-shipped'],
      ['tpl-order-refunded', 'tpl-group-result'],
    ])
    expect(onAccepted).toHaveBeenCalledOnce()
  })

  it.each([
    [GRANTED, 'login:ok', true],
    [GRANTED, 'login:fail', false],
    [{ errMsg: 'getPhoneNumber:fail' }, 'login:ok', false],
  ])('signs in with the grant %j and %s: %s', async (grant, errMsg, isSignedIn) => {
    phone.script('login', { answer: { errMsg, code: 'lin.1' } })
    expect([await useProvider().mobileLogin(grant), useUserStore().isLogin]).toEqual([isSignedIn, isSignedIn])
  })

  it('without an update manager says so, unless the check is silent', () => {
    vi.stubGlobal('VoltaraMiniProgram', {})
    alipay.checkUpdate()
    expect(backend.toast()).toBeUndefined()
    alipay.checkUpdate(false)
    expect(backend.toast()).toBe('当前为最新版本')
  })
})

it("WeChat's mini program does not give a member the number of another", async () => {
  phone.set('platform', 'WechatMiniProgram')
  await backend.signIn(10003)
  expect(await useProvider().bindUserPhoneNumber(GRANTED)).toBe(false)
})
