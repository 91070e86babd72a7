import { beforeEach, expect, test } from 'vitest'
import { loadPages } from '#sandbox/in-page'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { granted, useStandIn } from '#sandbox/testing'
import { createWalletRecharge } from '@/tamsel/api/pay/wallet'

const backend = useStandIn()
const openPage = await loadPages(backend, '/pages/pay/index', '/pages/pay/recharge-log')
useSimulatedPhone()

async function openCashier() {
  const { id } = await backend.control<{ id: number }>('createPayOrder')
  return openPage(`/pages/pay/index?id=${id}`)
}

beforeEach(() => backend.signIn())

test('beans that are given up again take nothing off', async () => {
  await backend.control('assets', { beans: 1234 })
  const page = await openCashier()
  for (const name of ['选择抵扣', '最高可用1000Plimbit', '确定']) await page.tap(name)
  expect(page.text()).toMatch(/^订单支付￥40\.00/)
  for (const name of ['已抵扣', '暂不使用Plimbit', '确定']) await page.tap(name)
  expect(page.text()).toMatch(/^订单支付￥50\.00/)
})

test('a transfer carries the remark that the backend looks for', async () => {
  const data = { qrCodeUrl: 'https://img.voltara.example/qr.png', paymentRemark: 'V8817' }
  await backend.fail('/pay/order/personal-qr/config', { answer: { code: 0, data } })
  const page = await openCashier()
  await page.tap('支付宝个人')
  expect(page.text()).toContain('付款备注请填写：V8817')
})

test('every top-up is listed, also several of the same amount', async () => {
  for (let topUp = 0; topUp < 3; topUp++) await granted(createWalletRecharge({ payPrice: 100_000 }))
  const { root, reachBottom } = await openPage('/pages/pay/recharge-log')
  expect(root.querySelectorAll('article')).toHaveLength(5)
  reachBottom()
  await backend.settled()
  expect(root.querySelectorAll('article')).toHaveLength(6)
})
