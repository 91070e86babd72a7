import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import type { PaySubmitRequest } from '@/tamsel/api/pay/order'
import { absoluteMediaUrl } from '@/tamsel/router/url'

type DeductionQuery = Record<'usePlimbit' | 'plimbitDeductPrice' | 'useCompute' | 'computeDeductPrice', string>

export type AlipayInvokeQuery = DeductionQuery & Record<'id' | 'payment' | 'orderType' | 'appId' | 'payContent', string>

/** Anybody can write this page's address, and these channels would spend the member's money without a question. */
const NEVER_BY_LINK = ['wallet', 'compute', 'plimbit', 'mock', 'personal_qr']

/** Longer than any address of a QR picture, and shorter than any picture. */
const LONGEST_QR_ADDRESS = 200

/** Fen; 0 unless the link asks for this deduction. */
function deducted(isUsed = '', price = '') {
  const fen = Math.floor(Number(price))
  return ['1', 'true'].includes(isUsed) && Number.isFinite(fen) ? Math.max(0, fen) : 0
}

function deductionsOf(query: Partial<DeductionQuery>) {
  const plimbitDeductPrice = deducted(query.usePlimbit, query.plimbitDeductPrice)
  const computeDeductPrice = deducted(query.useCompute, query.computeDeductPrice)
  return {
    ...(plimbitDeductPrice && { usePlimbit: true, plimbitDeductPrice }),
    ...(computeDeductPrice && { useCompute: true, computeDeductPrice }),
  }
}

/** What to submit; nothing without a pay order, or for a channel that no link may choose. */
export function payDataOf(query: Partial<AlipayInvokeQuery>): PaySubmitRequest | undefined {
  const { id, appId } = query
  const channelCode = (query.payment || 'alipay_wap') as PayChannelCode
  if (!id || NEVER_BY_LINK.includes(channelCode.trim().toLowerCase())) return undefined
  return { id, appId, channelCode, channelExtras: {}, ...deductionsOf(query) }
}

export const scanningApp = ({ channelCode }: PaySubmitRequest) => (channelCode.includes('alipay') ? '支付宝' : '微信')

/** The backend gives an address or bare Base64. */
export const qrPicture = (code: string) =>
  code.length > LONGEST_QR_ADDRESS && !code.includes(':') ? `data:image/gif;base64,${code}` : absoluteMediaUrl(code)
