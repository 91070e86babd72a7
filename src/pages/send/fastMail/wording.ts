import { areAllPaid, areAllReady, type ParcelSendingState } from './state'

export function computeDeductionTip(maxRate: unknown) {
  const rate = Number(maxRate)
  const compute = rate > 0 && rate <= 100 ? `算力至高抵扣 ${rate}%` : '算力抵扣在收银台选择'
  return `支持优惠券及算力抵扣，${compute}`
}

export function mainButtonText(state: ParcelSendingState) {
  if (state.busy) return '处理中…'
  if (areAllPaid(state)) return '再寄一单'
  if (!areAllReady(state)) return '获取报价'
  return state.shipments.length > 1 ? '逐单下单' : '立即下单'
}
