import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PayOrder } from '@/tamsel/api/pay/order'
import type { Answer } from '@/tamsel/request'
import { createPayStatusPoller } from './poller'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const withStatus = (status: number) => ({ code: 0, msg: '', data: { id: 7, no: 'P7', price: 100, status } })

async function startPolling() {
  const open: ((answer: Answer<PayOrder> | Promise<never>) => void)[] = []
  const [onPaid, onClosed] = [vi.fn(), vi.fn()]
  const poller = createPayStatusPoller({ getOrder: () => new Promise(resolve => open.push(resolve)), onPaid, onClosed })
  poller.start()
  await vi.advanceTimersByTimeAsync(0)

  async function answer(reply: Answer<PayOrder> | Promise<never>, thenWaitMs = 0) {
    open.shift()?.(reply)
    await vi.advanceTimersByTimeAsync(thenWaitMs)
  }
  return { poller, open, answer, onPaid, onClosed }
}

test('it asks two seconds after each answer, through every failure, until the order has ended', async () => {
  const { open, answer, onPaid, onClosed } = await startPolling()
  await vi.advanceTimersByTimeAsync(60_000)
  await answer(withStatus(0), 1999)
  expect(open).toHaveLength(0)
  await vi.advanceTimersByTimeAsync(1)

  await answer(false, 2000)
  await answer({ ...withStatus(10), code: 500 }, 2000)
  await answer(Promise.reject(new Error('offline')), 2000)
  await answer(withStatus(20), 60_000)
  expect([open.length, onPaid.mock.calls.length, onClosed.mock.calls.length]).toEqual([0, 0, 1])
})

test('a restart drops the answer that was under way, and asks again as soon as that has come', async () => {
  const { poller, open, answer, onPaid } = await startPolling()
  poller.stop()
  poller.start()
  await vi.advanceTimersByTimeAsync(5000)
  expect(open).toHaveLength(1)

  await answer(withStatus(10))
  expect(onPaid).not.toHaveBeenCalled()
  await answer(withStatus(10))
  expect(onPaid).toHaveBeenCalledOnce()
})
