import { beforeEach, expect, test } from 'vitest'
import { granted, useStandIn } from '#sandbox/testing'
import { submitOrder } from '@/tamsel/api/pay/order'
import { getPayWallet } from '@/tamsel/api/pay/wallet'
import { getCombinationRecordDetail } from '@/tamsel/api/promotion/combination'
import {
  cancelAfterSale,
  createAfterSale,
  deliveryAfterSale,
  getAfterSale,
  getAfterSaleLogList,
} from '@/tamsel/api/trade/after-sale'
import { createOrder, getOrderDetail, type TradeOrderItem } from '@/tamsel/api/trade/order'

const backend = useStandIn()
beforeEach(() => backend.signIn())

const balance = async () => (await granted(getPayWallet())).balance
const orderOf = (id: number | string) => granted(getOrderDetail(id))
const linesOf = async (id: number) => (await orderOf(id)).items as [TradeOrderItem, ...TradeOrderItem[]]
const decide = (agrees = true) => backend.control<{ status: number }>('decideAfterSale', { agrees })
const apply = ({ id, payPrice }: TradeOrderItem, way: string) =>
  createAfterSale({ orderItemId: id, refundPrice: payPrice, way, applyReason: '' })

test('a return is refunded after its parcel has arrived, and every step is logged', async () => {
  const before = await balance()
  const [line] = await linesOf(20008)
  const id = await granted(apply(line, '20'))
  expect(await apply(line, '20')).toMatchObject({ msg: '该商品已申请售后，请勿重复申请' })

  await decide()
  await granted(deliveryAfterSale({ id, logisticsId: 2, logisticsNo: 'SH123' }))
  expect(await cancelAfterSale(id)).toMatchObject({ msg: '当前状态不能取消售后' })
  await decide()
  expect(await balance()).toBe(before)
  await decide()

  expect(await balance()).toBe(before + line.payPrice)
  expect(await orderOf(20008)).toMatchObject({ status: 20, refundPrice: line.payPrice })
  expect(await granted(getAfterSaleLogList(id))).toMatchObject([50, 40, 30, 20, 10].map(status => ({ status })))
})

test('refunding line by line gives back what was paid, and no more', async () => {
  const before = await balance()
  for (const line of await linesOf(20008)) {
    await granted(apply(line, '10'))
    expect([await decide(), await decide()]).toMatchObject([{ status: 40 }, { status: 50 }])
  }
  const { status, payPrice, refundPrice } = await orderOf(20008)
  expect([status, refundPrice, await balance()]).toEqual([40, payPrice, before + payPrice])
})

test('a line that was refused or withdrawn can be applied for again', async () => {
  const [line] = await linesOf(20009)
  expect(await apply(line, '20')).toMatchObject({ msg: '订单未发货，不能退货' })
  await granted(apply(line, '10'))
  expect(await decide(false)).toMatchObject({ status: 62 })
  const id = await granted(apply(line, '10'))
  await granted(cancelAfterSale(id))
  expect(await granted(getAfterSale(id))).toMatchObject({ status: 61 })
  expect(await linesOf(20009)).toMatchObject([{ afterSaleStatus: 0 }])
})

test('a group that does not fill up in a day fails, with the money back', async () => {
  const before = await balance()
  const draft = { items: [{ skuId: 101701, count: 1 }], deliveryType: 1, addressId: 601, pointStatus: false }
  const { id, payOrderId } = await granted(createOrder({ ...draft, combinationActivityId: 3006 }))
  await granted(submitOrder({ id: payOrderId ?? 0, channelCode: 'wallet', channelExtras: {} }))
  expect(await balance()).toBeLessThan(before)

  await backend.stepTime(24 * 3_600_000)
  const { status, combinationRecordId } = await orderOf(id)
  const { headRecord } = await granted(getCombinationRecordDetail(combinationRecordId ?? 0))
  expect([status, headRecord.status, await balance()]).toEqual([40, 2, before])
})
