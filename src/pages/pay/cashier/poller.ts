import { type PayOrder, PayOrderStatus } from '@/tamsel/api/pay/order'
import { latestOnly } from '@/tamsel/helper/async'
import { type Answer, answerOf } from '@/tamsel/request'
import { payloadOf } from './answers'

interface PollerOptions {
  getOrder(): Promise<Answer<PayOrder | null>>
  onPaid(order: PayOrder): void
  /** Closed or refunded. */
  onClosed(order: PayOrder): void
  onWaiting?(order: PayOrder): void
  /** From an answer to the next question. */
  intervalMs?: number
}

/** Asks for a pay order until it has ended, however often that fails, with one question open at a time. */
export function createPayStatusPoller({ getOrder, onPaid, onClosed, onWaiting, intervalMs = 2000 }: PollerOptions) {
  const runs = latestOnly()
  let isRunning = false
  let question: Promise<PayOrder | null | undefined> | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  const endings: Record<number, typeof onPaid> = {
    [PayOrderStatus.PAID]: onPaid,
    [PayOrderStatus.REFUNDED]: onClosed,
    [PayOrderStatus.CLOSED]: onClosed,
  }

  async function poll(isCurrentRun: () => boolean) {
    // A run that was stopped may have left its question open.
    await question
    if (!isCurrentRun()) return
    question = answerOf(getOrder()).then(payloadOf)
    const order = await question
    if (!isCurrentRun()) return

    const ending = order ? endings[order.status] : undefined
    if (ending) stop()
    else timer = setTimeout(poll, intervalMs, isCurrentRun)
    if (order) (ending ?? onWaiting)?.(order)
  }

  function start() {
    if (isRunning) return
    isRunning = true
    void poll(runs.begin())
  }

  function stop() {
    isRunning = false
    runs.cancel()
    clearTimeout(timer)
  }

  return { start, stop }
}
