import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useUserStore } from '@/tamsel/stores/user'
import { onSignIn } from './on-member-change'
import { onSignOut } from './on-sign-out'

const backend = useStandIn()

test('a page forgets when its member leaves, and neither after a lapse nor when a visitor signs in', async () => {
  const heard: string[] = []
  inPage(() => {
    onSignOut(() => heard.push('forget'))
    onSignIn(() => heard.push('load'))
  })
  async function after(step: () => unknown) {
    heard.length = 0
    await step()
    await nextTick()
    return [...heard]
  }
  const user = useUserStore()
  const signInAs = (memberId: number) => after(() => backend.signIn(memberId))
  const lapse = () => after(user.lapse)

  expect([await signInAs(10001), await after(user.getInfo)]).toEqual([['load'], []])
  expect([await lapse(), await signInAs(10001)]).toEqual([[], ['load']])
  expect([await lapse(), await signInAs(10002)]).toEqual([[], ['forget', 'load']])
  expect([await signInAs(10003)]).toEqual([['forget', 'load']])
  expect([await lapse(), await after(user.logout)]).toEqual([[], ['forget']])
  expect([await signInAs(10003), await after(user.logout)]).toEqual([['load'], ['forget']])
})
