import { computed, onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { canPayBenefitCash } from '@/biz/benefit/payment'
import { showModal } from '@/kit/messages'
import { onShow, usePage } from '@/kit/pages'
import { type BenefitOrder, orderByPay } from '@/tamsel/api/benefit'
import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import { getOrder, type PayOrder, PayOrderStatus, type PayParams, pollOrder } from '@/tamsel/api/pay/order'
import { useExit } from '@/tamsel/composables/use-exit'
import { toTimestamp } from '@/tamsel/helper/date'
import { decimalOf } from '@/tamsel/helper/number'
import { toast } from '@/tamsel/helper/toast'
import { type PayOutcome, pay, undecidedOrders } from '@/tamsel/platform/pay'
import { isBenefitOrderType } from '@/tamsel/platform/pay/order-types'
import { benefitOrderRoute } from '@/tamsel/platform/pay/routes'
import { type Id, quietly, unwrap } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { isPhoneOrPowerTopUp, isWalletTopUp } from './order-types'
import { createPayStatusPoller } from './poller'
import { type OrderQuery, settledOrderType } from './query'
import { afterPaymentRoute, foundPaidRoute } from './routes'
import { type CashierPayStatus, statusAfterFailure } from './view'

const CONFIRM_PAYMENT = { title: '提示', content: '确定要支付吗?' }
const CONFIRM_SECOND = { title: '支付结果待确认', content: '此前付款可能仍会到账，再次支付可能重复扣款。确定要支付吗?' }

export type CashierOrder = ReturnType<typeof usePayOrder>

/** A pay order from its load to its end: it is launched from here, watched, and left for the page that follows. */
export function usePayOrder(query: OrderQuery) {
  const page = usePage()
  const user = useUserStore()
  const { leave, isLeaving } = useExit()

  const payStatus = ref<CashierPayStatus>('checking')
  const record = shallowRef<PayOrder>()
  const benefitOrder = shallowRef<BenefitOrder>()
  /** When the time to pay ends by the phone's own clock, which may be wrong. */
  const deadline = ref<number>()
  /** By the backend's last word. The page may have expired by its own clock while a payment was still under way. */
  const isOpen = ref(false)
  const attempt = ref<PayOutcome | 'running'>()
  const wasHandedOff = ref(false)
  /** Until the backend has said so, a page that is shown again does not know what became of its order meanwhile. */
  const isBack = ref(false)

  const id = computed(() => record.value?.id ?? query.id ?? '')
  const orderType = computed(() => settledOrderType(query.orderType, record.value?.channelOrderType))
  const merchantOrderId = computed(() => record.value?.merchantOrderId ?? undefined)
  const rechargeOrderId = computed(
    () => query.rechargeOrderId || (isWalletTopUp(orderType.value) && merchantOrderId.value) || '',
  )
  const identity = computed(() => ({
    id: id.value,
    orderType: orderType.value,
    merchantOrderId: merchantOrderId.value,
    pointOrder: query.pointOrder,
  }))

  function settle(status: CashierPayStatus) {
    payStatus.value = status
    isOpen.value = status === 'payable'
  }

  /** Leaves for the benefit order unless that still asks for exactly this price. Fails when it cannot be read. */
  async function confirmBenefitCash() {
    benefitOrder.value = await orderByPay(id.value)
    const takesCash = canPayBenefitCash(benefitOrder.value, record.value?.price ?? 0)
    if (!takesCash) leave(benefitOrderRoute(id.value))
    return takesCash
  }

  function judge({ status }: PayOrder) {
    const isRefunded = status === PayOrderStatus.REFUNDED
    if (status === PayOrderStatus.CLOSED || (isRefunded && isWalletTopUp(orderType.value))) return settle('expired')
    if (status !== PayOrderStatus.PAID && !isRefunded) return settle('payable')
    settle('paid')
    leave(foundPaidRoute(identity.value))
  }

  async function take(order: PayOrder) {
    record.value = order
    const secondsLeft = decimalOf(order.cancelTime)?.toNumber()
    const closesAt = toTimestamp(order.expireTime)
    // 0 may also mean that nobody has counted.
    const isCounted = secondsLeft !== undefined && (secondsLeft !== 0 || !closesAt)
    deadline.value = isCounted ? Date.now() + secondsLeft * 1000 : closesAt
    if (!isBenefitOrderType(orderType.value) || (await confirmBenefitCash())) judge(order)
  }

  /** Resolves whether the order can be paid now. */
  async function load(payOrderId = query.id) {
    try {
      const order = await unwrap(getOrder(payOrderId, true))
      if (order) await take(order)
      else settle('notFound')
    } catch (error) {
      console.warn('[pay] The order did not load', error)
      settle(statusAfterFailure(error))
    }
    return payStatus.value === 'payable' && !isLeaving.value
  }

  /** The user may have gone, or the order have ended, while an answer or a dialog was awaited. */
  const mayLaunch = () => page.isTop && payStatus.value === 'payable'

  /** The wallet always asks first: every other channel has its own confirmation, or was confirmed as a deduction. */
  async function launch(channel: PayChannelCode, params: PayParams, appId?: Id) {
    if (!mayLaunch()) return
    attempt.value = 'running'
    const question = undecidedOrders.has(String(id.value)) ? CONFIRM_SECOND : channel === 'wallet' && CONFIRM_PAYMENT
    const isMeant = !question || (await showModal(question)).confirm
    attempt.value = isMeant && mayLaunch() ? await pay(channel, orderType.value, id.value, appId, params) : 'stopped'
    wasHandedOff.value ||= attempt.value === 'handedOff'
    if (attempt.value === 'paid') settle('paid')
  }

  /** Asks on every return, and polls while money may arrive from outside: after a hand-off, and whenever `isExpected`. */
  function watchForPayment(isExpected = () => false, onWaiting?: (order: PayOrder) => void) {
    const awaitsMoney = () => wasHandedOff.value || isExpected()
    const ask = () => pollOrder(id.value)
    const poller = createPayStatusPoller({
      // Whoever has paid waits for this answer, and is asked to sign in for it.
      getOrder: () => (awaitsMoney() ? ask() : quietly(ask)),
      onWaiting(order) {
        const hasNewPrice = order.price > 0 && order.price !== record.value?.price
        // The phone's clock may have been changed meanwhile, too.
        if (isBack.value || hasNewPrice)
          quietly(() => take(order)).catch(error => console.warn('[pay] The order is as it was', error))
        isBack.value = false
        onWaiting?.(order)
      },
      onPaid() {
        settle('paid')
        leave(afterPaymentRoute(identity.value))
      },
      onClosed({ status }) {
        const ending = status === PayOrderStatus.REFUNDED ? '订单已退款' : '订单已关闭'
        const isTopUp = isWalletTopUp(orderType.value) || isPhoneOrPowerTopUp(orderType.value)
        if (payStatus.value === 'payable') toast(`${ending}，请重新发起${isTopUp ? '充值' : ''}`)
        settle('expired')
      },
    })
    // A running attempt has the word: were both to see the payment, two pages would follow each other.
    const mayPoll = () =>
      user.isLogin && page.isShown && isOpen.value && attempt.value !== 'running' && !isLeaving.value
    watch(
      () => mayPoll() && (isBack.value || awaitsMoney()),
      polls => (polls ? poller.start() : poller.stop()),
    )
    onShow(() => {
      isBack.value = isOpen.value
    })
    onScopeDispose(poller.stop)
  }

  return reactive({
    payStatus,
    record,
    benefitOrder,
    deadline,
    id,
    orderType,
    merchantOrderId,
    rechargeOrderId,
    identity,
    isLeaving,
    load,
    settle,
    confirmBenefitCash,
    launch,
    watchForPayment,
    leave,
  })
}
