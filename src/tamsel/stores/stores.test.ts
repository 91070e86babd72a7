import { describe, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { useStandIn } from '#sandbox/testing'
import type { HostRuntime } from '@/kit/host'
import { getStorage, removeStorage, setStorage } from '@/kit/storage'
import { dropTokens, storeTokens } from '@/tamsel/request/tokens'
import { useCartStore } from './cart'
import { useModalStore } from './modal'
import { useOrderStore } from './order'
import { useUserStore } from './user'

const backend = useStandIn()

describe('cart', () => {
  const row = (id: number, count: number, price: number) => ({ id, count, selected: true, sku: { price } })
  const cartAnswer = { code: 0, data: { validList: [row(1, 2, 450)], invalidList: [row(2, 1, 100)] } }

  test('invalid rows count for the selection only in edit mode, and a failed reload changes nothing', async () => {
    const cart = useCartStore()
    await backend.signIn()
    await backend.fail('/trade/cart/list', { answer: cartAnswer })
    await backend.fail('/trade/cart/list', { answer: { code: 500, msg: '' }, times: 2 })
    await cart.getList()
    await cart.getList()
    expect(cart).toMatchObject({ selectedIds: [1], totalPriceSelected: 900, isAllSelected: true, pieceCount: 3 })

    cart.onChangeEditMode(true)
    expect(cart).toMatchObject({ selectedIds: [1, 2], totalPriceSelected: 1000 })
  })

  test('a read that reports success has filled the cart, even when a later one is still out', async () => {
    const cart = useCartStore()
    await backend.signIn()
    await backend.fail('/trade/cart/list', { answer: cartAnswer })
    await backend.fail('/trade/cart/list', { answer: { code: 500, msg: '' } })
    expect(await Promise.all([cart.getList(), cart.getList()])).toEqual([true, false])
    expect(cart.pieceCount).toBe(3)
  })

  test('a read from before a count change does not bring the old count back', async () => {
    const cart = useCartStore()
    await backend.signIn()
    await backend.fail('/trade/cart/list', { answer: cartAnswer })
    await backend.fail('/trade/cart/list', { answer: { code: 500, msg: '' } })
    await backend.fail('/trade/cart/update-count', { answer: { code: 0, data: true } })
    cart.$patch({ list: [row(1, 2, 450)] })
    await Promise.all([cart.getList(), cart.update({ goods_id: 1, goods_num: 7 })])
    expect(cart.pieceCount).toBe(7)
  })

  test('counts that were not taken go back to the cart’s own, with their total', async () => {
    const cart = useCartStore()
    await backend.signIn()
    await backend.fail('/trade/cart/list', { answer: cartAnswer })
    await cart.getList()
    for (const path of ['list', 'update-count']) await backend.fail(`/trade/cart/${path}`, { status: 500, times: 9 })
    const change = cart.update({ goods_id: 1, goods_num: 4 })
    expect(cart.totalPriceSelected).toBe(1800)
    await change
    expect([cart.list[0]?.count, cart.totalPriceSelected]).toEqual([2, 900])
  })

  test('a selection counts from the tap on, whatever is read meanwhile, and goes back if it is refused', async () => {
    const cart = useCartStore()
    await backend.signIn()
    await cart.getList()
    await cart.selectAll(false)
    const first = cart.newList[0]?.id as number
    const all = cart.newList.map(({ id }) => id)

    const reading = cart.getList()
    const choosing = cart.selectAll(true)
    expect(cart.selectedIds).toEqual(all)
    await reading
    expect(cart.selectedIds).toEqual(all)
    await choosing
    await cart.selectSingle(first)
    expect(cart.selectedIds).toEqual(all.slice(1))

    await backend.fail('/trade/cart/update-selected', { answer: { code: 500, msg: '' } })
    await backend.fail('/trade/cart/list', { status: 500, times: 9 })
    expect(await cart.selectSingle(first)).toBe(false)
    expect(cart.selectedIds).toEqual(all.slice(1))
  })

  test('a change is sent and read back; a refused one says so', async () => {
    const cart = useCartStore()
    await backend.signIn(10003)
    expect(await cart.add({ id: 100101, goods_num: 3 })).toBe(true)
    expect(await cart.add({ id: 1, goods_num: 1 })).toBe(false)
    expect(cart.pieceCount).toBe(3)
    await cart.delete(cart.list.map(item => item.id))
    expect(cart).toMatchObject({ list: [], isAllSelected: true, totalPriceSelected: 0 })
  })
})

describe('user', () => {
  const HOSTED = { data: { accessToken: 'hosted', user: { id: 7, nickname: '七', tenantId: 1 } } }

  function hostThatAnswers(answers: Record<string, () => unknown>) {
    const sendEvent: HostRuntime['sendEvent'] = async (name, _payload, reply) => reply(await answers[name]?.())
    vi.stubGlobal('VoltaraRuntime', { sendEvent })
  }

  test("the host's session is taken over, unless it is anonymous", async () => {
    const user = useUserStore()
    hostThatAnswers({ 'auth.getSession': () => ({ token: 'old', state: 'anonymous' }) })
    await user.restoreNativeSession()
    expect(user.isLogin).toBe(false)

    hostThatAnswers({ 'auth.getSession': () => JSON.stringify(HOSTED) })
    await user.restoreNativeSession()
    expect(user).toMatchObject({ isLogin: true, userInfo: { id: 7, tid: 1 } })
    expect(getStorage('token')).toBe('hosted')
  })

  test('a logout outlasts a restore that began before it, and a host that fails to forget', async () => {
    const user = useUserStore()
    hostThatAnswers({ 'auth.getSession': () => HOSTED, 'auth.clearSession': () => ({ ok: false }) })
    const restoring = user.restoreNativeSession()
    user.logout()
    await restoring
    await user.restoreNativeSession()
    expect(user.isLogin).toBe(false)
  })

  test('a logout drops the records and the cart, also those still on their way', async () => {
    const user = useUserStore()
    await backend.signIn()
    await user.loginAfter()
    expect(user).toMatchObject({ userInfo: { id: 10001 }, userWallet: { balance: 128640 } })
    const counts = () => [user.numData.orderCount.unpaidCount, user.numData.unusedCouponCount]
    for (const count of [useCartStore().pieceCount, ...counts()]) expect(count).toBeGreaterThan(0)

    const loading = user.loginAfter()
    user.logout()
    await loading
    expect([user.userInfo, user.userWallet, useCartStore().list, counts()]).toEqual([{}, {}, [], [0, 0]])
    expect(['token', 'refresh-token', 'userInfo'].map(getStorage)).toEqual(['', '', ''])
  })

  test('what was asked for one member does not show for the next', async () => {
    const user = useUserStore()
    await backend.signIn()
    for (const path of ['/member/user/get', '/pay/wallet/get']) await backend.fail(path, { delayMs: 100 })
    const loading = user.updateUserData()
    user.logout()
    await backend.signIn(10003)
    await loading
    expect([user.memberId, user.userInfo, user.userWallet]).toEqual([10003, {}, {}])
  })

  test('whoever signs in over another member finds nothing of theirs', async () => {
    const user = useUserStore()
    await backend.signIn()
    await user.loginAfter()
    await backend.signIn(10003)
    expect([user.memberId, user.userInfo, user.userWallet, useCartStore().list]).toEqual([10003, {}, {}, []])
  })

  test('a login over another member whose answer names nobody takes nothing of theirs', async () => {
    const user = useUserStore()
    await backend.signIn()
    await user.loginAfter()
    const { accessToken, refreshToken } = await backend.openSession(10003)
    user.setToken(accessToken, refreshToken)
    expect([user.memberId, user.userInfo, user.userWallet, useCartStore().list]).toEqual([undefined, {}, {}, []])
    await user.getInfo()
    expect([user.memberId, getStorage('member-id')]).toEqual([10003, 10003])
  })

  test('the host is told whose session it gets, even before their record is here', async () => {
    const handedOver = vi.fn()
    vi.stubGlobal('VoltaraRuntime', { sendEvent: handedOver })
    await backend.signIn()
    void useUserStore().syncSessionToNative()
    expect(handedOver.mock.lastCall?.[1]).toMatchObject({ token: getStorage('token'), userInfo: { id: 10001 } })
  })

  test('a session that ends by itself leaves the member’s work, but none of their records', async () => {
    const [user, order] = [useUserStore(), useOrderStore()]
    await backend.signIn()
    await user.loginAfter()
    order.setHistoryPhone('13900139000')

    user.lapse()
    await nextTick()
    expect([user.isLogin, user.memberId, user.userInfo, user.userWallet]).toEqual([false, 10001, {}, {}])
    expect(['token', 'userInfo', 'member-id'].map(getStorage)).toEqual(['', '', 10001])
    expect([useCartStore().list, order.historyPhone]).toEqual([[], '13900139000'])

    await backend.signIn(10003)
    await nextTick()
    expect([user.memberId, order.historyPhone]).toEqual([10003, ''])
  })

  /** What another tab has done to the storage, step by step, and what this one makes of each. */
  test('another tab signs out, signs the next member in, and renews their tokens', async () => {
    const user = useUserStore()
    await backend.signIn()
    await user.loginAfter()
    async function after(step: () => unknown) {
      await step()
      user.followOtherTabs()
      const state = [user.isLogin, user.memberId, user.userInfo.id]
      await backend.settled()
      return state
    }
    const openSession = async () => storeTokens(await backend.openSession(10005))

    expect(await after(() => storeTokens({ accessToken: 'renewed' }))).toEqual([true, 10001, 10001])
    expect(await after(dropTokens)).toEqual([false, 10001, undefined])
    expect(await after(() => removeStorage('member-id'))).toEqual([false, undefined, undefined])
    useModalStore().auth = 'smsLogin'
    expect(await after(() => setStorage('member-id', 10005))).toEqual([false, 10005, undefined])
    expect(await after(openSession)).toEqual([true, 10005, undefined])
    expect([user.userInfo.id, useModalStore().auth]).toEqual([10005, ''])
    expect(await after(openSession)).toEqual([true, 10005, 10005])
  })
})
