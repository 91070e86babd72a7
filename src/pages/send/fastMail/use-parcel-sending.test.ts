import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { SELECT_ADDRESS } from '@/biz/address/pickers'
import { hideToast } from '@/kit/messages'
import { navigateTo } from '@/kit/pages'
import { peekStorage } from '@/kit/storage'
import { type ExpressOrder, getOrderPage } from '@/tamsel/api/express'
import { type Address, getAddressList } from '@/tamsel/api/member/address'
import { submitOrder, submitPersonalQrProof } from '@/tamsel/api/pay/order'
import { useModalStore } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import { addressBookEntryToParty } from './party'
import { createShipment, isPaid, type Shipment, shipmentPriceFen } from './shipment'
import { type ParcelSending as Sending, useParcelSending } from './use-parcel-sending'

vi.mock('@/kit/pages', async original => ({ ...(await original()), navigateTo: vi.fn(async () => {}) }))

const backend = useStandIn()
const DRAFT_KEY = 'express-shipment-draft:v1:1:10001'
const PRE_ORDER = '/express/pre-order/create'
const CREATE = '/express/order/create'
const BOOKS = { itemTitle: '书籍', goodsWeight: '1', goodsCount: 1, goodsVolume: '' }

async function openPage() {
  const page = inPage(useParcelSending)
  await backend.settled()
  const shipment = (position: number) => page.result.state.shipments[position - 1] as Shipment
  return { ...page, sending: page.result, shipment }
}

/** A page with two recipients, filled in and agreed to. */
async function filledPage() {
  const page = await openPage()
  const [sender, ...others] = (await granted(getAddressList())).map(addressBookEntryToParty)
  const shipments = others
    .filter(({ name }) => ['林先生', '周予安'].includes(name))
    .map((party, index) => ({ ...createShipment(`shipment-${index + 1}`, party), parcel: BOOKS }))
  Object.assign(page.sending.state, { sender, shipments, agreed: true })
  page.sending.selectPickupTime(0)
  return page
}

async function quotedPage() {
  const page = await filledPage()
  await page.sending.submitShipments()
  return page
}

const firstCoupon = ({ couponQuote }: Shipment) => couponQuote?.coupons?.[0] ?? null
const pay = ({ order }: Pick<Shipment, 'order'>) =>
  granted(submitOrder({ id: Number(order?.payOrderId), channelCode: 'wallet', channelExtras: {} }))

beforeEach(() => backend.signIn())
afterEach(() => {
  vi.restoreAllMocks()
  vi.mocked(navigateTo).mockClear()
})

test('a failed quote spares the others, and only that one is asked for again', async () => {
  const { sending, shipment } = await filledPage()
  await backend.fail(PRE_ORDER)
  await sending.submitShipments()
  expect([shipment(1).error, shipmentPriceFen(shipment(2))]).toEqual(['获取报价失败', 1160])
  await sending.submitShipments()
  expect([shipment(1).error, shipmentPriceFen(shipment(1))]).toEqual(['', 1160])
  expect(await backend.calls(PRE_ORDER)).toHaveLength(3)
})

test.each<[string, (sending: Sending, first: Shipment) => unknown, (number | null)[]]>([
  [
    'a heavier parcel',
    (sending, first) => {
      sending.openParcelSheet(first)
      sending.applyParcel({ ...BOOKS, goodsWeight: '9' })
    },
    [null, 1160],
  ],
  [
    'another recipient',
    async (sending, first) => {
      const addressInfo = (await granted(getAddressList())).find(({ name }) => name === '周予安') as Address
      sending.chooseShipmentAddress(first.clientId)
      SELECT_ADDRESS.emit({ addressInfo })
    },
    [null, 1160],
  ],
  [
    'another sender',
    async sending => {
      const addressInfo = (await granted(getAddressList())).find(({ name }) => name === '周予安') as Address
      sending.chooseShipmentAddress('sender')
      SELECT_ADDRESS.emit({ addressInfo })
    },
    [null, null],
  ],
  ['another pickup time', sending => sending.selectPickupTime(1), [null, null]],
  ['another way to send', sending => sending.choosePickupMode('large'), [null, null]],
])('%s takes along the prices that it outdates', async (_, change, prices) => {
  const { sending, shipment } = await quotedPage()
  await change(sending, shipment(1))
  expect(sending.state.shipments.map(shipmentPriceFen)).toEqual(prices)
})

test('a coupon has one holder, and another courier frees it without a new pre-order', async () => {
  const { sending, shipment } = await quotedPage()
  for (const position of [1, 2]) await sending.chooseShipmentCoupon(shipment(position), firstCoupon(shipment(position)))
  expect(sending.state.shipments.map(shipmentPriceFen)).toEqual([860, 1160])

  await sending.selectCourierOffer(shipment(1), shipment(1).quote?.serviceItemList?.[1] ?? {})
  await sending.chooseShipmentCoupon(shipment(2), firstCoupon(shipment(2)))
  expect(sending.state.shipments.map(shipmentPriceFen)).toEqual([1400, 860])
  expect(await backend.calls(PRE_ORDER)).toHaveLength(2)
})

test('nothing is ordered while the draft cannot be written', async () => {
  const { sending, shipment } = await quotedPage()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  await sending.placeShipmentOrder(shipment(1))
  expect([backend.toast(), await backend.calls(CREATE)]).toEqual(['寄件信息暂未保存，请稍后重试', []])
})

test.each([1, 3])(
  'an order whose answer is lost %i times is made once, and is in the draft when the cashier opens',
  async times => {
    const { sending, shipment } = await quotedPage()
    await backend.fail(CREATE, { drop: true, times })
    await sending.placeShipmentOrder(shipment(1))
    if (times === 3) {
      expect(backend.toast()).toBe('未收到下单结果，请再次下单')
      await sending.placeShipmentOrder(shipment(1))
    }

    const { list } = await granted(getOrderPage({ pageNo: 1, pageSize: 10 }))
    const addresses = list.map(
      ({ id, payOrderId }) => `/pages/pay/index?id=${payOrderId}&orderType=5&expressOrderId=${id}`,
    )
    expect(vi.mocked(navigateTo).mock.calls.map(([address]) => address)).toEqual(addresses)
    expect(peekStorage(DRAFT_KEY)).toMatchObject({ shipments: [{ order: list[0] }, { order: null }] })
  },
)

test('nothing of what is ordered can be changed until there is an answer, nor what it shares with others', async () => {
  const { sending, shipment } = await quotedPage()
  const first = shipment(1)
  const { selectedService } = first
  await backend.fail(CREATE, { drop: true, times: 3 })
  await sending.placeShipmentOrder(first)

  await sending.selectCourierOffer(first, first.quote?.serviceItemList?.[1] ?? {})
  await sending.chooseShipmentCoupon(first, firstCoupon(first))
  sending.choosePickupMode('large')
  sending.selectPickupTime(1)
  sending.openParcelSheet(first)
  expect([first.selectedService, first.couponId, sending.state]).toMatchObject([
    selectedService,
    null,
    { pickupMode: 'fast', selectedTime: { timeType: 0 }, parcelSheetClientId: '' },
  ])
  await sending.placeShipmentOrder(first)
  expect(first.order?.paymentAmount).toBe(shipmentPriceFen(first))
})

test('an order that has lapsed before its answer came opens the recipient again', async () => {
  const { sending, shipment } = await quotedPage()
  await backend.fail(CREATE, { drop: true, times: 3 })
  await sending.placeShipmentOrder(shipment(1))
  await backend.stepTime(30 * 60_000)
  await sending.placeShipmentOrder(shipment(1))
  expect(shipment(1)).toMatchObject({ order: null, unanswered: null, error: '原订单已关闭，请重新获取报价' })
  expect(navigateTo).not.toHaveBeenCalled()
})

test('paying on finds out that the order has closed, which frees its coupon', async () => {
  const { sending, shipment } = await quotedPage()
  const coupon = firstCoupon(shipment(1))
  await sending.chooseShipmentCoupon(shipment(1), coupon)
  await sending.placeShipmentOrder(shipment(1))
  await backend.stepTime(30 * 60_000)
  await sending.placeShipmentOrder(shipment(1))
  expect(shipment(1)).toMatchObject({ order: null, quote: null, couponId: null, error: '原订单已关闭，请重新获取报价' })
  expect(navigateTo).toHaveBeenCalledOnce()
  await sending.submitShipments()
  expect(firstCoupon(shipment(1))).toEqual(coupon)
})

test.each<[string, string, (order: ExpressOrder) => Promise<unknown>]>([
  ['that has been paid elsewhere', '该寄件订单已支付', order => pay({ order })],
  [
    'whose payment is under review',
    '付款凭证已提交，等待审核',
    ({ payOrderId = '' }) => granted(submitPersonalQrProof({ payOrderId, paymentProofUrl: 'https://a.example/1.png' })),
  ],
  [
    'that cannot be read',
    '订单状态暂未确认，请稍后重试',
    () => backend.fail('/express/order/get', { status: 0, times: 2 }),
  ],
])('an order %s opens no cashier', async (_, words, happen) => {
  const { sending, shipment } = await quotedPage()
  await sending.placeShipmentOrder(shipment(1))
  await happen(shipment(1).order as ExpressOrder)
  await sending.placeShipmentOrder(shipment(1))
  expect(backend.toast()).toBe(words)
  expect(navigateTo).toHaveBeenCalledOnce()
})

test('a courier who does not serve the address is not taken, even as the cheapest', async () => {
  const { sending, shipment } = await filledPage()
  const serviceItemList = [
    { itemCode: 'a', selectable: false },
    { itemCode: 'b', estimatePrice: 12 },
  ]
  await backend.fail(PRE_ORDER, { answer: { code: 0, data: { preOrderToken: 't', serviceItemList } } })
  await backend.fail('/express/order/coupon-quote', { answer: { code: 0, data: { cashPrice: 1200, couponPrice: 0 } } })
  await sending.submitShipments()
  expect(shipment(1).selectedService?.itemCode).toBe('b')
})

test('an ordered recipient can be taken off the list only once they are paid', async () => {
  const { sending, shipment } = await quotedPage()
  const ordered = shipment(1)
  await sending.placeShipmentOrder(ordered)
  sending.removeShipment(ordered)
  expect(sending.state.shipments).toHaveLength(2)

  await pay(ordered)
  await sending.refreshShipmentOrders()
  sending.removeShipment(ordered)
  expect(sending.state.shipments).toHaveLength(1)
})

test('an older page never writes over what a newer one has stored, not when it closes either', async () => {
  const older = await quotedPage()
  await older.sending.placeShipmentOrder(older.shipment(1))
  older.cover()
  await pay(older.shipment(1))

  const newer = await openPage()
  await newer.sending.submitShipments()
  await newer.sending.placeShipmentOrder(newer.shipment(2))
  newer.close()
  older.close()

  const { shipment } = await openPage()
  expect([isPaid(shipment(1)), shipment(2).order?.id]).toEqual([true, newer.shipment(2).order?.id])
})

test('an order that arrives after its page has closed is taken up by the next page, and paid from there', async () => {
  const closed = await quotedPage()
  const placing = closed.sending.placeShipmentOrder(closed.shipment(1))
  closed.close()
  const { sending, shipment } = await openPage()
  await placing

  await sending.submitShipments()
  await sending.placeShipmentOrder(shipment(1))
  await sending.placeShipmentOrder(shipment(1))
  expect(shipment(1).order?.id).toBe(closed.shipment(1).order?.id)
  expect(await backend.calls(CREATE)).toHaveLength(1)
  expect(navigateTo).toHaveBeenCalledOnce()
})

test('a pickup slot that has begun is ordered for no more, and opens for another also beside an ordered recipient', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-02-27T20:00+08:00') })
  onTestFinished(() => void vi.useRealTimers())
  const { sending, shipment } = await filledPage()
  sending.selectPickupTime(1)
  expect(sending.chosenTimeText).toBe('明天 09:00-11:00')
  await sending.submitShipments()
  await sending.placeShipmentOrder(shipment(1))
  await pay(shipment(1))

  vi.setSystemTime(new Date('2026-02-28T08:59+08:00'))
  const nextDay = await openPage()
  expect([nextDay.sending.chosenTimeText, nextDay.sending.isPickupFrozen]).toEqual(['今天 09:00-11:00', true])

  vi.setSystemTime(new Date('2026-02-28T09:00+08:00'))
  const { sending: late } = await openPage()
  await late.submitShipments()
  expect(backend.toast()).toBe('收件人2 · 周予安：请先选择完整的期望上门时间')
  expect([late.chosenTimeText, late.isPickupFrozen]).toEqual(['', false])
  late.selectPickupTime(1)
  expect(late.chosenTimeText).toBe('今天 11:00-13:00')
})

test('a quote whose order never arrived is kept; once it has expired, one tap renews those of all, as they were chosen', async () => {
  const { sending, shipment } = await quotedPage()
  await sending.selectCourierOffer(shipment(2), shipment(2).quote?.serviceItemList?.[1] ?? {})
  await sending.chooseShipmentCoupon(shipment(2), firstCoupon(shipment(2)))
  await backend.fail(CREATE, { status: 0, times: 3 })
  await sending.placeShipmentOrder(shipment(1))
  expect(sending.state.shipments.map(shipmentPriceFen)).toEqual([1160, 1100])

  await backend.stepTime(30 * 60_000)
  await sending.placeShipmentOrder(shipment(1))
  expect([shipment(1).error, ...sending.state.shipments.map(shipmentPriceFen)]).toEqual([
    '报价已失效，请重新获取',
    null,
    1100,
  ])

  await sending.submitShipments()
  expect(sending.state.shipments.map(shipmentPriceFen)).toEqual([1160, 1100])
  for (const position of [1, 2]) await sending.placeShipmentOrder(shipment(position))
  expect(navigateTo).toHaveBeenCalledTimes(2)
})

test("an order without an answer can still be sent after another recipient's quote has expired", async () => {
  const { sending, shipment } = await quotedPage()
  await backend.fail(CREATE, { drop: true, times: 3 })
  await sending.placeShipmentOrder(shipment(1))
  await backend.stepTime(16 * 60_000)
  await sending.placeShipmentOrder(shipment(2))
  expect(shipment(2).error).toBe('报价已失效，请重新获取')
  await sending.submitShipments()
  await sending.submitShipments()
  expect(sending.state.activeSheet).toBe('checkout')
  await sending.placeShipmentOrder(shipment(1))
  expect(shipment(1).order?.paymentAmount).toBe(1160)
})

test('a session that has ended orders nothing, and leaves the couriers open', async () => {
  const { sending, shipment } = await quotedPage()
  await backend.expireTokens(true)
  await sending.placeShipmentOrder(shipment(1))
  await backend.signIn()
  await sending.selectCourierOffer(shipment(1), shipment(1).quote?.serviceItemList?.[1] ?? {})
  await sending.placeShipmentOrder(shipment(1))
  expect(shipment(1).order?.paymentAmount).toBe(1400)
})

test('a session that has ended is left to the login popup, and no recipient is blamed for it', async () => {
  const { sending, shipment } = await filledPage()
  await backend.fail(PRE_ORDER, { answer: { code: 9, msg: '暂停收派' } })
  await sending.submitShipments()
  hideToast()
  await backend.expireTokens(true)
  await sending.selectCourierOffer(shipment(2), shipment(2).quote?.serviceItemList?.[1] ?? {})
  await sending.submitShipments()
  const errors = sending.state.shipments.map(({ error }) => error)
  expect([useModalStore().auth, backend.toast(), errors]).toEqual(['smsLogin', undefined, ['暂停收派', '']])

  await backend.signIn()
  await sending.submitShipments()
  expect(sending.state.shipments.map(shipmentPriceFen)).toEqual([1160, 1400])
})

test('a session that has ended while the page was covered is no trouble with its orders', async () => {
  const { sending, shipment, cover, uncover } = await quotedPage()
  await sending.placeShipmentOrder(shipment(1))
  cover()
  await backend.expireTokens(true)
  uncover()
  await backend.settled()
  expect([backend.toast(), useModalStore().auth]).toEqual([undefined, ''])
})

test("the draft is its member's: it goes with a logout and comes back with them", async () => {
  const { sending, cover } = await filledPage()
  const user = useUserStore()
  cover()
  for (const [memberId, sender] of [
    [10003, undefined],
    [10001, '林知夏'],
  ] as const) {
    await user.logout()
    await backend.signIn(memberId)
    await user.getInfo()
    await backend.settled()
    expect(sending.state.sender?.name).toBe(sender)
  }
})

test('the sender of an ordered recipient stays the sender of all', async () => {
  const { sending, shipment } = await quotedPage()
  await sending.placeShipmentOrder(shipment(1))
  sending.chooseShipmentAddress('sender')
  SELECT_ADDRESS.emit({ addressInfo: (await granted(getAddressList())).at(-1) as Address })
  expect(sending.state.sender?.name).toBe('林知夏')
})

test('an order without a payment opens no cashier', async () => {
  const { sending, shipment } = await quotedPage()
  await backend.fail(CREATE, { answer: { code: 0, data: { id: 1 } } })
  await sending.placeShipmentOrder(shipment(1))
  expect([backend.toast(), shipment(1).order]).toEqual(['支付单创建失败', null])
  expect(navigateTo).not.toHaveBeenCalled()
})
