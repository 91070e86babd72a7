import { expect, test } from 'vitest'
import { h, nextTick, ref } from 'vue'
import { drawPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import AftersaleApply from './aftersale-apply.vue'
import HolderDialog from './components/centre/holder-dialog.vue'
import OrderList from './order-list.vue'

const backend = useStandIn()

test('a refused ticket is not called filed, and can be sent again', async () => {
  await backend.signIn()
  const { tap, type } = drawPage(AftersaleApply, '/pages/recharge/aftersale-apply?order=610094')
  await backend.settled()
  await type('请输入具体的售后原因...', '话费没有到账')
  await backend.fail('/recharge/user-order-after-sale/add', { answer: { code: 9, msg: '工单系统维护中' } })
  for (const words of ['工单系统维护中', '提交成功']) {
    await tap('提交售后')
    await backend.settled()
    expect(backend.toast()).toBe(words)
  }
})

test('an order names all that was paid for it, in cash and in compute', async () => {
  await backend.signIn()
  const { screen } = drawPage(OrderList, '/pages/recharge/order-list?type=1')
  await backend.settled()
  const card = [...screen.querySelectorAll('article')].find(({ textContent }) => textContent?.includes('610095'))
  expect(card?.textContent).toMatch(/实付：￥\d+ \+ 19算力/)
})

test('the holder of one number is not proposed as the holder of the next', async () => {
  const show = ref(true)
  const { screen, type } = drawPage(() => h(HolderDialog, { show: show.value, phone: '13800138000' }))
  await type('机主姓名', '林知夏')
  for (const isShown of [false, true]) {
    show.value = isShown
    await nextTick()
  }
  expect(screen.querySelector('input')?.value).toBe('')
})
