import { expect, test } from 'vitest'
import type { WalletRecharge } from '@/tamsel/api/pay/wallet'
import { cashierQueryOf, topUpState } from './state'

test.each<[Partial<WalletRecharge>, string, boolean]>([
  [{}, '待支付', true],
  [{ payOrderId: undefined }, '待支付', false],
  [{ payStatus: '1' }, '已支付', false],
  [{ refundStatus: 10, rechargeAuditStatus: 10 }, '已退款', false],
  [{ rechargeAuditStatus: 10 }, '已提交，等待审核', true],
  [{ rechargeAuditStatus: 30 }, '审核未通过，请核对付款后重新提交', true],
])('%o reads %s', (fields, text, canBePaid) => {
  const topUp = { id: 1, payOrderId: 2, payPrice: 1000, bonusPrice: 0, payStatus: false, refundStatus: 0, ...fields }
  expect([topUpState(topUp).text, cashierQueryOf(topUp) !== null]).toEqual([text, canBePaid])
})
