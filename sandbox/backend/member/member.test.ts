/*
 * Runs the app's own API functions against the sandbox backend, covering sign-in, profile changes,
 * the address book and read notices. Most cases sign in first and then check what a later read
 * returns, not just the answer to the change itself. Member 10002 serves as the second person
 * wherever one member's data must stay apart from another's.
 */
import { describe, expect, it } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import {
  createAddress,
  deleteAddress,
  getAddress,
  getAddressList,
  isDefaultAddress,
  updateAddress,
} from '@/tamsel/api/member/address'
import { checkToken, login, logout, refreshToken } from '@/tamsel/api/member/auth'
import { getUserInfo, updateUser } from '@/tamsel/api/member/user'
import { getDetail, getUnreadCount, getUnreadList, markRead } from '@/tamsel/api/system/notice'
import { dataOf, getAccessToken, succeeds } from '@/tamsel/request'
import { getRefreshToken } from '@/tamsel/request/tokens'

const standIn = useStandIn()

describe('signing in', () => {
  it('gives a session that lasts until logout', async () => {
    await login({ mobile: '13800138000', password: 'voltara123' })
    expect(await dataOf(getUserInfo())).toMatchObject({ id: 10001 })
    await logout()
    expect(await dataOf(checkToken())).toBe(false)
  })

  // The empty mobile must fail like a wrong password. The last row has the right password, so the
  // refusal comes from `signIn`, which looks at the lock only after the password has matched.
  it.each([
    ['13800138000', 'voltara124', '登录失败，账号密码不正确'],
    ['', '', '登录失败，账号密码不正确'],
    ['13800000006', 'voltara123', '登录失败，账号被禁用'],
  ])('refuses "%s" with "%s"', async (mobile, password, message) => {
    await login({ mobile, password })
    expect(standIn.toast()).toBe(message)
    expect(getAccessToken()).toBe('')
  })

  it('takes a refresh token once, and no access token in its place', async () => {
    await standIn.signIn()
    const used = getRefreshToken()
    expect(await succeeds(refreshToken(used))).toBe(true)
    // The first refresh removed the session, so its token no longer finds one. An access token
    // fails because only refresh tokens are compared.
    await expect(refreshToken(used)).rejects.toBe('error')
    await expect(refreshToken(getAccessToken())).rejects.toBe('error')
  })
})

it('changes only the profile fields that were sent', async () => {
  await standIn.signIn()
  await updateUser({ nickname: '知夏' })
  // `sex` and `avatar` were not sent, so they must keep their earlier values.
  expect(await dataOf(getUserInfo())).toMatchObject({
    nickname: '知夏',
    sex: 2,
    avatar: expect.stringContaining('member-lin'),
  })
})

describe('the address book', () => {
  const draft = {
    name: '林先生',
    mobile: '13800000011',
    areaId: 330106,
    detailAddress: '竹影巷 9 号',
    defaultStatus: true,
  }
  // Gives the ids and not a count, so a case also shows which address is the default.
  const defaultIds = async () => (await dataOf(getAddressList()))?.filter(isDefaultAddress).map(({ id }) => id)

  it('names the region, and keeps at most one default', async () => {
    await standIn.signIn()
    const id = Number(await dataOf(createAddress(draft)))
    expect(await dataOf(getAddress(id))).toMatchObject({ areaName: '浙江省 杭州市 西湖区' })
    expect(await defaultIds()).toEqual([id])

    // Making 602 the default must clear the new address. Saving 601 as no default afterwards must
    // leave 602 as it is.
    await updateAddress({ ...draft, id: 602 })
    await updateAddress({ ...draft, id: 601, defaultStatus: false })
    expect(await defaultIds()).toEqual([602])

    // Deleting the default appoints no successor.
    await deleteAddress(602)
    expect(await defaultIds()).toEqual([])
  })

  it("refuses a region that is no district, and another member's address", async () => {
    await standIn.signIn(10002)
    // 330100 has no district name, so the draft is refused before it enters the book.
    expect(await succeeds(createAddress({ ...draft, areaId: 330100 }))).toBe(false)
    // Address 601 is in the first member's book, and here it counts as not found.
    expect(await succeeds(deleteAddress(601))).toBe(false)
    // The refused draft asked to be the default, so 611 still being it shows that nothing was half
    // saved.
    expect(await defaultIds()).toEqual([611])
  })
})

it('remembers for each member which notices they have read', async () => {
  await standIn.signIn()
  const unread = Number(await dataOf(getUnreadCount()))
  const newest = (await dataOf(getUnreadList(2)))?.map(({ id }) => id) ?? []

  await markRead(newest)

  expect(await dataOf(getUnreadCount())).toBe(unread - 2)
  expect(await dataOf(getDetail(2013))).toMatchObject({ readStatus: true })
  // The same notice, read by another member, must still be unread.
  await standIn.signIn(10002)
  expect(await dataOf(getDetail(2013))).toMatchObject({ readStatus: false })
})
