/*
 * Checks the order body from end to end: address book entry to party, parcel text to numbers, and
 * pickup slots to appointment times. One valid set of sources is the base, and each case changes a
 * single aspect of it, so a failure points at that aspect.
 */
import { expect, test } from 'vitest'
import { normalizeParcel } from './parcel'
import { addressBookEntryToParty } from './party'
import { buildExpressOrderPayload } from './payload'
import { buildPickupTimeOptions } from './pickup'
import { createShipment } from './shipment'

/**
 * The spaces around the name and the double space in the region are deliberate: both must be gone
 * from the body.
 */
const ENTRY = { name: ' 张三 ', mobile: '13800000001', areaName: '广东省  深圳市 南山区', detailAddress: '海风路 1 号' }
const PARCEL = { itemTitle: '书籍', goodsWeight: '2.50', goodsCount: 1, goodsVolume: '' }
const party = addressBookEntryToParty(ENTRY)

/**
 * `parcel` is merged into the valid parcel, while `change` replaces whole sources. The base pickup
 * time carries a leftover start, which must go out empty for time type 0.
 */
const payload = (parcel = {}, change = {}) =>
  buildExpressOrderPayload({
    sender: party,
    shipment: { ...createShipment('shipment-1', party), parcel: { ...PARCEL, ...parcel } },
    serviceType: 'two_hour',
    pickupTime: { timeType: 0, appointStartTime: 'left over' },
    ...change,
  })

test('the body names both parties, and leaves out what only a quote brings', () => {
  expect(payload()).toMatchObject({
    senderName: '张三',
    receiverFullAddress: '广东省深圳市南山区海风路 1 号',
    goodsWeight: '2.5',
    productId: 106,
    preOrderToken: undefined,
    appointStartTime: '',
    couponUserIds: [],
  })
})

// These sizes would go wrong with plain numbers: 0.1 × 1 × 1 cm would print as "1e-7", and 1.1 ×
// 1.1 × 1.1 would not be exactly 1.331.
test.each([
  ['30x20×10', '0.006'],
  ['0.1 * 1 X 1', '0.0000001'],
  ['1.1*1.1*1.1', '0.000001331'],
  ['', ''],
])('the size "%s" goes out as "%s" cubic metres', (goodsVolume, sent) => {
  expect(payload({ goodsVolume }).goodsVolume).toBe(sent)
})

test.each([
  [{ itemTitle: ' ' }, '请先填写物品信息并选择物品名称'],
  [{ goodsWeight: '0' }, '请填写大于 0 的有效重量'],
  [{ goodsCount: true }, '请填写正确的物品件数'],
  [{ goodsCount: 1.5 }, '物品件数必须为正整数'],
  [{ goodsVolume: '30*20' }, '体积请填写完整的长、宽、高'],
  [{ goodsVolume: '30**10' }, '体积的长、宽、高必须大于 0'],
])('a parcel with %j is refused', (change, message) => {
  expect(() => normalizeParcel({ ...PARCEL, ...change })).toThrow(message)
})

// In the first row both the sender and the time are missing, and the sender's message wins because
// the parties are checked first. In the third the appointment has a start but no end.
test.each([
  [{ sender: null, pickupTime: null }, '请先选择完整的寄件人地址'],
  [{ pickupTime: {} }, '请先选择完整的期望上门时间'],
  [{ pickupTime: { timeType: 1, appointStartTime: '2026-03-01 09:00:00' } }, '请先选择完整的期望上门时间'],
  [{ serviceType: ' ' }, '请先选择寄件方式'],
])('a body with %j is refused', (change, message) => {
  expect(() => payload({}, change)).toThrow(message)
})

test.each([
  [{ areaName: '广东省 深圳市' }, '请在地址簿中补全省市区'],
  [{ areaName: '广东省 深圳市 南山区 粤海街道' }, '请在地址簿中补全省市区'],
  [{ mobile: ' ' }, '请在地址簿中补全姓名、手机号和详细地址'],
])('an address with %j is refused', (change, message) => {
  expect(() => addressBookEntryToParty({ ...ENTRY, ...change })).toThrow(message)
})

// One minute decides between the first two rows: at 07:59 the hour is 7 and a start after 8 will
// do, at 08:00 it must be after 9. At 18:00 nothing is left today, and tomorrow falls in the next
// month.
test.each([
  ['07:59', 'normal', '今天 09:00-11:00', '2026-02-28 09:00:00'],
  ['08:00', 'normal', '今天 11:00-13:00', '2026-02-28 11:00:00'],
  ['18:00', 'large', '明天 09:00-11:00', '2026-03-01 09:00:00'],
  ['18:00', 'fast', '尽快上门（预计2小时内）', ''],
] as const)('at %s the first pickup of the mode %s is %s', (clock, mode, displayText, appointStartTime) => {
  expect(buildPickupTimeOptions(Date.parse(`2026-02-28T${clock}+08:00`), mode)[0]).toMatchObject({
    displayText,
    appointStartTime,
  })
})

test('the body names the courier that was chosen, and the whole appointment', () => {
  const first = { itemCode: 'a', itemId: 1, providerCode: 'a', serviceType: 'type-a' }
  const chosen = { itemCode: 'b', itemId: 2, providerCode: 'b', serviceType: 'type-b' }
  // The body is checked against the real clock, so the appointment has to lie far ahead or the
  // test would fail once it had begun.
  const appointment = { timeType: 1, appointStartTime: '2099-03-01 09:00:00', appointEndTime: '2099-03-01 11:00:00' }
  // The chosen courier is second in the list, so code that simply took the first offer would be
  // caught.
  const quoted = { quote: { serviceItemList: [first, chosen] }, selectedService: chosen }
  const shipment = { ...createShipment('shipment-1', party), parcel: PARCEL, ...quoted }
  expect(payload({}, { shipment, pickupTime: appointment })).toMatchObject({
    itemCode: 'b',
    itemId: 2,
    designatedProviderId: 'b',
    serviceType: 'type-b',
    ...appointment,
  })
})
