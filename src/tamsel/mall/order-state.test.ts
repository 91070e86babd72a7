/*
 * Checks, state by state, the text and buttons that orders and after-sales get, and the chip
 * colour shared by orders and group-buy records. The tables feed bare records through the attach
 * functions, which write `buttons` onto the record itself, so the result is read back from the
 * same object.
 */
import { expect, test } from 'vitest'
import { afterSaleStatusText, attachAfterSaleButtons } from './after-sale-state'
import { attachOrderButtons, orderStatusClass, orderStatusText } from './order-state'

// `combination` comes after the state's own buttons, and stands alone at 10, which has none. With
// a null `combinationRecordId` a type 3 order gets no such button.
test.each([
  [{ status: 0 }, '待付款', 'cancel pay'],
  [{ status: 0, deliveryType: 2 }, '待付款', 'cancel pay'],
  [{ status: 10 }, '待发货', ''],
  [{ status: 10, deliveryType: 2 }, '待自提', ''],
  [{ status: 20 }, '待收货', 'express confirm'],
  [{ status: 30, commentStatus: false }, '待评价', 'express comment'],
  [{ status: 30, commentStatus: true }, '已完成', 'express'],
  [{ status: 40 }, '已关闭', 'delete'],
  [{ status: 10, type: 3, combinationRecordId: 7 }, '待发货', 'combination'],
  [{ status: 40, type: 3, combinationRecordId: 7 }, '已关闭', 'delete combination'],
  [{ status: 0, type: 3, combinationRecordId: null }, '待付款', 'cancel pay'],
  [{ status: 50 }, '未知【50】', ''],
])('the order %o reads %s and offers "%s"', (fields, text, buttons) => {
  // The stale `pay` must vanish: at status 10 the list ends empty, which shows that attaching
  // replaces the buttons instead of adding to them.
  const order = { ...fields, buttons: ['pay' as const] }
  attachOrderButtons(order)
  expect([orderStatusText(order), order.buttons.join(' ')]).toEqual([text, buttons])
})

test.each([
  ['an unpaid order or an open group', 0, 'warning-color'],
  ['a full group', 1, 'success-color'],
  ['a failed group', 2, 'danger-color'],
  ['a shipped order', 20, 'warning-color'],
  ['a received order', 30, 'success-color'],
  ['a closed order', 40, 'info-color'],
])('the chip of %s', (_, status, colour) => expect(orderStatusClass({ status })).toBe(colour))

// The way matters in state 20: only way 20 offers `delivery` there, while state 10 reads the same
// for both.
test.each([
  [10, 10, '申请中', 'cancel'],
  [10, 20, '申请中', 'cancel'],
  [20, 20, '待退货', 'cancel delivery'],
  [20, 10, '商家已同意', ''],
  [30, 20, '待商家收货', ''],
  [50, 10, '退款成功', ''],
  [62, 20, '商家已拒绝', ''],
  [99, 10, '未知【99】', ''],
])('an after-sale in state %i by way %i reads %s and offers "%s"', (status, way, text, buttons) => {
  const afterSale = { status, way, buttons: ['delivery' as const] }
  attachAfterSaleButtons(afterSale)
  expect([afterSaleStatusText(afterSale), afterSale.buttons.join(' ')]).toEqual([text, buttons])
})
