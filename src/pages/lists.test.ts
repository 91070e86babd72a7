// What all lists have in common, whatever they hold.
import { expect, test } from 'vitest'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useUserStore } from '@/tamsel/stores/user'

/**
 * A refusal that does arrive, with a code and a message, unlike the `status: 0` used for the tabs
 * below.
 */
const REFUSAL = { answer: { code: 400, msg: '请求参数不正确', data: null } }

/** Each list with the call that fills it. */
const LISTS = [
  ['order/list', '/trade/order/page'],
  ['order/aftersale/list', '/trade/after-sale/page'],
  ['coupon/list', '/promotion/coupon-template/page'],
  ['coupon/list?type=used', '/promotion/coupon/page'],
  ['goods/comment/list?id=1001', '/product/comment/page'],
  ['index/category', '/product/category/list'],
  ['brand/list', '/product/store/list'],
  ['pay/recharge-log', '/pay/wallet/recharge/page'],
  ['user/goods-collect', '/product/favorite/page'],
  ['user/goods-log', '/product/browse-history/page'],
  ['user/goods_details_store/index', '/trade/delivery/pick-up-store/list'],
  ['activity/index?activityId=6001', '/product/spu/page'],
  ['activity/groupon/list', '/promotion/combination-activity/page'],
  ['activity/groupon/order', '/promotion/combination-record/page'],
  ['activity/point/list', '/promotion/point-activity/page'],
  ['activity/seckill/list', '/promotion/seckill-config/list'],
  ['activity/seckill/list', '/promotion/seckill-activity/page'],
  ['active/privilege/order-list', '/rights/order/page'],
  ['benefit/index', '/benefit/product/page'],
  ['benefit/order-list', '/benefit/order/page'],
  ['activity/orders', '/energy/power-card/user-order/page'],
  ['activity/electricity-record', '/energy/power-card/record/page'],
  ['user/wallet/money', '/pay/wallet/transaction/page'],
  ['user/wallet/score', '/member/point/record/page'],
  ['commission/goods', '/product/spu/page'],
  ['commission/order', '/trade/brokerage-record/page'],
  ['commission/team', '/trade/brokerage-user/child-summary-page'],
  ['commission/wallet', '/trade/brokerage-record/page'],
] as const

/** What a member's own page shows of them. */
const OWN_WORDS = [
  ['order/list', '订单编号'],
  ['order/detail?id=20008', '订单编号'],
  ['order/aftersale/list', '服务单号'],
  ['order/aftersale/detail?id=21002', '服务单号'],
  ['order/aftersale/log?id=21002', '退货'],
  ['order/express/log?id=20008', '快递单号'],
  ['coupon/list?type=geted', '立即使用'],
  ['pay/recharge-log', '充值金额'],
  ['user/address/list', '林知夏'],
  ['user/address/edit?id=601', '朝阳区'],
  ['user/goods-collect', '￥'],
  ['user/goods-log', '￥'],
  ['activity/groupon/order', '拼团编号'],
] as const

/** Lists under tabs, each with the call that fills it and what its rows read. */
const TABBED = [
  ['activity/seckill/list', '/promotion/seckill-activity/page', '限量'],
  ['coupon/detail?id=8005', '/product/spu/page', '去购买'],
  ['movie/film?id=2001&cityId=5', '/movie/cinemas', '影城'],
  ['user-extra/ai-token', '/ai/token/record/page', 'AI 对话'],
] as const

/**
 * Takes the address without its query: "coupon/list?type=used" becomes "/pages/coupon/list".
 */
const pathOf = ([url]: readonly [string, ...string[]]) => `/pages/${url.split('?')[0]}`

const backend = useStandIn()
/**
 * Several rows share a page, such as the three of coupon/list, and the Set has each loaded once.
 * The loading is awaited here, before the tests are declared, so that no test has to wait for it.
 */
const openPage = await loadPages(backend, ...new Set([...LISTS, ...OWN_WORDS, ...TABBED].map(pathOf)))

/**
 * Keeps the query, unlike pathOf, because it picks the tab or the record that the page shows.
 */
const opened = (url: string) => openPage(`/pages/${url}`)

// activity/seckill/list stands in the table twice because it hangs on two calls, and the failure
// of either one has to offer a retry.
test.each(LISTS)('%s that the backend refuses is offered again, not called empty', async (url, call) => {
  await backend.signIn()
  await backend.fail(call, REFUSAL)
  const page = await opened(url)
  // These are the words of an empty list. Reading them after a refusal, a member would believe
  // there are no orders or coupons.
  expect(page.text()).not.toMatch(/暂无|还没有/)
  // The pages word their retry in two ways, so the test taps the one it finds. With neither on the
  // page, the tap has nothing to hit and the row fails.
  await page.tap(page.text().includes('重新加载') ? '重新加载' : '点击重试')
  // The retry has to be answered before the page is read. Otherwise the button might be missing
  // just because the list is still loading.
  await backend.settled()
  expect(page.text()).not.toMatch(/重新加载|点击重试/)
})

// The words are looked for before the switch as well. Without that, a page that never had any rows
// would pass the last check.
test.each(TABBED)('%s keeps no rows of one tab under another that gets no answer', async (url, call, words) => {
  await backend.signIn()
  const page = await opened(url)
  expect(page.text()).toContain(words)
  // The failure is set after the first tab has filled, so it hits the load of the second one. It
  // is given twice, so that a call which is repeated gets no answer either.
  await backend.fail(call, { status: 0, times: 2 })
  // The tabs are named differently on each page, so the first one that is not selected is taken by
  // its role. If there is none, nothing is clicked, the rows stay and the last check fails.
  page.root.querySelector<HTMLElement>('[role=tab][aria-selected=false]')?.click()
  await backend.settled()
  expect(page.text()).not.toContain(words)
})

// Detail, log and form pages are in this table too, since a record opened by its id is as much the
// member's own as a list.
test.each(OWN_WORDS)('what %s shows of a member goes with them', async (url, words) => {
  await backend.signIn()
  const page = await opened(url)
  expect(page.text()).toContain(words)
  // The logout goes straight to the store while the page stays open. No navigation helps, so the
  // page itself has to notice that its member is gone.
  useUserStore().logout()
  await backend.settled()
  expect(page.text()).not.toContain(words)
})
