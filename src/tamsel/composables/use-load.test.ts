import { setImmediate as nextTurn } from 'node:timers/promises'
import { expect, onTestFinished, test, vi } from 'vitest'
import { watch } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import { getAddressList } from '@/tamsel/api/member/address'
import { markRead } from '@/tamsel/api/system/notice'
import { getOrderDetail } from '@/tamsel/api/trade/order'
import { currentTone, quietly, unwrap } from '@/tamsel/request'
import { useModalStore } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import type { LoadOptions } from './loading'
import { useLoad } from './use-load'

const backend = useStandIn()
const DETAIL = '/trade/order/get-detail'
const ADDRESSES = '/member/address/list'

async function openOrder(options: LoadOptions = {}) {
  await backend.signIn()
  const opened = inPage(() => useLoad(() => unwrap(getOrderDetail(20009)), options))
  await backend.settled()
  return { ...opened, order: opened.result }
}

test.each([
  ['no answer', { status: 0 }, 'failed', ''],
  ['a gateway error', { status: 502 }, 'failed', ''],
  ['a crashed backend', { answer: { code: 500, msg: '系统异常' } }, 'failed', '系统异常'],
  ['an overrun backend', { answer: { code: 429, msg: '请求频繁' } }, 'failed', '请求频繁'],
  ['an answer without a code', { answer: {} }, 'failed', ''],
  ['a refusal', { answer: { code: 1011000011, msg: '订单不存在' } }, 'missing', '订单不存在'],
  ['nothing', { answer: { code: 0, data: null } }, 'missing', ''],
])('%s is told apart, and the next try brings the data', async (_name, fault, status, message) => {
  await backend.fail(DETAIL, { ...fault, times: 9 })
  const { order } = await openOrder()
  expect(order).toMatchObject({ status, message, data: undefined })

  await backend.mend()
  // A reload from 'failed' or 'missing' has no data to keep, and must also clear the message of
  // the try before.
  expect(await order.reload()).toBe(true)
  expect(order).toMatchObject({ status: 'ready', message: '', data: { id: 20009 } })
})

test('what is shown stays during a reload and when that gets no answer, but not once it is gone', async () => {
  const { order } = await openOrder()
  await backend.fail(DETAIL, { status: 500 })
  // Not awaited yet, so that the state in between can be seen: `isBusy` is set before the first
  // await, and 'ready' stays.
  const reloading = order.reload()
  expect(order).toMatchObject({ status: 'ready', isBusy: true })
  expect(await reloading).toBe(false)
  expect(order).toMatchObject({ status: 'ready', isBusy: false, data: { id: 20009 } })

  // An answer of null says that the record is gone, which clears the data even where a failure
  // would have left it.
  await backend.fail(DETAIL, { answer: { code: 0, data: null } })
  await order.reload()
  expect(order).toMatchObject({ status: 'missing', data: undefined })
})

test('a late answer does not replace a newer one', async () => {
  const { order } = await openOrder()
  // The two faults are used up in order: the first reload gets the slow answer with status 0, the
  // second the quick one with 40. The second outdates the first, which therefore resolves false
  // and shows nothing.
  await backend.fail(DETAIL, { answer: { code: 0, data: { id: 20009, items: [], status: 0 } }, delayMs: 100 })
  await backend.fail(DETAIL, { answer: { code: 0, data: { id: 20009, items: [], status: 40 } } })
  expect(await Promise.all([order.reload(), order.reload()])).toEqual([false, true])
  expect(order.data?.status).toBe(40)
})

test('an answer from before a write does not replace what the write has answered', async () => {
  const { order, ...page } = await openOrder({ member: true })
  const before = order.data
  // Coming back to the page starts a quiet read, which is still under way when the data is
  // assigned below.
  page.cover()
  page.uncover()
  // The assignment runs `replace`, which cancels that read first; otherwise its older answer would
  // put the former status back over 40.
  order.data = before && { ...before, status: 40 }
  await backend.settled()
  expect(order).toMatchObject({ status: 'ready', isBusy: false, data: { status: 40 } })
})

test('a record that was asked for before a write is read once more after it, whichever page has made the write', async () => {
  const { order, cover, uncover } = await openOrder({ member: true })
  const status = order.data?.status
  // This slow answer stands for the state before the write. The read after the write finds no
  // fault laid and gets the backend's own record, so the status ends as it began and not as 0.
  await backend.fail(DETAIL, { answer: { code: 0, data: { id: 20009, items: [], status: 0 } }, delayMs: 50 })
  cover()
  uncover()
  await markRead([1])
  await backend.settled()
  expect(order.data?.status).toBe(status)
})

test('nobody hears of an answer that comes after the page has gone', async () => {
  const onLoaded = vi.fn()
  await backend.signIn()
  // The page closes while its first request is still out.
  inPage(() => useLoad(() => unwrap(getOrderDetail(20009)), { onLoaded })).close()
  await backend.settled()
  expect(onLoaded).not.toHaveBeenCalled()
})

test('a call that throws keeps its words, but a script’s own error is only logged', async () => {
  const logged = vi.spyOn(console, 'error').mockReturnValue()
  // The plain error carries words meant for the user, so they become the message. The `TypeError`
  // leaves the message empty and goes to the console instead.
  const errors = [new Error('服务暂不可用'), new TypeError('Cannot read properties of null')]
  const loads = errors.map(error => inPage(() => useLoad(() => Promise.reject(error))).result)
  await backend.settled()
  expect(loads.map(({ status, message }) => `${status} ${message}`)).toEqual(['failed 服务暂不可用', 'failed '])
  expect(logged.mock.calls.map(([, error]) => error)).toEqual([errors[1]])
  logged.mockRestore()
})

test('a member’s records wait for the sign-in, and go with the member, also those still under way', async () => {
  const { result: book } = inPage(() => useLoad(() => unwrap(getAddressList()), { member: true }))
  await backend.settled()
  // Without a member no request goes out: the load asks for the sign-in popup and waits as
  // 'signedOut'.
  expect([book.status, useModalStore().auth, await backend.calls(ADDRESSES)]).toEqual(['signedOut', 'smsLogin', []])

  await backend.signIn()
  await backend.settled()
  expect(book.data?.length).toBeGreaterThan(0)

  // The delay keeps the reload under way while the member signs out, so its answer comes when
  // there is nobody to show it to.
  await backend.fail(ADDRESSES, { delayMs: 50 })
  void book.reload()
  useUserStore().logout()
  await backend.settled()
  expect(book).toMatchObject({ status: 'signedOut', data: undefined })
})

test('a covered page forgets the former member at once, and loads when it shows again', async () => {
  const { order, cover, uncover } = await openOrder({ on: 'show', member: true })
  const user = useUserStore()
  await user.getInfo()
  cover()
  await backend.signIn(10005)
  await user.getInfo()
  // The data is gone while the page is still covered, yet the one call is that of the opening: the
  // next waits until the page shows.
  expect([order.data, (await backend.calls(DETAIL)).length]).toEqual([undefined, 1])

  uncover()
  await backend.settled()
  // Order 20009 is not among those of member 10005, so the new read finds none.
  expect(order.status).toBe('missing')
})

test('a member’s record is read again whenever its page is shown again, and nobody notices', async () => {
  await backend.signIn()
  const { result: order, ...page } = inPage(() => useLoad(readInTwoSteps, { member: true }))
  await backend.settled()
  const shield = vi.fn()
  // Watched synchronously, because a shield that came and went within one tick would escape a
  // watcher that waits for the flush.
  onTestFinished(watch(() => messages.loading, shield, { flush: 'sync' }))

  async function readInTwoSteps() {
    // The tone has to be taken before the first await; `alike` then gives it to the second
    // request, so that a quiet read is quiet in both steps.
    const alike = currentTone()
    await unwrap(getAddressList())
    return alike(() => unwrap(getOrderDetail(20009)))
  }

  async function comeBack() {
    page.cover()
    page.uncover()
    await backend.settled()
  }

  // A quiet read that fails leaves the record on screen and says nothing.
  await backend.fail(DETAIL, { status: 500 })
  await comeBack()
  expect(order).toMatchObject({ status: 'ready', data: { id: 20009 } })
  await backend.fail(DETAIL, { answer: { code: 0, data: { id: 20009, items: [], status: 40 } } })
  await comeBack()
  expect(order.data?.status).toBe(40)
  expect([shield.mock.calls, backend.toast()]).toEqual([[], undefined])

  await backend.fail(DETAIL, { answer: { code: 0, data: null } })
  await comeBack()
  // "There is none" is an answer too, so a failed quiet read after it must not turn 'missing' into
  // 'failed'.
  await backend.fail(DETAIL, { status: 500 })
  await comeBack()
  expect(order.status).toBe('missing')

  // The same fault in a reload that was asked for is shown, with both shield and toast.
  await backend.fail(DETAIL, { status: 500 })
  await order.reload()
  expect(shield).toHaveBeenCalled()
  expect(backend.toast()).toBeTruthy()
})

test('a tap that meets the answer of a quiet reload has its shield and its toast', async () => {
  // A browser that was busy drawing the answer takes the waiting tap before any timer.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  await backend.signIn()
  await backend.fail(ADDRESSES, { status: 500 })
  await quietly(() => unwrap(getOrderDetail(20009)))
  // One turn of the event loop runs what the answer has set off, but no `setTimeout`, which stands
  // still here. A quiet tone that needed a timer to end would still hold for the tap.
  await nextTurn()

  const tapped = getAddressList()
  // Looked at before the answer is awaited, since the shield must be up from the moment of the
  // tap.
  expect(messages.loading.count).toBe(1)
  expect(await tapped).toBe(false)
  expect(backend.toast()).toBeTruthy()
})

test('pulling down turns until the slowest load of the page has ended', async () => {
  // Each call of the slow `fetch` puts its own resolver here, so `finish` ends the latest load,
  // the one that the pull has started.
  let finish = () => {}
  const { page, pullDown } = inPage(() => {
    useLoad(() => new Promise<void>(resolve => (finish = resolve)))
    useLoad(async () => 'quick')
  })
  pullDown()
  await backend.settled()
  expect(page.isRefreshing).toBe(true)
  finish()
  await backend.settled()
  expect(page.isRefreshing).toBe(false)
})
