import { expect, test } from 'vitest'
import { drawn } from '#sandbox/in-page'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import CashierPage from './index.vue'

const backend = useStandIn()
useSimulatedPhone()

test('beans that are given up again take nothing off', async () => {
  await backend.signIn()
  await backend.control('assets', { beans: 1234 })
  const { id } = await backend.control<{ id: number }>('createPayOrder')
  const page = drawn(CashierPage, {}, `/pages/pay/index?id=${id}`)
  await backend.settled()
  for (const name of ['选择抵扣', '最高可用1000Plimbit', '确定']) await page.tap(name)
  expect(page.text()).toMatch(/^订单支付￥40\.00/)
  for (const name of ['已抵扣', '暂不使用Plimbit', '确定']) await page.tap(name)
  expect(page.text()).toMatch(/^订单支付￥50\.00/)
})
