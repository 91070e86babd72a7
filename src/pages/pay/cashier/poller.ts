import { type PayOrder, PayOrderStatus } from '@/tamsel/api/pay/order'
import { createPoller } from '@/tamsel/helper/poller'
import { type Answer, answerOf, payloadOf } from '@/tamsel/request'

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
  const endings: Record<number, typeof onPaid> = {
    [PayOrderStatus.PAID]: onPaid,
    [PayOrderStatus.REFUNDED]: onClosed,
    [PayOrderStatus.CLOSED]: onClosed,
  }

  const poller = createPoller(() => answerOf(getOrder()).then(payloadOf), {
    everyMs: intervalMs,
    atOnce: true,
    onAnswer(order) {
      if (!order) return
      const ending = endings[order.status]
      if (!ending) return onWaiting?.(order)
      poller.stop()
      ending(order)
    },
  })
  return poller
}
