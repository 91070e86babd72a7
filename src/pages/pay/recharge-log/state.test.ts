import { expect, test } from 'vitest'
import { loadPages } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { createWalletRecharge, type WalletRecharge } from '@/tamsel/api/pay/wallet'
import { cashierQueryOf, topUpState } from './state'

const backend = useStandIn()
const open = await loadPages(backend, '/pages/pay/recharge-log')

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

test('every top-up is listed, also several of the same amount', async () => {
  await backend.signIn()
  for (let topUp = 0; topUp < 3; topUp++) await granted(createWalletRecharge({ payPrice: 100_000 }))
  const { root, reachBottom } = await open('/pages/pay/recharge-log')
  expect(root.querySelectorAll('article')).toHaveLength(5)
  reachBottom()
  await backend.settled()
  expect(root.querySelectorAll('article')).toHaveLength(6)
})
