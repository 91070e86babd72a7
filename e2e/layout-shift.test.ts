import { setTimeout as sleep } from 'node:timers/promises'
import { expect, test } from './support/test'
import { addressOf } from './support/ways-in'

const MOST_SHIFT = 0.005

/** Each page with a text that comes with its last answer. */
const PAGES = [
  ['/', '权益兑换'],
  ['/pages/index/user', '量子计算机'],
  ['/pages/index/page?id=501', '已售'],
  ['/pages/goods/index?id=1001', '会员折扣'],
  ['/pages/goods/point?id=5001', '规格参数'],
  ['/pages/recharge/index', '算力至高抵扣'],
  ['/pages/recharge/aftersale-apply?order=610094', '上传录屏视频'],
  ['/pages/ai-home/index', '生图/改图'],
  ['/pages/benefit/detail?id=9', '办理与使用须知'],
  ['/pages/benefit/order-detail?id=61010', '创建时间'],
  ['/pages/activity/collection', '顶级收藏家'],
  ['/pages/activity/business-service', '商务合作专属通道'],
  ['/pages/activity/compute-center', '13.32'],
  ['/pages/movie/order-detail?id=31011', '付款凭证'],
  [addressOf('/pages/order/confirm'), '算力至高抵扣'],
] as const

const summedShifts = () =>
  new Promise<number>(resolve =>
    requestAnimationFrame(() =>
      setTimeout(() => {
        const observer = new PerformanceObserver(() => {})
        observer.observe({ type: 'layout-shift', buffered: true })
        resolve(observer.takeRecords().reduce((sum, shift) => sum + Reflect.get(shift, 'value'), 0))
      }),
    ),
  )

for (const [address, lateText] of PAGES) {
  test(`nothing jumps while ${address} fills on a slow line`, async ({ app, page }) => {
    await page.route('**/*', async route => {
      const request = route.request()
      // The goods' own record is the largest answer, and the last of those asked for with it.
      if (request.resourceType() === 'fetch') await sleep(request.url().includes('/spu/get-detail') ? 1000 : 300)
      await route.continue()
    })
    await app.signIn()
    await app.open(address)
    await app.top.getByText(lateText).first().waitFor()
    expect(await page.evaluate(summedShifts)).toBeLessThan(MOST_SHIFT)
  })
}

test('a wait is shown once: by the page’s own grey shapes, or else by the indicator', async ({
  app,
  backend,
  page,
  phone,
}) => {
  const indicator = page.getByText('加载中', { exact: true })
  await app.signIn()
  await backend.fail('/member/address/list', { delayMs: 2000 })
  await app.open('/pages/user/address/list')
  await app.top.getByRole('progressbar').waitFor()
  await sleep(1000)
  await expect(indicator).toHaveCount(0)

  // An ad's own grey shapes say nothing of the page.
  const TRANSFER = '/pages/activity/compute-transfer'
  await backend.control('setFeedPlacement', { pageRoute: TRANSFER, position: 'BOTTOM' })
  await phone.script('ad.nativeFeed.show', { delayMs: 10_000 })
  await backend.fail('/energy/asset/account/list', { delayMs: 4000 })
  await app.open(TRANSFER)
  await app.top.getByLabel('广告位').waitFor()
  await expect(indicator).toBeVisible({ timeout: 2000 })
})
