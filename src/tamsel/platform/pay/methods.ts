import { hasPaymentSdk } from '@/kit/payment'
import type { EnabledChannel, PayChannelCode } from '@/tamsel/api/pay/channel'
import { IMAGE_HOST } from '@/tamsel/config'
import { absoluteMediaUrl } from '@/tamsel/router/url'

export interface PaymentMethodEntry {
  /** A full address, for `su-image` or `cdn`. */
  icon: string
  title: string
  value: PayChannelCode
  disabled: boolean
  /** Only on the entry that stands for the plain Alipay channels. */
  channelValue?: PayChannelCode
}

const WECHAT = '/static/img/shop/pay/wechat.png'
const ALIPAY = '/static/mall-assets-v20260908/pay/20260908/alipay.svg'
const WALLET = '/static/img/shop/pay/wallet.png'
const APPLE = '/static/img/shop/pay/apple.png'

const PLAIN_ALIPAY_CHANNELS: PayChannelCode[] = ['alipay_app', 'alipay_wap']

interface Method {
  value: PayChannelCode
  title: string
  picture: string
  /** The channels that switch the method on; its own when absent. Those of WeChat's own platforms have none. */
  enabledBy?: PayChannelCode[]
}

const METHODS: Method[] = [
  { value: 'jeepay_wx_pub', title: '微信支付', picture: WECHAT, enabledBy: [] },
  { value: 'alipay_wap', title: '支付宝支付', picture: ALIPAY, enabledBy: PLAIN_ALIPAY_CHANNELS },
  { value: 'personal_qr', title: '支付宝个人', picture: ALIPAY },
  { value: 'polling_alipay_wap', title: '支付宝支付', picture: ALIPAY },
  { value: 'polling_alipay_jsapi', title: '支付宝官方支付', picture: ALIPAY },
  { value: 'jeepay_alipay_wap', title: '支付宝支付', picture: ALIPAY },
  { value: 'jeepay_kdb_alipay_wap', title: '支付宝支付', picture: ALIPAY, enabledBy: ['jeepay_kdb_alipay_app'] },
  { value: 'mch_wx', title: '商家微信', picture: WECHAT },
  { value: 'mch_alipay', title: '商家支付宝', picture: ALIPAY },
  { value: 'wallet', title: '余额支付', picture: WALLET },
  { value: 'apple', title: 'Apple Pay', picture: APPLE, enabledBy: [] },
  { value: 'mock', title: '模拟支付', picture: WALLET },
  { value: 'jeepay_ysf_alipay_wap', title: '支付宝支付', picture: ALIPAY },
  { value: 'jeepay_ysf_wx_lite', title: '微信支付', picture: WECHAT, enabledBy: [] },
  { value: 'jeepay_ysf_wx_pub', title: '微信支付', picture: WECHAT, enabledBy: [] },
  { value: 'wx_lite', title: '微信支付', picture: WECHAT, enabledBy: [] },
  { value: 'wx_pub', title: '微信支付', picture: WECHAT, enabledBy: [] },
]

/** These come first; all others follow in the order of `METHODS`. */
const PAYMENT_METHOD_ORDER: PayChannelCode[] = [
  'wx_lite',
  'wx_pub',
  'jeepay_wx_pub',
  'polling_alipay_jsapi',
  'polling_alipay_wap',
  ...PLAIN_ALIPAY_CHANNELS,
]

const rankOf = ({ value }: PaymentMethodEntry) =>
  PAYMENT_METHOD_ORDER.includes(value) ? PAYMENT_METHOD_ORDER.indexOf(value) : PAYMENT_METHOD_ORDER.length

let alipayChannel: PayChannelCode | undefined

/** What "alipay" stands for, as the latest method list has settled it. */
export const appAlipayChannel = () => alipayChannel

export const channelCodesOf = (channels: readonly EnabledChannel[]) =>
  channels.map(channel => (typeof channel === 'string' ? channel : channel.channelCode))

/** Every method that the app knows, sorted, with those enabled that the backend's channels allow. */
export function paymentMethodList(channels: readonly EnabledChannel[]): PaymentMethodEntry[] {
  const offered = channelCodesOf(channels)
  const isOffered = (code: PayChannelCode) => offered.includes(code)
  // The SDK is preferred to the pay page, except in a browser, which has none.
  alipayChannel = !hasPaymentSdk() && isOffered('alipay_wap') ? 'alipay_wap' : PLAIN_ALIPAY_CHANNELS.find(isOffered)

  return METHODS.map(({ value, title, picture, enabledBy = [value] }) => {
    const entry = { icon: absoluteMediaUrl(picture, IMAGE_HOST), title, value, disabled: !enabledBy.some(isOffered) }
    return value === 'alipay_wap' && alipayChannel
      ? { ...entry, value: alipayChannel, channelValue: alipayChannel }
      : entry
  }).sort((one, other) => rankOf(one) - rankOf(other))
}
