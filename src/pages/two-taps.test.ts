// What a member pays, orders or publishes goes out once, however fast they tap.
import { expect, test } from 'vitest'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'

const backend = useStandIn()
const openPage = await loadPages(
  backend,
  '/pages/goods/index',
  '/pages/goods/comment/add',
  '/pages/index/cart',
  '/pages/order/detail',
  '/pages/order/aftersale/detail',
  '/pages/pay/recharge',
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
