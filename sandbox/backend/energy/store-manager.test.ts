/*
 * Follows power cards through the client's API: restocked from the platform, handed to managers,
 * to oneself or to ordinary members, and turned into electricity. It also covers how a member
 * becomes a manager and how managers nearby are found. Tests switch sides by signing in as another
 * member and step the clock to let deliveries and deadlines pass.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { granted, useStandIn } from '#sandbox/testing'
import { reportLocation } from '@/tamsel/api/app/device'
import { getRecordSummary, getUserOrderPage, receiveUserOrder } from '@/tamsel/api/energy/power-card'
import * as managers from '@/tamsel/api/energy/store-manager'
import { type Id, request } from '@/tamsel/request'

const ALL = { pageNo: 1, pageSize: 200 }
const DAY = 24 * 3_600_000

const backend = useStandIn()
// Signs in the default member, 10001, so a test that ended as someone else doesn't pass that on to
// the next.
beforeEach(() => backend.signIn())

const record = () =>
  granted(
    request<{ storeManager?: boolean; energyAssets: { electricityAvailable?: string } }>({ url: '/member/user/get' }),
  )
const electricity = async () => Number((await record()).energyAssets.electricityAvailable ?? 0)
const stock = async () => (await granted(managers.getMy())).powerCardAvailableQuantity
/**
 * The request number is the same unless given, so a second identical call by the same member
 * counts as a repeat.
 */
const cards = (quantity: number, requestNo = 'first') => ({ requestNo, specVersionId: 7101, quantity })
const allocate = (targetUserId: Id, quantity: number) =>
  managers.createPowerCardAllocation({ ...cards(quantity), targetUserId, remark: '' })

test('a restock is listed at once and arrives later, once for its request number; level 2 may not', async () => {
  await managers.createInboundOrder(cards(3))
  await managers.createInboundOrder(cards(3))
  // The order is in the list, once, while the stock is still without its cards.
  expect([(await granted(managers.getInboundOrderPage(ALL))).total, await stock()]).toEqual([5, 86])
  await backend.stepTime(60_000)
  // 86 + 3 and not 86 + 6, since the repeat brought nothing.
  expect(await stock()).toBe(89)

  await backend.signIn(10005)
  expect(await managers.createInboundOrder(cards(3))).toMatchObject({ msg: '仅一级店长可以向平台进货' })
})

describe('an allocation', () => {
  test('above the stock is refused; to a manager it moves stock and is listed on both sides', async () => {
    expect(await allocate(10005, 87)).toMatchObject({ msg: '电力卡库存不足' })
    // This has the request number of the refused call before it, and still goes through: a refusal
    // is not remembered as an answer.
    await allocate(10005, 6)
    const newest = async () => (await granted(managers.getTransferPage(ALL))).list[0]
    expect([await stock(), await newest()]).toMatchObject([80, { direction: 'OUTBOUND', counterpartyUserId: 10005 }])
    await backend.signIn(10005)
    // The same transfer seen from the receiver, with direction and counterparty swapped.
    expect([await stock(), await newest()]).toMatchObject([47, { direction: 'INBOUND', counterpartyUserId: 10001 }])
  })

  test('to oneself is electricity at once', async () => {
    await backend.signIn(20083)
    await allocate(20083, 2)
    // Two cards at 100 each make 200, with no order to confirm.
    expect([await stock(), await electricity()]).toEqual([318, 200])
  })

  test.each([
    ['confirmed in time', 0],
    ['confirmed after its deadline', 8 * DAY],
  ])('to an ordinary member is credited once when %s', async (_, waitMs) => {
    await allocate(10003, 2)
    await backend.signIn(10003)
    const [order] = (await granted(getUserOrderPage(ALL))).list
    await backend.stepTime(waitMs)
    // After eight days the cards have been credited without the member; with no wait, nothing has
    // come yet.
    expect(await electricity()).toBe(waitMs ? 200 : 0)

    await granted(receiveUserOrder(order?.id ?? 0))
    // Goes past the deadline once more, to show that confirming and the deadline don't both
    // credit: it stays 200, not 400.
    await backend.stepTime(8 * DAY)
    expect(await electricity()).toBe(200)
    expect(await granted(getRecordSummary())).toEqual({ acquiredQuantity: 2, usedQuantity: 2 })
  })
})

test('a proposal waits for review, may be made again once rejected, and makes a manager once accepted', async () => {
  const propose = (targetLevelId = 72) =>
    managers.applyAuthorization({ granteeUserId: 10003, targetLevelId, remark: '' })
  await granted(propose())
  // Another level makes no difference: one open proposal for the same member is enough to refuse.
  expect(await propose(73)).toMatchObject({ msg: '该用户已有待审核的店长申请' })
  await backend.control('reviewManagerProposal', { memberId: 10003, accept: false })

  await backend.signIn(10005)
  // The rejected proposal no longer stands in the way; what stops this one is that 10005 can't
  // grant level 72, though 73 is allowed.
  expect(await propose()).toMatchObject({ msg: '无权授予该店长等级' })
  await granted(propose(73))
  // Without `accept` the proposal is accepted.
  await backend.control('reviewManagerProposal', { memberId: 10003 })

  await backend.signIn(10003)
  expect([await record(), await granted(managers.getMy())]).toMatchObject([{ storeManager: true }, { levelCode: 'L3' }])
})

test('nearby managers are measured from the reported position, and there are none without one', async () => {
  expect(await granted(managers.getNearby())).toEqual([])
  const inXiaoshan = { latitude: 30.18, longitude: 120.26 }
  await reportLocation({ ...inXiaoshan, accuracy: 30, coordinateSystem: 'gcj02', locatedAt: new Date().toISOString() })
  const nearest = (await granted(managers.getNearby())).slice(0, 2)
  expect(nearest).toMatchObject([{ userId: 20089, distanceKm: 0.61 }, { userId: 20085 }])
  // Being listed as nearby doesn't mean that the search for active managers finds the same member.
  expect(await granted(managers.searchActiveManagers({ uid: 20089 }))).toEqual([])
})
