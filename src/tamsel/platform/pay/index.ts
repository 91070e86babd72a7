import { getDeviceInfo, openInAppWeb, openUrl } from '@/kit/device'
import { KitError } from '@/kit/error'
import { unlessAbandoned } from '@/kit/host/abandoned'
import { type PaymentRequest, requestPayment } from '@/kit/host/payment'
import { showModal } from '@/kit/messages'
import { currentPage } from '@/kit/pages'
import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import {
  isAlreadyPaidCode,
  type PayOrderType,
  type PayParams,
  pollOrder,
  submitOrder,
  wasPaid,
} from '@/tamsel/api/pay/order'
import { textOf } from '@/tamsel/helper/text'
import { toast } from '@/tamsel/helper/toast'
import { dataOf, type Id, isSuccess, messageOf } from '@/tamsel/request'
import { go, redirect } from '@/tamsel/router'
import { platformName } from '../name'
import { useProvider } from '../provider'
import { type HandlerName, wayToPay } from './handlers'
import { isAlipayStartLink, isPayPageAddress } from './pay-links'
import { alreadyPaidRoute, invokeRoute, type PayRoute, payFailureRoute, paySuccessRoute } from './routes'
import { payInMiniProgram, payInWechatBrowser } from './wechat-pay'

/**
 * - "paid", "failed": the page that says so is taking the cashier's place.
 * - "handedOff": the user pays elsewhere, or the answer was lost, and only the backend will know how that ends.
 * - "stopped": nothing was paid, and the cashier stays as it was.
 */
export type PayOutcome = 'paid' | 'failed' | 'handedOff' | 'stopped'

/** How long the next page or the other app may take to cover the pay button. */
const COVER_MS = 2000

const USER_CANCELLED = {
  alipay: '[paymentAlipay:62001]user cancel',
  wechat: 'cancel',
}

/** Alipay's codes for a payment that may still arrive: "[paymentAlipay:8000]…". A later number may be an amount. */
const ALIPAY_UNDECIDED = /^\D*(8000|6004)\b/

/** The pay orders that Alipay has left undecided since the app started: another payment may be a second one. */
export const undecidedOrders = new Set<string>()

const UNAVAILABLE = '当前支付方式暂不可用'
const WRONG_WECHAT_ACCOUNT = /无效的openid|下单账号与支付账号不一致/

function stop(reason: string): PayOutcome {
  toast(reason)
  return 'stopped'
}

function leaveUndecided(): PayOutcome {
  toast('支付结果待确认，请勿重复支付')
  return 'handedOff'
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

/** A browser goes there in the app's own tab. */
function openPayPage(address: string, provider: '支付宝' | '微信') {
  if (!isPayPageAddress(address)) return stop(`${provider}支付地址为空，请稍后重试`)
  return handOff(openInAppWeb(address), 'open pay page fail', `未能打开${provider}，请稍后重试`)
}

function openAlipayApp(link: string) {
  if (!isAlipayStartLink(link)) return stop('支付宝支付地址无效，请稍后重试')
  return handOff(openUrl(link), 'open polling alipay scheme fail', '未能打开支付宝，请确认已安装支付宝')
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
    const way = wayToPay(payment)
    if (way) return this.payThrough(way.channel, way.handler)
    console.warn('[pay] unsupported payment', { platform: platformName(), payment, orderType, id })
    return stop(payment ? UNAVAILABLE : '请选择支付方式')
  }

  private payThrough(channel: PayChannelCode, name: HandlerName) {
    const submit = (handler: Handler) => this.prepay(channel, handler)
    switch (name) {
      case 'settled':
        return this.prepay(
          channel,
          () => this.succeed(),
          () => this.findOut(),
        )
      case 'alipay':
        return submit(orderInfo =>
          orderInfo
            ? this.payInSdk('alipay', requestPayment({ provider: 'alipay', orderInfo }))
            : stop('支付宝下单信息为空，请稍后重试'),
        )
      case 'appAlipayWap':
        return submit(openAlipayPage)
      case 'appPollingAlipayJsapi':
        return submit(openAlipayApp)
      case 'redirectAliPay':
        return submit(address => openPayPage(address, '支付宝'))
      case 'wechatAppPay':
        return submit(orderInfo => this.payInSdk('wechat', requestPayment({ provider: 'wechat', orderInfo })))
      case 'wechatOfficialAccountPay':
        return submit(content => this.payInSdk('wechat', payInWechatBrowser(content)))
      case 'wechatMiniProgramPay':
        return this.wechatMiniProgramPay()
      case 'wechatH5Pay':
        return submit(content => openPayPage(textOf(JSON.parse(content).data?.url), '微信'))
      case 'wechatWapPay':
      case 'wechatYSFH5Pay':
        return submit(address => openPayPage(address, '微信'))
      case 'copyPayLink':
        return this.copyPayLink(channel)
      case 'misconfigured':
        return stop('当前微信支付渠道配置不可用，请联系平台处理')
      // The merchant's own pay page is no page of this app.
      case 'redirectMchPay':
        return stop(UNAVAILABLE)
    }
  }

  private copyPayLink(payment: PayChannelCode): PayOutcome {
    const { id, orderType, appId } = this
    const { path, params } = invokeRoute({ id, payment, orderType, appId }, this.payParams)
    go(path, params)
    return 'handedOff'
  }

  /** The backend takes the payer's openid from the link that is renewed here, never from the caller. */
  private async wechatMiniProgramPay() {
    if (!(await useProvider('wechat').bindNew())) return stop('微信身份刷新失败，请稍后重试')
    return this.prepay('wx_lite', content => unlessAbandoned(this.askContainer(content), 'handedOff'))
  }

  private async askContainer(content: string) {
    const { ending, text } = await payInMiniProgram(this.id, content)
    if (ending === 'paid') return this.succeed()
    if (ending === 'cancelled') return stop('支付已手动取消')
    toast(text)
    return this.fail()
  }

  private async prepay(channelCode: PayChannelCode, handler: Handler, whenUnanswered?: () => Promise<PayOutcome>) {
    const { id, appId, orderType } = this
    const { merchantOrderId, channelExtras, ...params } = this.payParams
    const body = { ...params, id, appId, channelCode, channelExtras: { ...channelExtras } }
    if (channelCode === 'wx_lite') delete body.channelExtras.openid
    const answer = await submitOrder(body, { showError: false })

    if (whenUnanswered && (!answer || (isSuccess(answer) && !answer.data))) return whenUnanswered()
    if (isSuccess(answer)) return handler(textOf(answer.data.displayContent))
    if (WRONG_WECHAT_ACCOUNT.test(messageOf(answer, ''))) void bindWeixin()
    if (answer && isAlreadyPaidCode(answer.code))
      return this.leave('paid', alreadyPaidRoute(orderType, id, merchantOrderId))
    return stop(messageOf(answer, '发起支付失败'))
  }

  /** Wallet, compute and beans are taken by the submit itself, so without its answer the money may be gone. */
  private async findOut(): Promise<PayOutcome> {
    const order = await dataOf(pollOrder(this.id))
    if (wasPaid(order)) return this.succeed()
    if (order?.id) return stop('发起支付失败')
    return leaveUndecided()
  }

  private payInSdk(provider: PaymentRequest['provider'], paying: Promise<void>) {
    return unlessAbandoned(this.followSdk(provider, paying), 'handedOff')
  }

  private async followSdk(provider: PaymentRequest['provider'], paying: Promise<void>): Promise<PayOutcome> {
    try {
      await paying
      return this.succeed()
    } catch (error) {
      if (error instanceof KitError && error.reason === USER_CANCELLED[provider])
        return provider === 'alipay' ? stop('支付已手动取消') : 'stopped'
      if (error instanceof KitError && provider === 'alipay' && ALIPAY_UNDECIDED.test(error.reason)) {
        undecidedOrders.add(String(this.id))
        return leaveUndecided()
      }
      console.error(`[pay] ${provider} requestPayment fail`, error)
      return this.fail()
    }
  }

  private fail() {
    return this.leave('failed', payFailureRoute(this.orderType, this.id, this.payParams.rechargeOrderId))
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
    // The submit wants a login and has done nothing. The login popup says so.
    if (!(error instanceof Error)) return 'stopped'
    console.error('[pay] submit pay order error', error)
    return stop('发起支付失败，请稍后重试')
  })

  const release = () => openAttempts.delete(attempt)
  if (outcome === 'paid' || outcome === 'handedOff') setTimeout(release, COVER_MS)
  else release()
  return outcome
}
