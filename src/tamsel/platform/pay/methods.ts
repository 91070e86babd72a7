import type { EnabledChannel, PayChannelCode } from '@/tamsel/api/pay/channel'
import { IMAGE_HOST } from '@/tamsel/config'
import { absoluteMediaUrl } from '@/tamsel/router/url'
import { type PlatformName, platformName } from '../name'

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

/** The SDK is preferred to the pay page. */
const PLAIN_ALIPAY_CHANNELS: PayChannelCode[] = ['alipay_app', 'alipay_wap']

interface Method {
  value: PayChannelCode
  title: string
  picture: string
  /** Where it can be chosen; everywhere when absent. */
  on?: PlatformName[]
}

const APP: PlatformName[] = ['App']
const WECHAT_BROWSER: PlatformName[] = ['WechatOfficialAccount']
const WECHAT_MINI: PlatformName[] = ['WechatMiniProgram']
const ALL_FOUR: PlatformName[] = [...APP, ...WECHAT_BROWSER, ...WECHAT_MINI, 'H5']

const METHODS: Method[] = [
  { value: 'jeepay_wx_pub', title: '微信支付', picture: WECHAT, on: WECHAT_BROWSER },
  { value: 'alipay_wap', title: '支付宝支付', picture: ALIPAY },
  { value: 'personal_qr', title: '支付宝个人', picture: ALIPAY },
  { value: 'polling_alipay_wap', title: '支付宝支付', picture: ALIPAY, on: APP },
  { value: 'polling_alipay_jsapi', title: '支付宝官方支付', picture: ALIPAY, on: APP },
  { value: 'jeepay_alipay_wap', title: '支付宝支付', picture: ALIPAY, on: ALL_FOUR },
  { value: 'jeepay_kdb_alipay_wap', title: '支付宝支付', picture: ALIPAY, on: ALL_FOUR },
  { value: 'mch_wx', title: '商家微信', picture: WECHAT, on: ALL_FOUR },
  { value: 'mch_alipay', title: '商家支付宝', picture: ALIPAY, on: ALL_FOUR },
  { value: 'wallet', title: '余额支付', picture: WALLET },
  { value: 'apple', title: 'Apple Pay', picture: APPLE, on: [] },
  { value: 'mock', title: '模拟支付', picture: WALLET },
  { value: 'jeepay_ysf_alipay_wap', title: '支付宝支付', picture: ALIPAY, on: ALL_FOUR },
  { value: 'jeepay_ysf_wx_lite', title: '微信支付', picture: WECHAT, on: WECHAT_MINI },
  { value: 'jeepay_ysf_wx_pub', title: '微信支付', picture: WECHAT, on: WECHAT_BROWSER },
  { value: 'wx_lite', title: '微信支付', picture: WECHAT, on: WECHAT_MINI },
  { value: 'wx_pub', title: '微信支付', picture: WECHAT, on: [] },
]

/** In the App these methods are switched on by other channels than their own. */
const APP_CHANNELS: Partial<Record<PayChannelCode, PayChannelCode[]>> = {
  alipay_wap: PLAIN_ALIPAY_CHANNELS,
  jeepay_kdb_alipay_wap: ['jeepay_kdb_alipay_app'],
}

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

/** What "alipay" stands for in the App, as the latest method list has settled it. */
export const appAlipayChannel = () => alipayChannel

export const channelCodesOf = (channels: readonly EnabledChannel[]) =>
  channels.map(channel => (typeof channel === 'string' ? channel : channel.channelCode))

/** Every method that the app knows, sorted, with those enabled that the backend's channels allow. */
export function paymentMethodList(channels: readonly EnabledChannel[]): PaymentMethodEntry[] {
  const offered = channelCodesOf(channels)
  const isOffered = (code: PayChannelCode) => offered.includes(code)
  const platform = platformName()
  const isApp = platform === 'App'
  if (isApp) alipayChannel = PLAIN_ALIPAY_CHANNELS.find(isOffered)
  if (platform === 'WechatMiniProgram' && isOffered('jeepay_wx_lite') && !isOffered('wx_lite'))
    console.warn('当前支付应用只开启了 jeepay_wx_lite，商城小程序支付需要开启 wx_lite')

  return METHODS.map(({ value, title, picture, on = [platform] }) => {
    const enabledBy = (isApp && APP_CHANNELS[value]) || [value]
    const disabled = !on.includes(platform) || !enabledBy.some(isOffered)
    const entry = { icon: absoluteMediaUrl(picture, IMAGE_HOST), title, value, disabled }
    return isApp && value === 'alipay_wap' && alipayChannel
      ? { ...entry, value: alipayChannel, channelValue: alipayChannel }
      : entry
  }).sort((one, other) => rankOf(one) - rankOf(other))
}
