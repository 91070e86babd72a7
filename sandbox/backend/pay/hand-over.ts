// What a submit gives the payer to pay with. Each form names the pay order's number as `out_trade_no`.
import { randomUUID } from 'node:crypto'
import { renderSVG } from 'uqr'
import type { PaySubmitResult } from '@/tamsel/api/pay/order'
import { type Call, defineArea } from '../core/area'
import type { Payment, StoredPayOrder } from './ledger'

export const PAY_HOST = 'pay.voltara.example'

const signedOrder = (trade: string) => ({
  appId: 'wx0000000000000001',
  timeStamp: String(Math.floor(Date.now() / 1000)),
  nonceStr: randomUUID(),
  packageValue: trade,
  signType: 'RSA',
  paySign: btoa(trade),
})

/** An SDK order string, a signed WeChat order, an app link, or a pay page with its QR picture. */
export function handOver(
  { no }: StoredPayOrder,
  { channelCode, channelPrice }: Payment,
  isFromBrowser: boolean,
): Partial<PaySubmitResult> {
  const trade = `out_trade_no=${no}&total_amount=${(channelPrice / 100).toFixed(2)}`
  const provider = channelCode.includes('alipay') ? 'alipay' : 'wechat'
  const page = `https://${PAY_HOST}/${provider}?${trade}`
  switch (channelCode) {
    case 'alipay_app':
      return { displayContent: trade }
    case 'wechat':
      return { displayContent: isFromBrowser ? page : trade }
    case 'polling_alipay_jsapi':
      return { displayContent: `alipays://platformapi/startapp?appId=2026000000000001&${trade}` }
    case 'wx_lite':
    case 'wx_pub':
      return { displayContent: JSON.stringify(signedOrder(trade)) }
    case 'jeepay_wx_pub':
      return { displayContent: JSON.stringify({ data: { url: page } }) }
    default:
      return { displayContent: page, displayQrCode: `https://${PAY_HOST}/qr/${provider}?${trade}` }
  }
}

export default defineArea({
  files: {
    [`GET ${PAY_HOST}/qr/:provider`]: ({ params, request }: Call) =>
      new Response(renderSVG(`https://${PAY_HOST}/${params.provider}${new URL(request.url).search}`, { border: 2 }), {
        headers: { 'content-type': 'image/svg+xml' },
      }),
  },
})
