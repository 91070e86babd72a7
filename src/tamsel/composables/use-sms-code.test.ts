import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { SMS_SCENE } from '@/tamsel/api/member/auth'
import { settleSliderCaptcha } from './slider-captcha'
import { useSmsCode } from './use-sms-code'

const backend = useStandIn()

test.each([
  [{ code: 1_004_003_010, msg: '该手机号已注册' }, '获取验证码', '该手机号已注册'],
  [{ code: 0, data: true }, '60s', '发送成功'],
])('after the answer %j the button reads %s', async (answer, buttonText, words) => {
  const { result: sms } = inPage(() => useSmsCode())
  await backend.fail('/member/auth/v2/send-sms-code', { answer })
  const sending = sms.send('13800138000', SMS_SCENE.REGISTER)
  settleSliderCaptcha('slid')
  await sending
  expect([sms.buttonText.value, backend.toast()]).toEqual([buttonText, words])
})
