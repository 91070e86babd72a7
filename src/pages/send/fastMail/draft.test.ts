/*
 * Pins down what survives a round trip through the stored draft, which drafts are turned down
 * whole, and how an order's fields decide its state and price.
 */
import { expect, test } from 'vitest'
import { blankWork, readShipmentDraft, serializeShipmentDraft } from './draft'
import { createShipment, shipmentOrderState, shipmentPriceFen } from './shipment'

/**
 * There is no coupon quote here, so the price has to come from the chosen offer: 19.99 yuan, or
 * 1999 fen.
 */
const QUOTED = { quote: { preOrderToken: 't' }, selectedService: { estimatePrice: 19.99 }, couponId: 7 }

test('only what is ordered keeps its price, and the mode "multi" comes back as "fast"', () => {
  const shipments = [
    { ...createShipment('shipment-1'), ...QUOTED, order: { id: 1 } },
    { ...createShipment('shipment-2'), ...QUOTED },
  ]
  const work = readShipmentDraft(serializeShipmentDraft({ ...blankWork(), pickupMode: 'multi', shipments }))
  expect(work?.pickupMode).toBe('fast')
  expect(work?.shipments.map(each => [shipmentPriceFen(each), each.couponId])).toEqual([
    [1999, 7],
    [null, null],
  ])
})

test("a courier's 19.99 yuan are 1999 fen before there is a coupon quote", () => {
  // The quote's own 0.07 is a decoy: the chosen offer's estimate comes before it.
  const quote = { preOrderToken: 't', agentDeductedAmount: 0.07 }
  expect(shipmentPriceFen({ ...createShipment('shipment-1'), quote, selectedService: { estimatePrice: 19.99 } })).toBe(
    1999,
  )
})

test.each([
  { version: 2 },
  { shipments: [] },
  { shipments: [null] },
  { shipments: [{ clientId: 'a' }, { clientId: 'a' }] },
  { shipments: [{ clientId: 'a', parcel: { itemTitle: '书籍', goodsWeight: '0' } }] },
])('a draft with %j is ignored', change => {
  // Each change is laid over a draft that is otherwise valid, so the changed field alone causes
  // the refusal.
  expect(readShipmentDraft({ ...serializeShipmentDraft(blankWork()), ...change })).toBeUndefined()
})

// The rows follow the order of the checks: a review outweighs orderStatus 40, which outweighs a
// payment. With orderStatus 50 the payment decides, 10 giving paid and 0 closed.
test.each([
  [{ personalQrReview: true, orderStatus: 40 }, 'reviewing'],
  [{ payStatus: 10, orderStatus: 40 }, 'closed'],
  [{ payStatus: 20 }, 'closed'],
  [{ payStatus: 10, orderStatus: 50 }, 'paid'],
  [{ payStatus: 0, orderStatus: 50 }, 'closed'],
  [{ payStatus: 0 }, 'pending'],
])('an order with %j is %s', (fields, state) => {
  expect(shipmentOrderState({ id: 1, ...fields })).toBe(state)
})
