import { type Id, request } from '@/tamsel/request'

export type PayChannelCode =
  // Settled by the backend itself.
  | 'compute'
  | 'plimbit'
  | 'wallet'
  | 'mock'
  // Paid by transfer and proven with a screenshot.
  | 'personal_qr'
  // Paid outside the app.
  | 'alipay'
  | 'alipay_app'
  | 'alipay_wap'
  | 'polling_alipay_wap'
  | 'polling_alipay_jsapi'
  | 'jeepay_alipay_wap'
  | 'jeepay_kdb_alipay_app'
  | 'jeepay_kdb_alipay_wap'
  | 'jeepay_ysf_alipay_wap'
  | 'mch_alipay'
  | 'wechat'
  | 'wx_lite'
  | 'wx_pub'
  | 'jeepay_wx_pub'
  | 'jeepay_wx_lite'
  | 'jeepay_ysf_wx_lite'
  | 'jeepay_ysf_wx_pub'
  | 'mch_wx'
  | 'apple'

/** How much of a price beans may pay. */
export interface PlimbitSettings {
  comboPayEnabled?: boolean | number | string | null
  /** Percent of the price. */
  comboPayMaxRate?: number | null
  comboPayPlimbitPerYuan?: number | null
  /** A further cap in fen; 0 is a cap too. */
  maxPlimbitDeductPrice?: number | null
}

export type EnabledChannel = PayChannelCode | { channelCode: PayChannelCode }

export interface EnabledChannels extends PlimbitSettings {
  appId?: Id
  channelList?: EnabledChannel[]
}

/** The channels of a pay app. */
export const getEnableChannelCodeList2 = (appId: Id) =>
  request<EnabledChannels>({ url: '/pay/channel/get-enable-code-list', method: 'GET', params: { appId } })

/** The channels of an order whose pay app isn't known; `type` is its order type. */
export const getEnableChannelCodeList = (params: { type: number | string; merchantOrderId?: Id }) =>
  request<EnabledChannels>({ url: '/mpay/app/get-enable-list', method: 'GET', params })
