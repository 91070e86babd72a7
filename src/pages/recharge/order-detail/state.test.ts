import { expect, test } from 'vitest'
import type { RechargeOrder } from '@/tamsel/api/recharge'
import { canSupplementPersonalQrPayment, detailState } from './state'

const order = (changes: Partial<RechargeOrder>): RechargeOrder => ({
  id: 1,
  orderType: 2,
  payStatus: 1,
  orderStatus: 10,
  costPrice: 50,
  createTime: 0,
  ...changes,
})

test.each<[Partial<RechargeOrder>, object]>([
  [{ orderStatus: 130 }, { detailType: 9, stateText: '待审核' }],
  [
    { payStatus: 2, orderStatus: 100 },
    { detailType: 8, stateText: '已超时' },
  ],
  [
    { payStatus: 0, orderStatus: 0 },
    { detailType: 0, stateText: '待支付' },
  ],
  [{ orderStatus: 20 }, { detailType: 6, stateTips: '（充值失败,订单已取消）', refund: 'due' }],
  [
    { orderStatus: 20, afterSaleStatus: 20, thirdErrorMsg: '空号' },
    { detailType: 7, stateTips: '空号', refund: 'made' },
  ],
  [
    { orderStatus: 90, afterSaleStatus: 20, successPrice: 20 },
    { detailType: 5, stateTips: '（成功到账 20元，未成功 30元）' },
  ],
  [
    { orderStatus: 100, afterSaleStatus: 20 },
    { detailType: 3, stateText: '订单 已退款', refund: 'made' },
  ],
  [{ orderStatus: 100 }, { detailType: 2, stateText: '充值成功' }],
  [
    { orderStatus: 30, creditingTime: 24 },
    { detailType: 1, note: expect.stringMatching(/^预计72小时/) },
  ],
  [
    { orderType: 1, creditingTime: 24 },
    { detailType: 1, note: expect.stringMatching(/^预计24小时/) },
  ],
  [{ payStatus: 7 }, { stateText: '' }],
])('the state of %j', (changes, state) => {
  expect(detailState(order(changes))).toMatchObject(state)
})

test.each([
  [110, '退款中'],
  [120, '订单已退款'],
])('nobody waits for a top-up with the status %i', (orderStatus, stateText) => {
  expect(detailState(order({ orderStatus }))).toEqual({ stateText })
})

test.each([
  [{ payStatus: 2, payOrderId: 5 }, 'REJECTED', true],
  [{ payStatus: 2, payOrderId: 5 }, 'BALANCE_REFUNDED', false],
  [{ payStatus: 2 }, 'NOT_SUBMITTED', false],
  [{ payStatus: 0, payOrderId: 5 }, 'NOT_SUBMITTED', false],
])('a late proof for %j with the review %s: %s', (changes, review, isTaken) => {
  expect(canSupplementPersonalQrPayment(order(changes), review)).toBe(isTaken)
})
