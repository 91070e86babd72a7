// How member 10001 comes to see something on every page.
import type { Page } from '@playwright/test'
import type { backendControls } from '../../sandbox/backend/core/client'
import type { appDriver } from './app'
import { seatsPage } from './films'
import { button } from './mall'
import { phoneField } from './recharge'

interface Drivers {
  app: ReturnType<typeof appDriver>
  backend: ReturnType<typeof backendControls>
  page: Page
}

const queryOf = (address: string) => address.slice(address.indexOf('?') + 1)
const draft = encodeURIComponent(JSON.stringify({ items: [{ skuId: 100101, count: 1 }] }))

/** The routes that need a query, with one that the seed data answers. */
const QUERIES: Record<string, string> = {
  '/pages/index/page': 'id=501',
  '/pages/notice/detail': 'id=2013',
  '/pages/movie/film': 'id=2001&cityId=5',
  '/pages/movie/cinema': 'id=301&cityId=5&filmId=2001&name=星澜影城',
  '/pages/movie/seats': queryOf(seatsPage(2)),
  '/pages/movie/order-detail': 'id=31007',
  '/pages/goods/index': 'id=1001',
  '/pages/goods/groupon': 'id=3006',
  '/pages/goods/seckill': 'id=4101',
  '/pages/goods/point': 'id=5001',
  '/pages/goods/comment/add': 'id=20005',
  '/pages/goods/comment/list': 'id=1001',
  '/pages/store/index': 'id=201',
  '/pages/order/detail': 'id=20008',
  '/pages/order/confirm': `data=${draft}`,
  '/pages/order/aftersale/return-delivery': 'id=21002',
  '/pages/order/aftersale/detail': 'id=21002',
  '/pages/order/aftersale/log': 'id=21002',
  '/pages/order/express/log': 'id=20008',
  '/pages/user/address/edit': 'id=601',
  '/pages/public/invite': 'inviteCode=LZX8000',
  '/pages/public/register-success': 'mobile=13800138000&status=registered',
  '/pages/public/richtext': 'type=about-us',
  '/pages/public/error': 'errCode=NetworkError',
  '/pages/public/webview': `url=${encodeURIComponent('https://m.voltara.example/topic/green')}`,
  '/pages/coupon/detail': 'id=8004',
  '/pages/active/privilege/search': 'keyword=视频',
  '/pages/active/privilege/detail': 'categoryId=403',
  '/pages/active/privilege/pay-success': 'rightsOrderId=41008',
  '/pages/active/privilege/order-detail': 'id=41008',
  '/pages/work-detail/index': 'id=10001999',
  '/pages/benefit/detail': 'id=9',
  '/pages/benefit/order-detail': 'id=61010',
  '/pages/recharge/coupon-select': 'amount=50',
  '/pages/recharge/order-detail': 'order=610094',
  '/pages/recharge/aftersale-detail': 'order=610085',
  '/pages/recharge/aftersale-apply': 'order=610094',
  '/pages/activity/collection-confirm': 'levelId=101',
  '/pages/activity/compute-center-detail':
    'facilityTypeCode=COMPUTE_HOST&facilityTypeName=算力主机&activationType=video',
  '/pages/activity/groupon/detail': 'id=31003',
  '/pages/activity/index': 'activityId=6001',
}

export const addressOf = (path: string) => (QUERIES[path] ? `${path}?${QUERIES[path]}` : path)

type Walk = (drivers: Drivers, path: string) => Promise<unknown>

const tapping =
  (start: string, ...names: (string | RegExp)[]): Walk =>
  async ({ app }) => {
    await app.open(addressOf(start))
    for (const name of names) await button(app.top, name).first().click()
  }

const withPayOrder =
  (query: (order: { id: number; no: string }) => string): Walk =>
  async ({ app, backend }, path) =>
    app.open(`${path}?${query(await backend.control('createPayOrder'))}`)

/** The pages that show what the page before them has handed over. */
const WALKS: Record<string, Walk> = {
  '/pages/movie/confirm': tapping('/pages/movie/seats', /^[12]排.*，可选$/, /确认座位$/),
  '/pages/public/webview': tapping('/pages/index/index', '低碳生活'),
  async '/pages/public/wechat-bind'({ app }, path) {
    await app.setStorage('wechat-bind-ticket', 'ticket')
    await app.open(path)
  },
  '/pages/order/aftersale/apply': tapping('/pages/order/detail', '申请售后'),
  '/pages/active/privilege/confirm': tapping('/pages/active/privilege/index', /^星澜视频/, '提取卡密'),
  '/pages/benefit/confirm': tapping('/pages/benefit/detail', '立即购买'),
  '/pages/pay/index': withPayOrder(({ id }) => `id=${id}`),
  '/pages/pay/alipay_invoke/index': withPayOrder(({ id }) => `id=${id}`),
  '/pages/pay/order-detail/index': withPayOrder(({ no }) => `no=${no}`),
  '/pages/pay/result': withPayOrder(({ id }) => `id=${id}`),
  '/pages/recharge/pay_result': withPayOrder(({ id }) => `id=${id}`),
  async '/pages/activity/manager-verify-result'({ app }) {
    await app.open('/pages/activity/manager-verify')
    await app.top.getByRole('textbox').fill('20083')
    await button(app.top, '查询验证').click()
  },
  async '/pages/recharge/confirm-order'({ app }) {
    await app.open('/pages/recharge/index')
    await phoneField(app.top).fill('13800138000')
    for (const name of ['下一步', '知道了，立即支付', '直接充值']) await button(app.top, name).click()
  },
}

export const visitAsMember = (drivers: Drivers, path: string) =>
  WALKS[path]?.(drivers, path) ?? drivers.app.open(addressOf(path))
