import { expect, onTestFinished, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import * as messages from '@/kit/messages'
import { cancelMovieOrder, getMovieOrderPage } from '@/tamsel/api/movie'
import { useModalStore } from '@/tamsel/stores/modal'
import { awaitsPayment } from '../order-state'
import { useMovieOrder } from './use-movie-order'

const backend = useStandIn()

async function openUnpaid() {
  await backend.signIn()
  const { list } = await getMovieOrderPage({ pageNo: 1, pageSize: 20 })
  const page = inPage(() => useMovieOrder({ id: String(list.find(awaitsPayment)?.id) })).result
  await backend.settled()
  return page
}

test.each([
  ['was carried out', true, 'CLOSED', ''],
  ['never arrived', false, 'PENDING_PAYMENT', '请检查网络后重试'],
])('a cancellation without an answer that %s', async (_, drop, status, error) => {
  vi.spyOn(messages, 'showModal').mockResolvedValue({ confirm: true, cancel: false, content: '' })
  const page = await openUnpaid()
  await backend.fail('/movie/order/cancel', { status: 0, drop })
  await page.cancelUnpaidMovieOrder()
  expect([page.detail.data?.status, page.error]).toEqual([status, error])
})

test('an order whose cancellation is declined stays', async () => {
  vi.spyOn(messages, 'showModal').mockResolvedValue({ confirm: false, cancel: true, content: '' })
  const page = await openUnpaid()
  await page.cancelUnpaidMovieOrder()
  expect(await backend.calls('/movie/order/cancel')).toEqual([])
})

test('an order that has closed elsewhere is not paid', async () => {
  const page = await openUnpaid()
  await cancelMovieOrder(page.detail.data?.id ?? '')
  await page.continueMoviePayment()
  expect([page.detail.data?.status, page.error]).toEqual(['CLOSED', '订单状态已更新，请刷新查看'])
})

test('a session that has ended is left to the login popup', async () => {
  const page = await openUnpaid()
  await backend.expireTokens(true)
  await page.continueMoviePayment()
  expect([page.error, useModalStore().auth]).toEqual(['', 'smsLogin'])
})

test.each(['PAID', 'ISSUING', 'REFUNDING'])('an order that is %s is followed to what comes next', async status => {
  await backend.signIn()
  const [order] = (await getMovieOrderPage({ pageNo: 1, pageSize: 1 })).list
  await backend.fail('/movie/order/get', { answer: { code: 0, data: { ...order, status } } })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const { detail } = inPage(() => useMovieOrder({ id: String(order?.id) })).result
  await backend.settled()
  expect(detail.data?.status).toBe(status)
  await vi.advanceTimersByTimeAsync(10_000)
  await backend.settled()
  expect(detail.data?.status).toBe(order?.status)
})

test.each([
  ['a lost answer', undefined],
  ['a crash', { answer: { code: 500, data: null } }],
])('a payment proof that is settled is read once, and again after %s', async (_fault, fault) => {
  const AUDIT = '/pay/order/personal-qr/audit'
  await backend.signIn()
  const { list } = await getMovieOrderPage({ pageNo: 1, pageSize: 20 })
  const issued = list.find(({ status }) => status === 'ISSUED')
  await backend.fail(AUDIT, fault)
  const { detail } = inPage(() => useMovieOrder({ id: String(issued?.id) })).result
  await backend.settled()
  for (let look = 0; look < 3; look++) {
    await detail.reload()
    await backend.settled()
  }
  expect(await backend.calls(AUDIT)).toHaveLength(2)
})
