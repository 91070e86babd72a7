import { beforeEach, describe, expect, it, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { getStorage, setStorage } from '@/kit/storage'
import { fieldsOf } from '@/tamsel/helper/record'
import { useUserStore } from '@/tamsel/stores/user'
import { readPendingAlipayRealname } from './alipay'
import { type RealnameMethod, useRealname } from './use-realname'

const PENDING_KEY = 'mrw_alipay_realname_pending'
const IDENTITY = { name: '沈青岚', idCard: '33010219900307123x' }

const backend = useStandIn()
const phone = useSimulatedPhone()

beforeEach(async () => {
  phone.set('os', 'ios')
  phone.script('openUrl', { answer: { ok: true } })
  await backend.signIn(10003)
})

async function openFilled(method: RealnameMethod, identity = IDENTITY) {
  const page = inPage(useRealname)
  await backend.settled()
  Object.assign(page.result.form, { method, ...identity })
  async function comeBack() {
    page.cover()
    page.uncover()
    await backend.settled()
  }
  return { realname: page.result, comeBack }
}

async function submitted(method: RealnameMethod, identity = IDENTITY) {
  const page = await openFilled(method, identity)
  await page.realname.submitRealname()
  await backend.settled()
  return page
}

const confirmations = async () => (await backend.calls()).filter(({ path }) => path.endsWith('/confirm'))

describe('the face check in the app', () => {
  it.each([
    [{ success: false, code: 'CAMERA_PERMISSION_REQUIRED', message: '宿主' }, '请在系统设置中开启相机权限后重试'],
    [{ success: false, code: 'SOMETHING_NEW', message: '宿主' }, '实名认证暂不可用，请稍后重试'],
    [{ success: true, sdkCode: 1003 }, '你已取消实名认证'],
    // The phone says "passed", but the provider has told the backend nothing.
    [{ success: true, sdkCode: 1000 }, '实名认证暂不可用，请稍后重试'],
  ])('keeps the form after %j', async (answer, text) => {
    phone.script('realname.verify', { answer })
    const { realname } = await submitted('native')
    expect(backend.toast()).toBe(text)
    expect(realname).toMatchObject({ form: IDENTITY, identity: undefined, isSubmitting: false, showsSuccess: false })
  })

  it('need not be made again when the answer to its confirmation is lost', async () => {
    phone.script('realname.verify', { answer: { success: true, sdkCode: 1000 }, delayMs: 50 })
    const { realname } = await openFilled('native')
    const run = realname.submitRealname()
    const { certifyId } = fieldsOf(await vi.waitUntil(() => phone.calls('realname.verify')[0]))
    await backend.control('finishFaceCheck')
    await backend.fail(`/member/user/realname-verifications/${certifyId}/confirm`, { drop: true })
    await run
    expect(realname.identity?.maskedName).toBe('沈**')
  })

  it('leaves the backend’s refusal on screen', async () => {
    await submitted('native', { ...IDENTITY, idCard: '330102199003074444' })
    expect(backend.toast()).toBe('该身份证已被其他账号认证')
    expect(phone.calls('realname.verify')).toEqual([])
  })

  it('leaves neither name nor number to whoever signs in next', async () => {
    const { realname } = await openFilled('native')
    useUserStore().logout()
    await backend.settled()
    expect(realname.form).toEqual({ method: undefined, name: '', idCard: '' })
  })

  it('does not take up an abandoned Alipay run on the way back', async () => {
    phone.script('realname.verify', { answer: { success: true, sdkCode: 1003 } })
    const { realname, comeBack } = await submitted('alipay')
    Object.assign(realname.form, { method: 'native', ...IDENTITY })
    await realname.submitRealname()
    await comeBack()
    expect(backend.toast()).toBe('你已取消实名认证')
    expect(await confirmations()).toEqual([])
  })
})

describe('the face check in Alipay', () => {
  const confirmPath = () =>
    `/member/user/alipay-realname-verifications/${readPendingAlipayRealname()?.certifyId}/confirm`

  it('stores the run, and neither name nor number', async () => {
    const { realname } = await submitted('alipay')
    expect(Object.keys(getStorage(PENDING_KEY) as object)).toEqual(['requestId', 'certifyId', 'expiresAt', 'memberId'])
    expect(JSON.stringify({ ...localStorage })).not.toMatch(/沈青岚|33010219900307/)
    expect(realname.form).toEqual({ method: 'alipay', name: '', idCard: '' })
  })

  it.each([{ status: 0 }, { answer: { code: 500, msg: '系统异常' } }, { drop: true }])(
    'is asked after again when the confirmation meets %j',
    async fault => {
      const { realname, comeBack } = await submitted('alipay')
      await backend.control('finishFaceCheck')
      await backend.fail(confirmPath(), fault)
      await comeBack()
      expect(realname.identity).toBeUndefined()

      await comeBack()
      expect(backend.toast()).toBe('drop' in fault ? '你已经完成实名认证' : '实名认证成功')
      expect(realname).toMatchObject({ showsSuccess: true, identity: { maskedName: '沈**' } })
      expect(getStorage(PENDING_KEY)).toBe('')
    },
  )

  it('is given up when the backend refuses it', async () => {
    const { comeBack } = await submitted('alipay')
    await backend.stepTime(1_800_000)
    await comeBack()
    expect(backend.toast()).toBe('认证已过期，请重新发起')
    expect(getStorage(PENDING_KEY)).toBe('')
  })

  it('is given up without a call once it has expired', async () => {
    setStorage(PENDING_KEY, { requestId: 'r', certifyId: 'c', expiresAt: Date.now() - 1 })
    const { realname } = await openFilled('alipay')
    expect(realname.status.status).toBe('ready')
    expect(getStorage(PENDING_KEY)).toBe('')
    expect(await confirmations()).toEqual([])
  })

  it('is given up when Alipay does not open', async () => {
    phone.script('openUrl', { answer: { ok: false } })
    await submitted('alipay')
    expect(backend.toast()).toBe('无法打开支付宝，请确认已安装支付宝')
    expect(getStorage(PENDING_KEY)).toBe('')
  })

  it('leaves nothing to ask after when its address is not the provider’s', async () => {
    const data = { certifyId: 'c', certifyUrl: 'https://elsewhere.example/check' }
    await backend.fail('/member/user/alipay-realname-verifications', { answer: { code: 0, data } })
    const { comeBack } = await submitted('alipay')
    await comeBack()
    expect(backend.toast()).toBe('实名认证暂不可用，请稍后重试')
    expect(await confirmations()).toEqual([])
  })

  it('waits for its own member while another one uses the phone', async () => {
    async function openAs(memberId: number) {
      await backend.signIn(memberId)
      await useUserStore().getInfo()
      return openFilled('alipay')
    }
    await (await openAs(10003)).realname.submitRealname()
    await backend.control('finishFaceCheck')
    await openAs(10002)
    expect(await confirmations()).toEqual([])

    await openAs(10003)
    expect(await confirmations()).not.toEqual([])
  })

  it('waits until it is known who has signed in', async () => {
    async function openBeforeNamed(memberId: number) {
      const { accessToken, refreshToken } = await backend.openSession(memberId)
      useUserStore().logout()
      useUserStore().setToken(accessToken, refreshToken)
      return openFilled('alipay')
    }
    await submitted('alipay')
    await backend.control('finishFaceCheck')
    await openBeforeNamed(10002)
    await useUserStore().getInfo()
    await backend.settled()
    expect(await confirmations()).toEqual([])

    const { realname } = await openBeforeNamed(10003)
    expect(realname.identity).toBeUndefined()
    await useUserStore().getInfo()
    await backend.settled()
    expect(realname.identity?.maskedName).toBe('沈**')
  })

  it('shows its success on every open page, also when its own has been closed', async () => {
    const { realname, comeBack } = await submitted('alipay')
    const other = await openFilled('native')
    await backend.control('finishFaceCheck')
    await comeBack()
    expect(
      [realname, other.realname].map(({ identity, showsSuccess }) => [identity?.maskedName, showsSuccess]),
    ).toEqual([
      ['沈**', true],
      ['沈**', false],
    ])
    expect(other.realname.form).toMatchObject({ name: '', idCard: '' })
  })

  it('stays a success when the status cannot be read afterwards', async () => {
    const { realname, comeBack } = await submitted('alipay')
    await backend.control('finishFaceCheck')
    await backend.fail('/member/user/realname-verifications/current', { status: 0, times: 9 })
    await comeBack()
    expect(backend.toast()).toBe('实名认证成功')
    expect(realname.identity?.maskedIdCard).toBe('330***********123x')
  })

  it('shows nothing of a member who has signed out meanwhile', async () => {
    const { realname, comeBack } = await submitted('alipay')
    await backend.control('finishFaceCheck')
    await backend.fail(confirmPath(), { delayMs: 50 })
    const answered = comeBack()
    await vi.waitFor(() => expect(realname.isSubmitting).toBe(true))
    useUserStore().logout()
    await answered
    expect(realname).toMatchObject({ identity: undefined, showsSuccess: false })
  })
})
