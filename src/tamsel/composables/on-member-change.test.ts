import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { getAddressList } from '@/tamsel/api/member/address'
import { unwrap } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { onSignIn } from './on-member-change'
import { onSignOut } from './on-sign-out'
import { useLoad } from './use-load'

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

test.each([
  ['lapse', 10001, 'load', 'ready', 0],
  ['lapse', 10001, 'show', 'ready', 1],
  ['lapse', 10002, 'load', 'ready', 1],
  ['logout', 10001, 'load', 'signedOut', 1],
] as const)('after a %s, for member %i, records loaded on %s were %s and are read %i times', async (...given) => {
  const [ending, next, on, status, reads] = given
  const ADDRESSES = '/member/address/list'
  await backend.signIn()
  const { result: book } = inPage(() => useLoad(() => unwrap(getAddressList()), { member: true, on }))
  await backend.settled()
  const before = { data: book.data, calls: (await backend.calls(ADDRESSES)).length }

  useUserStore()[ending]()
  await backend.settled()
  await book.reload()
  expect(book).toMatchObject({ status, data: status === 'ready' ? before.data : undefined })

  await backend.signIn(next)
  await backend.settled()
  expect((await backend.calls(ADDRESSES)).length - before.calls).toBe(reads)
  expect(JSON.stringify(book.data) === JSON.stringify(before.data)).toBe(next === 10001)
})
