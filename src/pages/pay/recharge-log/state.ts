import { isOn } from '@/biz/personal-qr/fields'
import { derivePersonalQrStatus } from '@/biz/personal-qr/review'
import type { StateTone } from '@/components/status-chip.vue'
import { WALLET_RECHARGE_REFUND_STATUS, type WalletRecharge } from '@/tamsel/api/pay/wallet'
import { walletRechargePayParams } from '@/tamsel/platform/pay/routes'

const isRefunded = (topUp: WalletRecharge) => topUp.refundStatus === WALLET_RECHARGE_REFUND_STATUS.REFUNDED

export function topUpState(topUp: WalletRecharge): { text: string; tone: StateTone } {
  const review = derivePersonalQrStatus(topUp)
  if (isRefunded(topUp)) return { text: '已退款', tone: 'grey' }
  if (review === 'PENDING_REVIEW') return { text: '已提交，等待审核', tone: 'amber' }
  if (review === 'REJECTED') return { text: '审核未通过，请核对付款后重新提交', tone: 'red' }
  return isOn(topUp.payStatus) ? { text: '已支付', tone: 'green' } : { text: '待支付', tone: 'amber' }
}

/** The cashier's query for a top-up that can still be paid, as one under review can. */
export const cashierQueryOf = (topUp: WalletRecharge) =>
  isOn(topUp.payStatus) || isRefunded(topUp) ? null : walletRechargePayParams(topUp)
