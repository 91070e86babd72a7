import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import type { PaySubmitRequest } from '@/tamsel/api/pay/order'
import { absoluteMediaUrl } from '@/tamsel/router/url'

export type AlipayInvokeQuery = Record<
  'id' | 'payment' | 'orderType' | 'appId' | 'usePlimbit' | 'plimbitDeductPrice' | 'payContent',
  string
>

/** Anybody can write this page's address, and these channels would spend the member's money without a question. */
const NEVER_BY_LINK = ['wallet', 'compute', 'plimbit', 'mock', 'personal_qr']

/** Longer than any address of a QR picture, and shorter than any picture. */
const LONGEST_QR_ADDRESS = 200

function beansOf({ usePlimbit = '', plimbitDeductPrice }: Partial<AlipayInvokeQuery>) {
  const fen = Math.floor(Number(plimbitDeductPrice))
  const applies = ['1', 'true'].includes(usePlimbit) && Number.isFinite(fen) && fen > 0
  return applies && { usePlimbit: true, plimbitDeductPrice: fen }
}

/** What to submit; nothing without a pay order, or for a channel that no link may choose. */
export function payDataOf(query: Partial<AlipayInvokeQuery>): PaySubmitRequest | undefined {
  const { id, appId } = query
  const channelCode = (query.payment || 'alipay_wap') as PayChannelCode
  if (!id || NEVER_BY_LINK.includes(channelCode.trim().toLowerCase())) return undefined
  return { id, appId, channelCode, channelExtras: {}, ...beansOf(query) }
}

export const scanningApp = ({ channelCode }: PaySubmitRequest) => (channelCode.includes('alipay') ? '支付宝' : '微信')

/** The backend gives an address or bare Base64. */
export const qrPicture = (code: string) =>
  code.length > LONGEST_QR_ADDRESS && !code.includes(':') ? `data:image/gif;base64,${code}` : absoluteMediaUrl(code)
