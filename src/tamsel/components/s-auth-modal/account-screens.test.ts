import { expect, test } from 'vitest'
import { typeInto } from '#sandbox/hands'
import { drawn } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { SERVER_TROUBLE } from '@/tamsel/request/failure-text'
import { showAuthModal, useModalStore } from '@/tamsel/stores/modal'
import AccountLogin from './account-login.vue'
import ChangePassword from './change-password.vue'

const WITHOUT_NUMBER = '1964018852731289604'

const backend = useStandIn()

test('whoever got the digits of an SMS code as their first password signs in with them', async () => {
  const { root, tap } = drawn(AccountLogin, { agreeStatus: true })
  await typeInto(root, '账号', '13800138000')
  await typeInto(root, '密码', '123456')
  await tap('登录')
  await backend.settled()
  expect((await backend.calls('/member/auth/login')).map(({ body }) => body)).toEqual([
    { mobile: '13800138000', password: '123456' },
  ])
})

test.each([
  ['without a number is led to binding one', undefined, '请先绑定手机号', 'changeMobile'],
  ['whose record does not come is told only that', { status: 500 }, SERVER_TROUBLE, 'changePassword'],
])('a member %s before they change their password', async (_, fault, toast, screen) => {
  await backend.signIn(WITHOUT_NUMBER)
  showAuthModal('changePassword')
  const { tap } = drawn(ChangePassword)
  if (fault) await backend.fail('/member/user/get', fault)
  await tap('获取验证码')
  await backend.settled()
  expect([backend.toast(), useModalStore().auth]).toEqual([toast, screen])
})
