import { beforeEach, describe, expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { getAddress } from '@/tamsel/api/member/address'
import { getDeliveryPickUpStoreList } from '@/tamsel/api/trade/delivery'
import { getOrderDetail, ORDER_DELIVERY_TYPE, type OrderConfirmPayload } from '@/tamsel/api/trade/order'
import { quietly } from '@/tamsel/request'
import { parsePayload } from './draft'
import { useCheckout } from './use-checkout'
import { useOrderedGoods } from './use-ordered-goods'

const SETTLEMENT = '/trade/order/settlement'
const CREATE = '/trade/order/create'
const [BEIJING, HANGZHOU, DONGGUAN] = [601, 602, 603]
const TISSUES = { items: [{ skuId: 64303, count: 1 }] }
const HEADPHONES = { items: [{ skuId: 100101, count: 1 }] }
const THIRTY_OFF = 701

const backend = useStandIn()
beforeEach(() => backend.signIn())

async function opened(purchase: OrderConfirmPayload) {
  const { result: checkout, page } = inPage(() => useCheckout(purchase))
  const { computeRates: rates } = useOrderedGoods(checkout.settlement)
  await checkout.settleOrder()
  return {
    ...checkout,
    page,
    rates,
    sendTo: async (id: number) =>
      checkout.changeDelivery({ ...checkout.delivery.value, addressInfo: await granted(getAddress(id)) }),
    placedOrder: async () => granted(getOrderDetail((await checkout.submit())?.id ?? 0)),
  }
}

test.each([undefined, '', '{"items":', 'null', '{"items":[]}', '{"items":[null]}'])('%j is no draft', json => {
  expect(parsePayload(json)).toBeUndefined()
})

describe('settling', () => {
  test('is repeated for another address only', async () => {
    const checkout = await opened(TISSUES)
    await checkout.sendTo(BEIJING)
    expect(await backend.calls(SETTLEMENT)).toHaveLength(1)
    await checkout.sendTo(HANGZHOU)
    expect(await backend.calls(SETTLEMENT)).toHaveLength(2)
    expect(checkout.settlement.value?.price).toMatchObject({ deliveryPrice: 1000, payPrice: 3990 })
  })

  test('holds the order back while it is open, and drops an answer that comes late', async () => {
    const checkout = await opened(TISSUES)
    await backend.fail(SETTLEMENT, { delayMs: 1000 })
    const late = checkout.sendTo(HANGZHOU)
    await vi.waitUntil(() => checkout.settling.value)
    expect(await checkout.submit()).toBeUndefined()
    await Promise.all([late, checkout.sendTo(DONGGUAN)])
    expect(await checkout.placedOrder()).toMatchObject({ receiverName: '沈小姐' })
  })

  test('holds the order back until the latest answer, though an earlier one has come', async () => {
    const checkout = await opened(HEADPHONES)
    for (const delayMs of [1, 500]) await backend.fail(SETTLEMENT, { delayMs })
    const former = checkout.changeCoupon(THIRTY_OFF)
    const latest = checkout.changeCoupon(undefined)
    await former
    expect(await checkout.submit()).toBeUndefined()
    await latest
    expect(await checkout.placedOrder()).toMatchObject({ couponPrice: 0 })
  })

  test('that fails leaves the address and the coupon that the figures belong to', async () => {
    const checkout = await opened(HEADPHONES)
    await checkout.changeCoupon(THIRTY_OFF)
    await backend.fail(SETTLEMENT, { status: 500, times: 2 })
    await checkout.sendTo(HANGZHOU)
    await checkout.changeCoupon(undefined)
    expect(await checkout.placedOrder()).toMatchObject({
      receiverName: '林知夏',
      couponPrice: 3000,
      payPrice: checkout.settlement.value?.price.payPrice,
    })
  })

  test('that is refused at first still leads to the default address', async () => {
    await backend.fail(SETTLEMENT, { answer: { code: 1, msg: '商品已下架' } })
    const { delivery, settlement } = await opened(TISSUES)
    expect([settlement.value, delivery.value.addressInfo?.name]).toEqual([undefined, '林知夏'])
  })

  test('asks for a compute rate once a goods item, and again after a failure', async () => {
    const DETAIL = '/product/spu/get-detail'
    await backend.fail(DETAIL, { answer: { code: 500, msg: '' } })
    const checkout = await opened({ items: [100101, 100102].map(skuId => ({ skuId, count: 1 })) })
    await vi.waitFor(async () => {
      await checkout.settleOrder()
      expect(checkout.rates.value).toEqual([{ spuId: 1001, rate: '20' }])
    })
    await checkout.settleOrder()
    expect(await backend.calls(DETAIL)).toHaveLength(2)
  })
})

describe('submitting', () => {
  test('can be tried again after a refusal, but never after a success', async () => {
    const checkout = await opened(TISSUES)
    await backend.fail(CREATE, { answer: { code: 1, msg: '库存不足' } })
    expect(await checkout.submit()).toBeUndefined()
    expect(await Promise.all([checkout.submit(), checkout.submit()])).toEqual([expect.any(Object), undefined])
    expect(await checkout.submit()).toBeUndefined()
    expect(await backend.calls(CREATE)).toHaveLength(2)
  })

  test('shows a total that has changed since, and orders at it only when tapped again', async () => {
    const checkout = await opened({ items: [{ skuId: 104601, count: 1 }] })
    expect(checkout.settlement.value?.price.payPrice).toBe(8190)
    await backend.stepTime(10 * 3_600_000)
    expect(await checkout.submit()).toBeUndefined()
    expect(await backend.calls(CREATE)).toEqual([])
    expect([checkout.settlement.value?.price.payPrice, backend.toast()]).toEqual([
      9500,
      '订单金额已更新，请确认后再提交',
    ])
    expect(await checkout.placedOrder()).toMatchObject({ payPrice: 9500 })
  })

  test('waits for no figures that are only read again', async () => {
    const checkout = await opened(TISSUES)
    await backend.fail(SETTLEMENT, { delayMs: 1000 })
    const unseen = quietly(checkout.settleOrder)
    expect(await checkout.submit()).toBeDefined()
    expect(await unseen).toBe(false)
  })

  test('waits for another tap when the buyer has opened the coupons before the price was confirmed', async () => {
    const { page, submit } = await opened(HEADPHONES)
    const placing = submit()
    page.closers.add(() => {})
    expect(await placing).toBeUndefined()
    expect(await backend.calls(CREATE)).toEqual([])
    page.closers.clear()
    expect(await submit()).toBeDefined()
  })

  test('needs an address', async () => {
    await backend.signIn(10003)
    await (await opened(TISSUES)).submit()
    expect(backend.toast()).toBe('请选择收货地址')
    expect(await backend.calls(CREATE)).toEqual([])
  })

  test('for pickup needs a store and a receiver', async () => {
    const checkout = await opened(TISSUES)
    const [pickUpInfo] = await granted(getDeliveryPickUpStoreList({ latitude: 0, longitude: 0 }))
    for (const [fields, complaint] of [
      [{ deliveryType: ORDER_DELIVERY_TYPE.PICK_UP }, '请选择自提门店地址'],
      [{ pickUpInfo, receiverName: '林' }, '请填写联系人或联系人电话'],
      [{ receiverMobile: '12800138000' }, '请填写您的真实姓名'],
      [{ receiverName: '林知夏' }, '请填写正确的手机号'],
    ] as const) {
      await checkout.changeDelivery({ ...checkout.delivery.value, ...fields })
      await checkout.submit()
      expect(backend.toast()).toBe(complaint)
    }
    await checkout.changeDelivery({ ...checkout.delivery.value, receiverMobile: '13800138000' })
    expect(await checkout.placedOrder()).toMatchObject({ pickUpStoreId: pickUpInfo?.id, deliveryPrice: 0 })
  })
})
