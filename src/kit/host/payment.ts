import { KitError } from '../error'
import { hostObject } from '.'
import { answerOfSdk } from './abandoned'
import type { MerchantTransfer, WechatPayOrder } from './mini-program'

export interface PaymentRequest {
  provider: 'alipay' | 'wechat'
  /** The order as the backend has signed it for that provider. */
  orderInfo: string
}

/** `reason` is in the SDK's own words, and each SDK has its own for a payer who gave up. */
export type PaymentAnswer = { ok: true } | { ok: false; reason: string }

/** `window.VoltaraPayment`: the payment SDKs that the host carries. */
export interface HostPayment {
  requestPayment(request: PaymentRequest, answer: (result: PaymentAnswer) => void): void
  /** Older hosts lack it. */
  requestMerchantTransfer?(transfer: MerchantTransfer, answer: (result: PaymentAnswer) => void): void
}

export const paymentSdk = () => hostObject<HostPayment>('VoltaraPayment')

/** Lets the user pay in the provider's app. Resolving is the SDK's word only: the backend hears of it by itself. */
export async function requestPayment(request: PaymentRequest) {
  const sdk = paymentSdk()
  if (!sdk) throw new KitError('requestPayment', 'no payment SDK')
  const answer = await answerOfSdk(new Promise<PaymentAnswer>(resolve => sdk.requestPayment(request, resolve)))
  if (!answer.ok) throw new KitError('requestPayment', answer.reason)
}

/** Only "editAddress" answers more than `err_msg`. The spelling is WeChat's. */
interface BridgeAnswer {
  err_msg?: string
  userName?: string
  telNumber?: string
  proviceFirstStageName?: string
  addressCitySecondStageName?: string
  addressCountiesThirdStageName?: string
  addressDetailInfo?: string
}

type BridgeCall<Name, Input> = [call: Name, input: Input, answer: (result: BridgeAnswer) => void]

/** `window.WeixinJSBridge`: what WeChat's own browser gives to a page. */
export interface WechatBridge {
  invoke(
    ...call:
      | BridgeCall<'getBrandWCPayRequest', WechatPayOrder & { appId: string }>
      | BridgeCall<'requestMerchantTransfer', MerchantTransfer>
      | BridgeCall<'editAddress', object>
  ): void
}

/** Lets the user pay inside WeChat's browser. It rejects like `requestPayment`, with "cancel" for a payer who gave up. */
export async function requestWechatBrowserPayment(order: WechatPayOrder & { appId: string }) {
  const bridge = hostObject<WechatBridge>('WeixinJSBridge')
  if (!bridge) throw new KitError('requestPayment', 'no payment bridge')
  const answer = await answerOfSdk(
    new Promise<{ err_msg?: string }>(resolve => bridge.invoke('getBrandWCPayRequest', order, resolve)),
  )
  const ending = answer.err_msg?.split(':')[1] ?? 'no answer'
  if (ending !== 'ok') throw new KitError('requestPayment', ending)
}
