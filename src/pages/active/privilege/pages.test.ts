import { expect, test } from 'vitest'
import { answerDialog } from '#sandbox/hands'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'

const backend = useStandIn()
const open = await loadPages(
  backend,
  '/pages/active/privilege/order-detail',
  '/pages/active/privilege/order-list',
  '/pages/active/privilege/pay-success',
)

test('an order whose cancellation is declined stays', async () => {
  await backend.signIn()
  const { tap } = await open('/pages/active/privilege/order-list')
  await tap('取消订单')
  answerDialog('dismiss')
  await backend.settled()
  expect([backend.toast(), await backend.calls('/rights/order/cancel-order')]).toEqual([undefined, []])
})

test('an order names all that was paid for it, in cash and in compute', async () => {
  await backend.signIn()
  const data = { id: 5, payStatus: 1, orderStatus: 100, channelPrice: 400, computeDeductPrice: 90, computeAmount: 1.5 }
  await backend.fail('/rights/order/get', { answer: { code: 0, data } })
  const { root } = await open('/pages/active/privilege/order-detail?id=5')
  expect(root.textContent).toMatch(/现金支付¥ 4.*算力抵扣¥ 0\.9 \/ 1\.5 算力/)
})

test('a card that is redeemed by its picture or by its number shows both in its order', async () => {
  await backend.signIn()
  const thirdCard = '{"cardNo":"A1","qrCode":"https://img.voltara.example/a1.png"}'
  await backend.fail('/rights/order/get', { answer: { code: 0, data: { id: 5, payStatus: 1, thirdCard } } })
  const { root } = await open('/pages/active/privilege/order-detail?id=5')
  expect(root.textContent).toMatch(/卡号:\s*A1.*兑换图片/)
})

test('the order whose button was tapped is the one that is cancelled', async () => {
  await backend.signIn()
  const list = [
    { id: 5, payStatus: 1 },
    { id: 6, payStatus: 0 },
  ]
  await backend.fail('/rights/order/page', { answer: { code: 0, data: { list, total: 2 } } })
  const { tap } = await open('/pages/active/privilege/order-list')
  await tap('取消订单')
  answerDialog('confirm')
  await backend.settled()
  expect(await backend.calls('/rights/order/cancel-order')).toMatchObject([{ query: { id: '6' } }])
})

test.each(['order-detail?id=41009', 'pay-success?rightsOrderId=41009'])(
  '%s keeps the card secret when a return is refused, but not for another member',
  async address => {
    await backend.signIn()
    const page = await open(`/pages/active/privilege/${address}`)
    page.cover()
    await backend.fail('/rights/order/get', { answer: { code: 9, msg: '系统繁忙' } })
    page.uncover()
    await backend.settled()
    expect(page.text()).toContain('卡密:')

    await backend.signIn(10002)
    await backend.settled()
    expect(page.text()).not.toContain('卡密:')
  },
)
