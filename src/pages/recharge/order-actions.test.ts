import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { granted, useStandIn } from '#sandbox/testing'
import * as messages from '@/kit/messages'
import { getOrderList, type RechargeOrder } from '@/tamsel/api/recharge'
import { go } from '@/tamsel/router'
import { deleteExpiredRecharge, RECHARGE_ORDER_DELETED, repeatRecharge } from './order-actions'

vi.mock('@/tamsel/router', async original => ({ ...(await original()), go: vi.fn() }))

const backend = useStandIn()
const DELETE = '/recharge/order/delete'
const REFUSED = { answer: { code: 9, msg: '' } }
let order: RechargeOrder

beforeEach(async () => {
  vi.mocked(go).mockClear()
  await backend.signIn()
  const { list = [] } = await granted(getOrderList({ orderType: 1, orderStatus: 40, pageNo: 1, pageSize: 1 }))
  order = list[0] as RechargeOrder
  await backend.fail('/recharge/order/account', REFUSED)
})

test('two taps repeat once, with the whole account of the order info when it cannot be had otherwise', async () => {
  await Promise.all([repeatRecharge(order), repeatRecharge(order)])
  const handover = { account: '0319002288461057', accountType: '店铺', identityLast: '08152X' }
  expect(vi.mocked(go).mock.calls).toMatchObject([['/pages/recharge/index', { type: 1 }, { handover }]])
})

test('a masked account never reaches the form', async () => {
  await backend.fail('/recharge/user-order/get-order-info', REFUSED)
  await repeatRecharge(order)
  expect(backend.toast()).toBe('订单资料不完整，请刷新后重试')
  expect(go).not.toHaveBeenCalled()
})

test.each([
  ['declined', false, undefined, undefined],
  ['refused by the backend', true, { answer: { code: 9, msg: '订单处理中' } }, '订单处理中'],
  ['lost on the way', true, { status: 0 }, '删除失败'],
])('a deletion that is %s leaves the order in the list', async (_, confirm, fault, words) => {
  vi.spyOn(messages, 'showModal').mockResolvedValue({ confirm, cancel: !confirm, content: '' })
  const listed = vi.fn()
  onTestFinished(RECHARGE_ORDER_DELETED.on(listed))
  if (fault) await backend.fail(DELETE, fault)
  expect([await deleteExpiredRecharge(order), backend.toast()]).toEqual([false, words])
  expect(listed).not.toHaveBeenCalled()
  expect(await backend.calls(DELETE)).toHaveLength(confirm ? 1 : 0)
})
