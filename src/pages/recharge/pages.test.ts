import { expect, test, vi } from 'vitest'
import { h, nextTick, ref } from 'vue'
import { typeInto } from '#sandbox/hands'
import { drawn, loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import * as router from '@/tamsel/router'
import HolderDialog from './components/centre/holder-dialog.vue'

const backend = useStandIn()
const open = await loadPages(
  backend,
  '/pages/recharge/aftersale-apply',
  '/pages/recharge/aftersale-detail',
  '/pages/recharge/order-detail',
  '/pages/recharge/order-list',
  '/pages/recharge/pay_result',
)

test('a refused ticket is not called filed, and can be sent again', async () => {
  await backend.signIn()
  const { root, tap } = await open('/pages/recharge/aftersale-apply?order=610094')
  await typeInto(root, '请输入具体的售后原因...', '话费没有到账')
  await backend.fail('/recharge/user-order-after-sale/add', { answer: { code: 9, msg: '工单系统维护中' } })
  for (const words of ['工单系统维护中', '提交成功']) {
    await tap('提交售后')
    await backend.settled()
    expect(backend.toast()).toBe(words)
  }
})

test('a ticket whose answer was lost is called filed, and no other in its place', async () => {
  await backend.signIn()
  const { root, tap } = await open('/pages/recharge/aftersale-apply?order=610094')
  const INFO = '/recharge/user-order-after-sale/query-by-order-no'
  async function file(reason: string) {
    await typeInto(root, '请输入具体的售后原因...', reason)
    await tap('提交售后')
    await backend.settled()
    return backend.toast()
  }
  await backend.fail('/recharge/user-order-after-sale/add', { drop: true })
  await backend.fail(INFO, { answer: { code: 500, msg: '系统繁忙' } })
  expect(await file('话费没有到账')).toBe('提交失败，请稍后重试')
  expect(await file('话费少到账')).toBe('该订单已有处理中的售后工单')
  expect(await file('话费没有到账')).toBe('提交成功')
})

test('an order names all that was paid for it, in cash and in compute, and calls nothing else paid', async () => {
  await backend.signIn()
  const { root } = await open('/pages/recharge/order-list?type=1')
  const card = (id: string) => [...root.querySelectorAll('article')].find(it => it.textContent?.includes(id))
  expect(card('610095')?.textContent).toMatch(/实付：￥\d+ \+ 19算力/)
  expect(card('610099')?.textContent).toMatch(/订单金额：￥\d+/)
})

test('the holder of one number is not proposed as the holder of the next', async () => {
  const show = ref(true)
  const { root } = drawn(() => h(HolderDialog, { show: show.value, phone: '13800138000' }))
  await typeInto(root, '机主姓名', '林知夏')
  for (const isShown of [false, true]) {
    show.value = isShown
    await nextTick()
  }
  expect(root.querySelector('input')?.value).toBe('')
})

test('whoever has paid for electricity is led to the electricity orders', async () => {
  const openPage = vi.spyOn(router, 'openPage').mockResolvedValue()
  await backend.signIn()
  const { id } = await backend.control<{ id: number }>('createPayOrder', { orderType: 2 })
  const { tap } = await open(`/pages/recharge/pay_result?id=${id}&fg=1`)
  await tap('查看订单')
  expect(openPage).toHaveBeenCalledWith('/pages/recharge/order-list', { type: 1 })
})

test.each([
  ['order-detail?order=610094', '/recharge/user-order/get-order-info'],
  ['aftersale-detail?order=610085', '/recharge/user-order-after-sale/query-by-order-no'],
  ['aftersale-apply?order=610094', '/recharge/user-order/get-order-info'],
])('%s keeps its order when a return is refused', async (address, call) => {
  await backend.signIn()
  const page = await open(`/pages/recharge/${address}`)
  page.cover()
  await backend.fail(call, { answer: { code: 9, msg: '系统繁忙' } })
  page.uncover()
  await backend.settled()
  expect(page.text()).toContain('充值成功')
})
