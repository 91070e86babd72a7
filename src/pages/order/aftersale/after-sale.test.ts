import { beforeEach, expect, test } from 'vitest'
import { granted, useStandIn } from '#sandbox/testing'
import { AFTER_SALE_STATUS, cancelAfterSale, createAfterSale, deliveryAfterSale } from '@/tamsel/api/trade/after-sale'
import { getOrderDetail } from '@/tamsel/api/trade/order'
import { retriable } from '@/tamsel/mall/retriable'
import { hasReached, RETURN_FILED_STATUSES } from './after-sale'
import { hasAfterSale } from './apply/application'

const CREATE = '/trade/after-sale/create'
const DELIVERY = '/trade/after-sale/delivery'

const backend = useStandIn()
beforeEach(() => backend.signIn())

async function apply() {
  const [line] = (await granted(getOrderDetail(20008))).items
  const send = retriable(
    orderItemId => createAfterSale({ orderItemId, refundPrice: line?.payPrice ?? 0, way: '20', applyReason: '' }),
    itemId => hasAfterSale(20008, itemId),
  )
  return send(line?.id ?? 0)
}

const parcelForm = () =>
  retriable(
    (id, logisticsNo: string) => deliveryAfterSale({ id, logisticsId: 2, logisticsNo }),
    id => hasReached(id, RETURN_FILED_STATUSES),
  )

const withdraw = retriable(cancelAfterSale, id => hasReached(id, [AFTER_SALE_STATUS.WITHDRAWN]))

test('an application whose answer was lost has been made', async () => {
  await backend.fail(CREATE, { drop: true })
  expect(await apply()).toBe(true)
  expect(backend.toast()).toBeUndefined()
})

test('an application that never arrived has not been made, also for a line that names no state', async () => {
  const order = await granted(getOrderDetail(20008))
  const items = order.items.map(line => ({ ...line, afterSaleStatus: null }))
  await backend.fail('/trade/order/get-detail', { answer: { code: 0, data: { ...order, items } }, times: 2 })
  await backend.fail(CREATE, { status: 0 })
  expect(await apply()).toBe(false)
})

test('what the backend refuses is not called done', async () => {
  const refuse = (path: string) => backend.fail(path, { answer: { code: 500, msg: '系统繁忙', data: null } })
  await refuse(CREATE)
  expect(await apply()).toBe(false)
  await apply()
  const { id } = await backend.control<{ id: number }>('decideAfterSale')

  await refuse(DELIVERY)
  expect([await parcelForm()(id, 'SH1'), backend.toast()]).toEqual([false, '系统繁忙'])
})

test('a parcel whose answer was lost has been filed, also when only the next try finds out', async () => {
  await apply()
  const { id } = await backend.control<{ id: number }>('decideAfterSale')
  await backend.fail(DELIVERY, { drop: true })
  await backend.fail('/trade/after-sale/get', { status: 0 })
  const fileParcel = parcelForm()
  expect(await fileParcel(id, 'SH1')).toBe(false)
  expect(await fileParcel(id, 'SH1')).toBe(true)
  expect(backend.toast()).toBeUndefined()

  expect(await withdraw(id)).toBe(false)
  expect(backend.toast()).toBe('当前状态不能取消售后')
})

test.each([
  ['was filed', undefined, true],
  ['got no answer', { drop: true }, false],
] as const)('a corrected number is not called filed when the first one %s', async (_, fault, isFiled) => {
  const fileParcel = parcelForm()
  if (fault) {
    await backend.fail(DELIVERY, fault)
    await backend.fail('/trade/after-sale/get', { status: 0 })
  }
  expect(await fileParcel(21002, 'SH1')).toBe(isFiled)
  expect([await fileParcel(21002, 'SH2'), backend.toast()]).toEqual([false, '当前状态不能填写退货物流'])
  await backend.fail(DELIVERY)
  expect([await fileParcel(21002, 'SH2'), backend.toast()]).toEqual([false, '网络请求出错'])
})
