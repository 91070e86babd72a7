/*
 * Runs pay orders through the client API and plays the payer and the proof reviewer with backend
 * controls. Each test opens an order, submits a way to pay, then moves time or calls a control to
 * bring it to its end. Money is checked by comparing the member's whole assets with `AT_START`
 * plus the expected change, so a stray movement of balance, beans or compute fails as well. Prices
 * and deductions are in fen.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { granted, useStandIn } from '#sandbox/testing'
import {
  getOrder,
  getPersonalQrAudit,
  type PayOrder,
  type PaySubmitRequest,
  submitOrder,
  submitPersonalQrProof,
} from '@/tamsel/api/pay/order'
import { submitPersonalQrReview } from '@/tamsel/api/pay/wallet'

const backend = useStandIn()
beforeEach(() => backend.signIn())

type Choice = Omit<PaySubmitRequest, 'id'>

/**
 * Equals the default time to pay, so one step of this length brings a new order to its
 * `expireTime`.
 */
const HALF_AN_HOUR = 30 * 60_000
const AT_START = { balance: 128640, beans: 1234, compute: '3680.125' }

/**
 * The argument is the price covered in fen, not the number of beans; the two happen to be equal
 * for the orders below.
 */
const beans = (plimbitDeductPrice: number) => ({ usePlimbit: true, plimbitDeductPrice })
const compute = (computeDeductPrice: number) => ({ useCompute: true, computeDeductPrice })

const createPayOrder = (terms: object = {}) => backend.control<PayOrder>('createPayOrder', { price: 5000, ...terms })
const assets = () => backend.control('assets')
const statusOf = async ({ id }: PayOrder) => (await granted(getOrder(id))).status

describe('paying at once', () => {
  // Worked from a price of 5000 unless the row sets one. With 1000 covered by beans, the wallet
  // pays 4000: 128640 - 4000 = 124640. With 333 covered by compute, 3.33 compute goes and the
  // wallet pays 4667. Compute alone costs 50 plus a fee of 2.5, so 3680.125 becomes 3627.625.
  // `mock` takes nothing, but order type 20 is a top-up and adds 5000.
  test.each<[Choice, object, object]>([
    [{ channelCode: 'wallet' }, {}, { balance: 123640 }],
    [{ channelCode: 'mock' }, {}, {}],
    [{ channelCode: 'wallet', ...beans(1000) }, {}, { balance: 124640, beans: 234 }],
    [{ channelCode: 'plimbit', ...beans(1200) }, { orderType: 1, price: 1200 }, { beans: 34 }],
    [{ channelCode: 'wallet', ...compute(333) }, {}, { balance: 123973, compute: '3676.795' }],
    [{ channelCode: 'compute' }, { computeComboMaxRate: 100 }, { compute: '3627.625' }],
    [{ channelCode: 'mock' }, { orderType: 20 }, { balance: 133640 }],
  ])('%j for %j leaves %j, once only, until it is refunded', async (choice, terms, left) => {
    const { id } = await createPayOrder(terms)
    // Both submits start before either is answered. One settles the order within its own call, so
    // the other finds it paid; sorting the codes leaves open which of them wins.
    const answers = await Promise.all([submitOrder({ id, ...choice }), submitOrder({ id, ...choice })])
    expect(answers.map(answer => answer && answer.code).sort()).toEqual([0, 1007002002])
    // Passes the closing time, which must not touch an order that is already paid.
    await backend.stepTime(HALF_AN_HOUR)
    expect(await assets()).toEqual({ ...AT_START, ...left })

    // The second refund must find the order refunded and give nothing back again.
    await backend.control('refundPayOrder', { payOrderId: id })
    expect(await backend.control('refundPayOrder', { payOrderId: id })).toMatchObject({ status: 20 })
    expect(await assets()).toEqual(AT_START)
  })

  // Each row passes the checks that come before the one it names. 1300 beans are within the range
  // for a price of 10000 but more than the 1234 owned, while 1001 is one above the cap for 5000. A
  // price of 360000 needs 3600 compute, which the member has, but the fee raises it to 3780, which
  // the member has not.
  test.each<[Choice, object, string]>([
    [{ channelCode: 'wallet', ...beans(1000) }, { price: 200000 }, '钱包余额不足'],
    [{ channelCode: 'wallet', ...beans(1300) }, { price: 10000 }, 'Plimbit余额不足'],
    [{ channelCode: 'wallet', ...beans(1001) }, {}, 'Plimbit抵扣金额超出范围'],
    [{ channelCode: 'wallet', ...beans(-100) }, {}, 'Plimbit抵扣金额超出范围'],
    [{ channelCode: 'wallet', ...beans(100) }, { orderType: 3 }, '该订单不支持Plimbit抵扣'],
    [{ channelCode: 'plimbit', ...beans(1000) }, {}, '抵扣金额与支付方式不符'],
    [{ channelCode: 'wallet', ...compute(501) }, {}, '算力抵扣金额超出订单范围'],
    [{ channelCode: 'compute' }, {}, '该商品未配置纯算力支付'],
    [{ channelCode: 'compute' }, { price: 360000, computeComboMaxRate: 100 }, '可用算力不足'],
    [{ channelCode: 'compute' }, { orderType: 2, price: 200001, computeComboMaxRate: 100 }, '本月算力额度不足'],
    [{ channelCode: 'wallet' }, { orderType: 20 }, '该支付方式暂未开通'],
  ])('%j for %j is refused and takes nothing: %s', async (choice, terms, msg) => {
    const payOrder = await createPayOrder(terms)
    expect(await submitOrder({ id: payOrder.id, ...choice })).toMatchObject({ msg })
    expect(await statusOf(payOrder)).toBe(0)
    expect(await assets()).toEqual(AT_START)
  })
})

describe('paying outside', () => {
  test('stays open until the payer pays the trade that was handed over', async () => {
    const payOrder = await createPayOrder()
    const { displayContent } = await granted(
      submitOrder({ id: payOrder.id, channelCode: 'alipay_app', ...compute(500) }),
    )
    expect(await statusOf(payOrder)).toBe(0)
    // The trade is a query string, so its `out_trade_no` can be read back and used to name the
    // order, as an outside provider would.
    await backend.control('payerPays', { payOrderId: new URLSearchParams(displayContent ?? '').get('out_trade_no') })
    expect(await granted(getOrder({ no: payOrder.no }))).toMatchObject({
      status: 10,
      channelPrice: 4500,
      computeDeductPrice: 500,
      computeAmount: '5',
    })
  })

  // The second attempt releases the first 1000 beans before it freezes 900, hence 1234 - 900 =
  // 334. Once the order is closed, a late payer changes nothing and still gets the order back as
  // closed.
  test('holds the deduction of the latest attempt only, and gives it back when time is up', async () => {
    const { id } = await createPayOrder()
    await granted(submitOrder({ id, channelCode: 'alipay_app', ...beans(1000) }))
    await granted(submitOrder({ id, channelCode: 'polling_alipay_jsapi', ...beans(900) }))
    expect(await assets()).toEqual({ ...AT_START, beans: 334 })
    await backend.stepTime(HALF_AN_HOUR)
    expect(await backend.control('payerPays', { payOrderId: id })).toMatchObject({ status: 30 })
    expect(await assets()).toEqual(AT_START)
  })
})

describe('paying by personal QR', () => {
  // Submitting this channel leaves the order waiting; a proof has to follow.
  async function transfer(deduction = {}) {
    const payOrder = await createPayOrder()
    await granted(submitOrder({ id: payOrder.id, channelCode: 'personal_qr', ...deduction }))
    return payOrder
  }

  // Returned without `granted`, so that a test can also look at a refusal.
  const prove = ({ id }: PayOrder, paymentProofUrl = 'first.png') =>
    submitPersonalQrProof({ payOrderId: id, paymentProofUrl })

  test('a refused proof can be replaced, and only an approved one pays', async () => {
    const payOrder = await transfer()
    expect(await getPersonalQrAudit(payOrder.id)).toMatchObject({ code: 0, data: null })
    expect(await granted(prove(payOrder))).toMatchObject({ auditStatus: 10, paidAmount: 5000 })
    expect(await submitOrder({ id: payOrder.id, channelCode: 'wallet' })).toMatchObject({
      msg: '付款凭证审核中，请勿重复支付',
    })

    // Names no order, so the control takes the newest one under review. The refusal leaves the
    // order itself waiting.
    await backend.control('refuseProof')
    expect(await granted(getOrder(payOrder.id))).toMatchObject({ status: 0, auditStatus: 30 })

    await granted(prove(payOrder, 'second.png'))
    expect(await backend.control('approveProof')).toMatchObject({ auditStatus: 20, paymentProofUrl: 'second.png' })
    expect(await statusOf(payOrder)).toBe(10)
    // The order now has a `successTime`, which is checked before the state of the proof, so the
    // code is that of a paid order.
    expect(await prove(payOrder)).toMatchObject({ code: 1007002002 })
  })

  // Closing has already released the 5 compute, so approval adds just the 4500 that was
  // transferred. The second approval names the order and must not add it again.
  test('a proof approved too late sends the money to the wallet, once', async () => {
    const payOrder = await transfer(compute(500))
    await backend.stepTime(HALF_AN_HOUR)
    await granted(prove(payOrder))
    await backend.control('approveProof')
    await backend.control('approveProof', { payOrderId: payOrder.id })
    expect(await prove(payOrder)).toMatchObject({ msg: '付款凭证已审核，不能修改' })
    expect(await granted(getOrder(payOrder.id))).toMatchObject({
      status: 30,
      balanceRefunded: true,
      computeRefunded: true,
    })
    expect(await assets()).toEqual({ ...AT_START, balance: 128640 + 4500 })
  })

  // No channel is submitted first: sending the proof starts the payment. The 5000 reaches the
  // wallet through the order's `onPaid`.
  test('a wallet top-up is also found by its own id', async () => {
    await createPayOrder({ orderType: 20, merchantOrderId: 77 })
    await granted(submitPersonalQrReview({ rechargeId: 77, paymentProofUrl: 'first.png' }))
    await backend.control('approveProof')
    expect(await assets()).toEqual({ ...AT_START, balance: 133640 })
  })
})
