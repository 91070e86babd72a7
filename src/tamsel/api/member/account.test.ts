// The account operations that are more than a row of a table.
import { expect, it } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import { getEntryConfigs } from '@/tamsel/api/app/entry'
import { getAttemptStatus } from '@/tamsel/api/app/rewarded-ad'
import { registerVerify } from '@/tamsel/api/base/login'
import { CAPTCHA_TYPE, check } from '@/tamsel/api/infra/captcha'
import { apple, wechat } from '@/tamsel/api/migration/third'
import { getAccessToken } from '@/tamsel/request'
import { isDefaultAddress } from './address'
import { sendSmsCodeV2 } from './auth'
import { getPointRecordPage } from './point'
import { confirmRealnameVerification } from './user'

const standIn = useStandIn()
const lastCall = async () => (await standIn.calls()).at(-1)

it.each([
  ['11', '/system/sms/send-sms-after-login'],
  [14, '/system/sms/send-sms-after-login'],
  [12, '/system/sms/send-sms-before-login'],
])('sends the verification SMS of scene %j to %s', async (scene, path) => {
  await registerVerify({ scene })
  expect(await lastCall()).toMatchObject({ path })
})

it('asks for point records with a time range, and without a filter that has no value', async () => {
  await standIn.signIn()
  await getPointRecordPage({ pageNo: 1, pageSize: 6, addStatus: undefined, 'createTime[0]': '2026-07-01 00:00:00' })
  expect((await lastCall())?.query).toEqual({ pageNo: '1', pageSize: '6', 'createTime[0]': '2026-07-01 00:00:00' })

  await getPointRecordPage({ pageNo: 1, pageSize: 6, addStatus: false })
  expect((await lastCall())?.query.addStatus).toBe('false')
})

it('keeps an id inside its own step of the path', async () => {
  await standIn.signIn()
  await confirmRealnameVerification({ certifyId: '../a?b', requestId: 'r1' })
  expect((await lastCall())?.path).toBe('/member/user/realname-verifications/..%2Fa%3Fb/confirm')

  await getAttemptStatus('a/b')
  expect((await lastCall())?.path).toBe('/app/rewarded-ad/attempts/a%2Fb/status')
})

it('still says that a code was sent when the indicator is switched off', async () => {
  await standIn.fail('/member/auth/v2/send-sms-code', { answer: { code: 0, msg: '', data: true } })
  const sending = sendSmsCodeV2('13800138000', 1, 'passed', { showLoading: false })
  expect(messages.loading.count).toBe(0)
  await sending
  expect(standIn.toast()).toBe('发送成功')
})

it("asks for entry configurations without the member's token", async () => {
  await standIn.signIn()
  await getEntryConfigs({ appKey: 'ksv-elec', sceneCode: 'HOME_GRID', platform: 2, versionCode: 509 })
  expect((await lastCall())?.headers).not.toHaveProperty('authorization')
})

it.each([
  ['/member/auth/wechat/login', () => wechat.login({ platform: 'openPlatform', payload: '%7B%7D', shareInfo: {} })],
  ['/member/auth/apple/login', () => apple.login({ payload: {}, shareInfo: {} })],
])('starts a session from the answer of %s', async (path, signIn) => {
  const tokens = await standIn.openSession()
  await standIn.fail(path, { answer: { code: 0, error: 0, msg: '', data: tokens } })
  expect(await signIn()).toMatchObject({ error: 0 })
  expect(getAccessToken()).toBe(tokens.accessToken)
})

it("hands on the captcha service's own envelope", async () => {
  const answer = { repCode: '6111', repMsg: '验证失败' }
  await standIn.fail('/system/captcha/check', { answer })
  expect(await check({ captchaType: CAPTCHA_TYPE, token: 't', pointJson: '{}' })).toEqual(answer)
})

it('knows a default address however the backend spells it', () => {
  const spellings = [true, 1, '1', 'true', false, 0, '0', 'false', undefined]
  expect(spellings.filter(defaultStatus => isDefaultAddress({ defaultStatus }))).toEqual([true, 1, '1', 'true'])
})
