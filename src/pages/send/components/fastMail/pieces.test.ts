/*
 * Mounts three pieces of the shipment form by themselves and checks what they put on screen. Each
 * test hands its component a plain shipment or props made on the spot, and then reads the DOM, so
 * none of them needs a quote from the backend.
 */
import { expect, test } from 'vitest'
import { h, nextTick, ref } from 'vue'
import { typeInto } from '#sandbox/hands'
import { drawn } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { createShipment } from '../../fastMail/shipment'
import CouponList from './coupon-list.vue'
import QuoteBlock from './quote-block.vue'
import ShipmentParcelSheet from './shipment-parcel-sheet.vue'

useStandIn()

test("a recipient's sheet does not start from the parcel that was typed for another", async () => {
  const show = ref(true)
  const { root } = drawn(() => h(ShipmentParcelSheet, { show: show.value, parcel: null, recipientLabel: '' }))
  await typeInto(root, '物品名称', '茶壶')
  // Hiding and showing are awaited one by one. Without the tick between them Vue would batch both
  // changes, and the sheet would see no change of `show` at all.
  for (const isShown of [false, true]) {
    show.value = isShown
    await nextTick()
  }
  expect(root.querySelector('input')?.value).toBe('')
})

test('couriers name their prices in yuan', () => {
  // The offer's price is in yuan already, so 11.6 must come out as 11.60 and not be divided by 100
  // as fen are.
  const serviceItemList = [{ itemCode: 'a', estimatePrice: 11.6 }]
  const shipment = { ...createShipment('shipment-1'), quote: { serviceItemList } }
  const { root } = drawn(() => h(QuoteBlock, { shipment, label: '', showsLabel: false, busy: false }))
  expect(root.querySelector('[role=radio]')?.textContent).toContain('￥11.60')
})

test('a coupon that another recipient holds, or that does not fit, is not offered', () => {
  // Of the three coupons, 7 is held by shipment-2 and 9 has `match: false`, which leaves 8. Coupon
  // prices are in fen: 300 is shown as ￥3.00.
  const coupons = [7, 8, 9].map(id => ({ id, name: `券${id}`, couponPrice: 300, match: id < 9 }))
  const shipment = { ...createShipment('shipment-1'), couponQuote: { cashPrice: 1160, couponPrice: 0, coupons } }
  const shipments = [shipment, { ...createShipment('shipment-2'), couponId: 7 }]
  const { root } = drawn(() => h(CouponList, { shipment, shipments }))
  const offered = [...root.querySelectorAll('button:enabled')].map(({ textContent }) => textContent?.trim())
  expect(offered).toEqual(['不使用优惠券', '券8可抵￥3.00'])
})
