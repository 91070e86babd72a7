// What an after-sale's state is called, and what its applicant can do in it.
import { AFTER_SALE_STATUS, AFTER_SALE_WAY, type AfterSale } from '@/tamsel/api/trade/after-sale'
import { unknownCodeText } from './codes'

type AfterSaleState = Pick<AfterSale, 'status' | 'way' | 'buttons'>

const WORDS = new Map<number, [text: string, description: string]>([
  [AFTER_SALE_STATUS.APPLIED, ['申请中', '申请已提交，等待商家处理']],
  [AFTER_SALE_STATUS.ACCEPTED, ['商家已同意', '商家已同意，正在为您处理']],
  [AFTER_SALE_STATUS.RETURN_SENT, ['待商家收货', '商品已寄回，等待商家收货']],
  [AFTER_SALE_STATUS.AWAITING_REFUND, ['待退款', '退款处理中，请耐心等待']],
  [AFTER_SALE_STATUS.REFUNDED, ['退款成功', '退款已按原支付方式退回，请留意到账']],
  [AFTER_SALE_STATUS.WITHDRAWN, ['已取消', '您已取消本次售后申请']],
  [AFTER_SALE_STATUS.REFUSED, ['商家已拒绝', '商家未同意申请，如有疑问请联系客服']],
  [AFTER_SALE_STATUS.RETURN_REFUSED, ['商家拒收', '商家拒收了退货，如有疑问请联系客服']],
])

const awaitsReturn = ({ status, way }: AfterSaleState) =>
  status === AFTER_SALE_STATUS.ACCEPTED && way !== AFTER_SALE_WAY.REFUND_ONLY

function wordsFor(afterSale: AfterSaleState): [text: string, description: string] {
  if (awaitsReturn(afterSale)) return ['待退货', '请寄回商品并填写退货物流']
  return WORDS.get(afterSale.status) ?? [unknownCodeText(afterSale.status), '如有疑问请联系客服']
}

export const afterSaleStatusText = (afterSale: AfterSaleState) => wordsFor(afterSale)[0]

export const afterSaleStatusDescription = (afterSale: AfterSaleState) => wordsFor(afterSale)[1]

export function attachAfterSaleButtons(afterSale: AfterSaleState) {
  if (awaitsReturn(afterSale)) afterSale.buttons = ['cancel', 'delivery']
  else afterSale.buttons = afterSale.status === AFTER_SALE_STATUS.APPLIED ? ['cancel'] : []
}
