// Paying inside WeChat, where the backend's `displayContent` is the signed order as JSON.
import { type ContainerPayAnswer, requestContainerPayment, type WechatPayOrder } from '@/kit/host/mini-program'
import { requestWechatBrowserPayment } from '@/kit/host/payment'
import { type ClientPayLogEvent, reportClientPayLog } from '@/tamsel/api/pay/order'
import { answerOf, type Id } from '@/tamsel/request'

type SignedOrder = Omit<WechatPayOrder, 'package'> & { packageValue: string; appId: string }

function orderOf({ timeStamp, nonceStr, packageValue, signType, paySign }: SignedOrder): WechatPayOrder {
  return { timeStamp, nonceStr, package: packageValue, signType, paySign }
}

export function payInWechatBrowser(content: string) {
  const signed: SignedOrder = JSON.parse(content)
  return requestWechatBrowserPayment({ ...orderOf(signed), appId: signed.appId })
}

function failureText({ errMsg, errCode, permissionMsg, detail }: ContainerPayAnswer) {
  const facts = [errMsg, errCode, permissionMsg, detail]
    .map(fact => (fact && typeof fact === 'object' ? JSON.stringify(fact) : String(fact ?? '').trim()))
    .filter(Boolean)
  return facts.join('；') || '微信支付拉起失败'
}

/** The backend hears of every step, because it cannot see why a container refuses an order. */
export async function payInMiniProgram(payOrderId: Id, content: string) {
  const signed: SignedOrder = JSON.parse(content)
  const { timeStamp, nonceStr, packageValue, paySign, signType = '' } = signed
  const fields = { timeStamp: !!timeStamp, nonceStr: !!nonceStr, packageValue: !!packageValue, paySign: !!paySign }
  const report = (event: ClientPayLogEvent['event'], { errCode = '', errMsg = '' }: ContainerPayAnswer = {}) =>
    void answerOf(reportClientPayLog({ payOrderId, event, errCode, errMsg, signType, fields }))

  report('invoke')
  const answer = await requestContainerPayment(orderOf(signed))
  const isPaid = answer.errMsg === 'requestPayment:ok'
  report(isPaid ? 'success' : 'fail', answer)
  if (isPaid) return { ending: 'paid' } as const
  console.error('[pay] wx requestPayment fail', answer)
  if (answer.errMsg === 'requestPayment:fail cancel') return { ending: 'cancelled' } as const
  return { ending: 'failed', text: failureText(answer) } as const
}
