// What a member pays, orders or publishes goes out once, however fast they tap.
import { setTimeout as sleep } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'

const backend = useStandIn()
const openPage = await loadPages(
  backend,
  '/pages/activity/compute-center-detail',
  '/pages/goods/index',
  '/pages/goods/comment/add',
  '/pages/index/cart',
  '/pages/order/detail',
  '/pages/order/aftersale/detail',
  '/pages/pay/recharge',
  '/pages/user-extra/ai-token',
  '/pages/user/wallet/withdraw',
)

/** Agrees to whatever is asked, also where each tap has its own question. */
async function agree() {
  for (const question of messages.questions) if (question.kind === 'modal') question.confirm('')
  await backend.settled()
}

test.each([
  ['收藏', 'goods/index?id=1001', '/product/favorite/create'],
  ['发布', 'goods/comment/add?id=20005', '/trade/order/item-comment/create'],
  ['去结算', 'index/cart', '/product/spu/list-by-ids'],
  ['确认收货', 'order/detail?id=20008', '/trade/order/receive'],
  ['取消申请', 'order/aftersale/detail?id=21002', '/trade/after-sale/cancel'],
  ['确认充值', 'pay/recharge', '/pay/wallet/recharge/create'],
])('two taps on "%s" in %s send one call', async (button, url, call) => {
  await backend.signIn()
  const page = await openPage(`/pages/${url}`)
  if (url === 'pay/recharge') await page.tap('￥100.00')
  await Promise.all([page.tap(button), page.tap(button)])
  await agree()
  await agree()
  expect(await backend.calls(call)).toHaveLength(1)
})

// The answer comes between the two, and the form stays open as it was.
test.each([
  ['确认提现', 'user/wallet/withdraw', '/trade/brokerage-withdraw/create'],
  ['确认兑换', 'user-extra/ai-token', '/ai/token/exchange'],
  ['激活', 'activity/compute-center-detail?facilityTypeCode=SMALL_COMPUTE_CENTER', '/energy/facility/activate'],
])('a double tap on "%s" in %s sends one call on a quick line', async (button, url, call) => {
  await backend.signIn(10005)
  const page = await openPage(`/pages/${url}`)
  if (button === '确认提现') await page.tap('50元')
  await backend.fail(call, { delayMs: 50 })
  await page.tap(button)
  await sleep(350)
  await page.tap(button)
  await backend.settled()
  expect(await backend.calls(call)).toHaveLength(1)
})
