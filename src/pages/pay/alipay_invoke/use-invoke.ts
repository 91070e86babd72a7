import { ref } from 'vue'
import { openInAppWeb } from '@/kit/device'
import { hideLoading, showLoading } from '@/kit/messages'
import { usePage } from '@/kit/pages'
import { offerStorage, peekStorage } from '@/kit/storage'
import { getOrder, isAlreadyPaidCode, PayOrderStatus, type PaySubmitResult, submitOrder } from '@/tamsel/api/pay/order'
import { useExit } from '@/tamsel/composables/use-exit'
import { useLoad } from '@/tamsel/composables/use-load'
import { latestOnly } from '@/tamsel/helper/async'
import { textOf } from '@/tamsel/helper/text'
import { toast } from '@/tamsel/helper/toast'
import { platformName, isInWechat as runsInWechat } from '@/tamsel/platform/name'
import { isCouponPackageOrderType } from '@/tamsel/platform/pay/order-types'
import { isPayPageAddress } from '@/tamsel/platform/pay/pay-links'
import { COUPON_LIST_PAGE } from '@/tamsel/platform/pay/routes'
import { dataOf, Refusal, unwrap } from '@/tamsel/request'
import { toLogin } from '@/tamsel/router'
import { type AlipayInvokeQuery, payDataOf } from './pay-data'

/**
 * A browser leaves the app for the pay page, and may build this page anew on the way back. Without this mark it would
 * send the user straight there again. The return uses it up, so that a reload starts the payment anew.
 */
const LEFT_FROM_KEY = 'pay-page-opened-from'

const PAID: number[] = [PayOrderStatus.PAID, PayOrderStatus.REFUNDED]

/** Submits the pay order of a link, opens its pay page, and finds out how the payment ended. */
export function useInvoke(query: Partial<AlipayInvokeQuery>) {
  const page = usePage()
  const { leave } = useExit()
  const checks = latestOnly()
  const payData = payDataOf(query)
  const isOfficialAccount = platformName() === 'WechatOfficialAccount'
  /** WeChat opens no pay page of another's. There the user scans its code or takes the link to a browser. */
  const isInWechat = runsInWechat()
  const outcome = ref<'paid' | 'unpaid'>()
  const isOutcomeShown = ref(false)

  async function check() {
    if (!payData) return
    const isLatest = checks.begin()
    offerStorage(LEFT_FROM_KEY, undefined)
    showLoading('正在加载中')
    const order = await dataOf(getOrder(payData.id)).finally(hideLoading)
    if (!order || !isLatest()) return
    outcome.value = PAID.includes(order.status) ? 'paid' : 'unpaid'
    if (outcome.value === 'paid' && isCouponPackageOrderType(query.orderType)) leave({ path: COUPON_LIST_PAGE })
    else isOutcomeShown.value = true
  }

  /** `answer` is absent when the backend refused, which the request layer has said, or was not asked. */
  async function start(): Promise<{ answer?: PaySubmitResult; address?: string; isOver?: boolean } | undefined> {
    if (!payData) return undefined
    if (peekStorage(LEFT_FROM_KEY) === page.id) return { isOver: true }
    if (query.payContent && !isInWechat) return { address: query.payContent }
    try {
      const answer = await unwrap(submitOrder(payData))
      return { answer, address: textOf(answer?.displayContent), isOver: !isInWechat && PAID.includes(answer?.status) }
    } catch (error) {
      if (error instanceof Refusal) return { isOver: isAlreadyPaidCode(error.code) }
      throw error
    }
  }

  function openPayPage(address: string) {
    if (!isPayPageAddress(address)) return toast('支付地址无效，请稍后重试')
    offerStorage(LEFT_FROM_KEY, page.id)
    openInAppWeb(address).catch(() => toast('未能打开支付页面，请稍后重试'))
  }

  const payment = useLoad(start, {
    on: 'load',
    member: isOfficialAccount,
    onVisitor: toLogin,
    onLoaded({ address, isOver }) {
      if (isOver) void check()
      else if (address !== undefined && !isInWechat && page.isTop) openPayPage(address)
    },
  })

  return { payData, payment, isInWechat, isOfficialAccount, outcome, isOutcomeShown, check }
}
