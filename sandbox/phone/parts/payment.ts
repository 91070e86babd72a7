// The payer's side: Alipay and WeChat Pay as SDKs, and Alipay as the owner of its pay pages and links.

import type { ContainerPayAnswer, MerchantTransfer, WechatPayOrder } from '@/kit/host/mini-program'
import type { HostPayment, PaymentAnswer } from '@/kit/host/payment'
import { provideHostObject } from '../host'
import { answerLater } from '../script'
import { presentSheet } from '../sheet'
import { claimAddresses, isAppInstalled, visitOtherApp } from './runtime'

const PROVIDERS = {
  alipay: { title: '支付宝', cancelled: '[paymentAlipay:62001]user cancel' },
  wechat: { title: '微信支付', cancelled: 'cancel' },
}

type Ending = 'pays' | 'cancels' | 'fails'

/** Shows the trade that the stand-in backend has named in this query. A payment is booked there before it is answered. */
async function askPayer(title: string, trade: URLSearchParams, otherChoices: Record<string, Ending>): Promise<Ending> {
  const payOrderId = trade.get('out_trade_no')
  const text = `¥${trade.get('total_amount')}\n单号 ${payOrderId}`
  const choice = await presentSheet<Ending>({ title, text, choices: { 确认付款: 'pays', ...otherChoices } })
  if (choice !== 'pays') return choice
  const booking = await fetch('/__sandbox/payerPays', { method: 'POST', body: JSON.stringify({ payOrderId }) })
  return booking.ok && (await booking.json()).successTime ? 'pays' : 'fails'
}

const payInSheet = (title: string, trade: string) =>
  askPayer(title, new URLSearchParams(trade), { 付款失败: 'fails', 取消付款: 'cancels' })

/** The money moves when the app has the backend ask after the transfer. */
export function acceptTransfer(transfer: MerchantTransfer) {
  const text = `商家转账 ¥${new URLSearchParams(transfer.package).get('amount')}`
  return presentSheet<'ok' | 'cancel'>({ title: '微信收款', text, choices: { 收下: 'ok', 取消: 'cancel' } })
}

provideHostObject<HostPayment>('VoltaraPayment', {
  requestPayment: (request, reply) =>
    answerLater('requestPayment', request, reply, async (): Promise<PaymentAnswer> => {
      const { title, cancelled } = PROVIDERS[request.provider]
      const end = await payInSheet(title, request.orderInfo)
      return end === 'pays' ? { ok: true } : { ok: false, reason: end === 'cancels' ? cancelled : 'declined' }
    }),
  requestMerchantTransfer: (transfer, reply) =>
    answerLater('requestMerchantTransfer', transfer, reply, async (): Promise<PaymentAnswer> => {
      const end = await acceptTransfer(transfer)
      return end === 'ok' ? { ok: true } : { ok: false, reason: end }
    }),
})

const CONTAINER_ANSWERS: Record<Ending, ContainerPayAnswer> = {
  pays: { errMsg: 'requestPayment:ok' },
  cancels: { errMsg: 'requestPayment:fail cancel' },
  fails: { errMsg: 'requestPayment:fail declined', errCode: -1 },
}

export const payInContainer = async (order: WechatPayOrder) =>
  CONTAINER_ANSWERS[await payInSheet(PROVIDERS.wechat.title, order.package)]

export async function payInBrowser(order: WechatPayOrder) {
  const end = await payInSheet(PROVIDERS.wechat.title, order.package)
  return { err_msg: `get_brand_wcpay_request:${{ pays: 'ok', cancels: 'cancel', fails: 'fail' }[end]}` }
}

const payElsewhere = (url: string) =>
  visitOtherApp(() =>
    askPayer(PROVIDERS.alipay.title, new URL(url).searchParams, { '不付款，返回 Voltara': 'cancels' }),
  )

// A link that names a `certifyId` is a real-name check.
claimAddresses(/^(alipays:(?!.*certifyId)|https:\/\/pay\.voltara\.example\/)/i, url => {
  const ok = url.startsWith('https:') || isAppInstalled('alipay')
  if (ok) void payElsewhere(url)
  return { ok }
})
