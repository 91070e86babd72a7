import { expect, test } from 'vitest'
import { drawn } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { showAuthModal, useModalStore } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import MpAuthorization from './mp-authorization.vue'

const backend = useStandIn()

test('a name and picture that the backend refuses are not called authorised', async () => {
  await backend.signIn()
  await useUserStore().getInfo()
  showAuthModal('mpAuthorization')
  const { tap } = drawn(MpAuthorization)
  await backend.fail('/member/user/update', { answer: { code: 400, msg: '昵称已被使用' } })
  await tap('确认授权')
  await backend.settled()
  expect(await backend.calls('/member/user/update')).toHaveLength(1)
  expect([backend.toast(), useModalStore().auth]).toEqual([undefined, 'mpAuthorization'])
})
