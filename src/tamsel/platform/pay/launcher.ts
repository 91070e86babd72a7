import { onAppShow } from '@/kit/app'
import { getDeviceInfo, openInAppWeb, openUrl } from '@/kit/device'
import { KitError } from '@/kit/error'
import { showModal } from '@/kit/messages'
import { currentPage } from '@/kit/pages'
import { type PaymentRequest, requestPayment } from '@/kit/payment'
import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import { isAlreadyPaidCode, type PayOrderType, type PayParams, submitOrder } from '@/tamsel/api/pay/order'
import { textOf } from '@/tamsel/helper/text'
import { toast } from '@/tamsel/helper/toast'
import { answerOf, type Id, isSuccess, messageOf } from '@/tamsel/request'
import { redirect } from '@/tamsel/router'
import { useProvider } from '../provider'
import { appAlipayChannel } from './methods'
import { isAlipayStartLink, isPayPageAddress } from './pay-links'
import { alreadyPaidRoute, type PayRoute, payFailureRoute, paySuccessRoute } from './routes'

/**
 * - "paid", "failed": the page that says so is taking the cashier's place.
 * - "handedOff": the user pays elsewhere, and only the backend will know how that ends.
 * - "stopped": nothing was paid, and the cashier stays as it was.
 */
export type PayOutcome = 'paid' | 'failed' | 'handedOff' | 'stopped'

/** How long the next page or the other app may take to cover the pay button. */
const COVER_MS = 2000

/** How long an SDK may take to answer once the payer is back in the app. */
const SDK_ANSWER_MS = 2000

const USER_CANCELLED = {
  alipay: '[paymentAlipay:62001]user cancel',
  wechat: 'cancel',
}

const WRONG_WECHAT_ACCOUNT = /无效的openid|下单账号与支付账号不一致/

function stop(reason: string): PayOutcome {
  toast(reason)
  return 'stopped'
}

async function bindWeixin() {
  const { confirm } = await showModal({ title: '微信支付', content: '请先绑定微信再使用微信支付' })
  if (confirm) await useProvider('wechat').bindNew()
}

async function handOff(opening: Promise<void>, logText: string, refusalText: string): Promise<PayOutcome> {
  try {
    await opening
    return 'handedOff'
  } catch (error) {
    console.error(`[pay] ${logText}`, error)
    return stop(error instanceof KitError ? refusalText : '未能打开支付宝，请稍后重试')
  }
}

function openAlipayPage(address: string) {
  if (!isPayPageAddress(address)) return stop('支付宝支付地址为空，请稍后重试')
  const open = getDeviceInfo().osName.toLowerCase() === 'android' ? openInAppWeb : openUrl
  return handOff(open(address), 'open alipay wap url fail', '未能打开支付宝，请稍后重试')
}

function openAlipayApp(link: string) {
  if (!isAlipayStartLink(link)) return stop('支付宝支付地址无效，请稍后重试')
  return handOff(openUrl(link), 'open polling alipay scheme fail', '未能打开支付宝，请确认已安装支付宝')
}

/** An SDK never answers a payer who comes back through the app switcher. Then only the backend knows how it ended. */
function unlessAbandoned(sdkOutcome: Promise<PayOutcome>) {
  return new Promise<PayOutcome>(resolve => {
    const stopListening = onAppShow(() => setTimeout(resolve, SDK_ANSWER_MS, 'handedOff'))
    void sdkOutcome.then(resolve).finally(stopListening)
  })
}

/** What a channel does with the `displayContent` of an accepted submit. */
type Handler = (content: string) => PayOutcome | Promise<PayOutcome>

/** One attempt to pay a pay order through one channel. It tells the user of every end itself, and never polls. */
class PayLauncher {
  private readonly cashier = currentPage()

  constructor(
    private readonly payment: PayChannelCode | '',
    private readonly orderType: PayOrderType,
    private readonly id: Id,
    private readonly appId: Id | undefined,
    private readonly payParams: PayParams,
  ) {}

  async payAction(): Promise<PayOutcome> {
    const { payment, orderType, id } = this
    const channel = payment === 'alipay' ? appAlipayChannel() : payment
    const handler = channel && this.handlerOf(channel)
    if (channel && handler) return this.prepay(channel, handler)
    console.warn('[pay] unsupported payment', { platform: 'App', payment, orderType, id })
    return stop(payment ? '当前支付方式暂不可用' : '请选择支付方式')
  }

  private handlerOf(channel: PayChannelCode): Handler | undefined {
    switch (channel) {
      case 'compute':
      case 'plimbit':
      case 'wallet':
      case 'mock':
        return () => this.succeed()
      case 'alipay_app':
        return orderInfo =>
          orderInfo ? this.payInSdk({ provider: 'alipay', orderInfo }) : stop('支付宝下单信息为空，请稍后重试')
      case 'wechat':
        return orderInfo => this.payInSdk({ provider: 'wechat', orderInfo })
      case 'alipay_wap':
      case 'polling_alipay_wap':
      case 'jeepay_alipay_wap':
        return openAlipayPage
      case 'polling_alipay_jsapi':
        return openAlipayApp
      default:
        return undefined
    }
  }

  private async prepay(channelCode: PayChannelCode, handler: Handler) {
    const { id, appId, orderType } = this
    const { merchantOrderId, channelExtras, ...params } = this.payParams
    const body = { ...params, id, appId, channelCode, channelExtras: { ...channelExtras } }
    const answer = await answerOf(submitOrder(body, { showError: false }))

    if (isSuccess(answer)) return handler(textOf(answer.data.displayContent))
    if (WRONG_WECHAT_ACCOUNT.test(messageOf(answer, ''))) void bindWeixin()
    if (answer && isAlreadyPaidCode(answer.code))
      return this.leave('paid', alreadyPaidRoute(orderType, id, merchantOrderId))
    return stop(messageOf(answer, '发起支付失败'))
  }

  private payInSdk(request: PaymentRequest) {
    return unlessAbandoned(this.askSdk(request))
  }

  private async askSdk(request: PaymentRequest): Promise<PayOutcome> {
    try {
      await requestPayment(request)
      return this.succeed()
    } catch (error) {
      if (error instanceof KitError && error.reason === USER_CANCELLED[request.provider])
        return request.provider === 'alipay' ? stop('支付已手动取消') : 'stopped'
      console.error(`[pay] ${request.provider} requestPayment fail`, error)
      return this.leave('failed', payFailureRoute(this.orderType, this.id, this.payParams.rechargeOrderId))
    }
  }

  private succeed() {
    return this.leave('paid', paySuccessRoute(this.orderType, this.id))
  }

  /** The back key or the cashier's own poll may have been quicker; a page that is not the cashier is never replaced. */
  private leave(outcome: 'paid' | 'failed', { path, params }: PayRoute): PayOutcome {
    if (currentPage() === this.cashier) redirect(path, params)
    else toast(outcome === 'paid' ? '支付成功' : '支付失败')
    return outcome
  }
}

const openAttempts = new Set<string>()

/** Pays a pay order. It never rejects, and ignores the call while an attempt for the same pay order is open. */
export async function pay(
  payment: PayChannelCode | '',
  orderType: PayOrderType,
  id: Id,
  appId?: Id,
  payParams: PayParams = {},
): Promise<PayOutcome> {
  const attempt = String(id)
  if (openAttempts.has(attempt)) return 'stopped'
  openAttempts.add(attempt)

  const outcome = await new PayLauncher(payment, orderType, id, appId, payParams).payAction().catch(error => {
    console.error('[pay] submit pay order error', error)
    return stop('发起支付失败，请稍后重试')
  })

  const release = () => openAttempts.delete(attempt)
  if (outcome === 'paid' || outcome === 'handedOff') setTimeout(release, COVER_MS)
  else release()
  return outcome
}
