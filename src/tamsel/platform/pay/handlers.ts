// Which way a channel is paid on which platform.
import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import { type PlatformName, platformName } from '../name'
import { appAlipayChannel } from './methods'

export type HandlerName =
  /** The backend settles it with the submit. */
  | 'settled'
  | 'alipay'
  | 'appAlipayWap'
  | 'appPollingAlipayJsapi'
  | 'redirectAliPay'
  | 'wechatAppPay'
  | 'wechatOfficialAccountPay'
  | 'wechatMiniProgramPay'
  | 'wechatWapPay'
  | 'wechatH5Pay'
  | 'wechatYSFH5Pay'
  | 'copyPayLink'
  | 'redirectMchPay'
  /** The backend offers it, but no mini program can pay through it. */
  | 'misconfigured'

/** The columns of `HANDLERS`. No other platform can pay. */
const PAYING_PLATFORMS: PlatformName[] = ['App', 'WechatOfficialAccount', 'WechatMiniProgram', 'H5']

const _ = undefined

// biome-ignore format: one channel a line reads as the table it is
const HANDLERS: Partial<Record<PayChannelCode, (HandlerName | undefined)[]>> = {
  compute:               ['settled',               'settled',                  'settled',              'settled'],
  plimbit:               ['settled',               'settled',                  'settled',              'settled'],
  wallet:                ['settled',               'settled',                  'settled',              'settled'],
  mock:                  ['settled',               'settled',                  'settled',              'settled'],
  wechat:                ['wechatAppPay',          _,                          _,                      'wechatWapPay'],
  wx_pub:                [_,                       'wechatOfficialAccountPay', _,                      _],
  wx_lite:               [_,                       _,                          'wechatMiniProgramPay', _],
  alipay_app:            ['alipay',                _,                          _,                      _],
  alipay_wap:            ['appAlipayWap',          'redirectAliPay',           'copyPayLink',          'redirectAliPay'],
  polling_alipay_wap:    ['appAlipayWap',          _,                          _,                      _],
  polling_alipay_jsapi:  ['appPollingAlipayJsapi', _,                          _,                      _],
  jeepay_alipay_wap:     ['appAlipayWap',          'redirectAliPay',           'copyPayLink',          'redirectAliPay'],
  jeepay_kdb_alipay_wap: [_,                       'redirectAliPay',           'copyPayLink',          'redirectAliPay'],
  jeepay_ysf_alipay_wap: [_,                       'copyPayLink',              'copyPayLink',          'copyPayLink'],
  jeepay_wx_pub:         [_,                       'wechatH5Pay',              _,                      _],
  jeepay_wx_lite:        [_,                       _,                          'misconfigured',        _],
  jeepay_ysf_wx_lite:    [_,                       _,                          'copyPayLink',          _],
  jeepay_ysf_wx_pub:     [_,                       'wechatYSFH5Pay',           _,                      'wechatYSFH5Pay'],
  mch_wx:                [_,                       'redirectMchPay',           'redirectMchPay',       'redirectMchPay'],
  mch_alipay:            [_,                       'redirectMchPay',           'redirectMchPay',       'redirectMchPay'],
}

const WECHAT_CHANNELS: Partial<Record<PlatformName, PayChannelCode>> = {
  WechatOfficialAccount: 'wx_pub',
  WechatMiniProgram: 'wx_lite',
}

/** "alipay" and "wechat" leave the channel to the platform. */
function channelFor(payment: PayChannelCode | '', platform: PlatformName) {
  if (payment === 'alipay') return platform === 'App' ? appAlipayChannel() : 'alipay_wap'
  return payment === 'wechat' ? (WECHAT_CHANNELS[platform] ?? payment) : payment
}

/** The channel to submit and what pays it; nothing when this platform cannot. */
export function wayToPay(payment: PayChannelCode | '', platform = platformName()) {
  const channel = channelFor(payment, platform)
  const handler = channel && HANDLERS[channel]?.[PAYING_PLATFORMS.indexOf(platform)]
  return channel && handler ? { channel, handler } : undefined
}
