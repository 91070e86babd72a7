import type { Locator } from '@playwright/test'
import { API_HOSTS } from '../sandbox/backend/core/hosts'
import { expect, test } from './support/test'

const FIRST_GOODS = '云感头戴式降噪耳机'
const TEMPLATE = '/promotion/diy-template/used'

const tabBar = (top: Locator) => top.getByRole('navigation', { name: '主导航' })
const tab = (top: Locator, name: string) => tabBar(top).getByRole('button', { name })
const firstGoods = (top: Locator) => top.getByText(FIRST_GOODS).first()
const scrollTop = (top: Locator) => top.locator('.page-scroll').evaluate(scroller => scroller.scrollTop)

test('tabs switch and keep their scroll', async ({ app, page }) => {
  await app.open()
  await expect(firstGoods(app.top)).toBeVisible()
  await app.top.locator('.page-scroll').evaluate(scroller => scroller.scrollTo(0, 300))
  const position = await scrollTop(app.top)
  expect(position).toBeGreaterThan(0)

  for (const [name, path] of Object.entries({ 分类: 'category', 我的: 'user', 首页: 'index' })) {
    await tab(app.top, name).click()
    await expect(page).toHaveURL(`/pages/index/${path}`)
    await expect(tabBar(app.top).locator('[aria-current]')).toHaveText(name)
  }
  expect(await scrollTop(app.top)).toBe(position)
})

test('the cart’s badge counts pieces, up to "99+"', async ({ app }) => {
  for (const [count, text] of [
    [39, '购物车99'],
    [40, '购物车99+'],
  ] as const) {
    await app.setStorage('cart-store', {
      list: [
        { id: 1, count: 60 },
        { id: 2, count },
      ],
    })
    await app.open()
    await expect(tab(app.top, '购物车')).toHaveText(text)
  }
})

test.describe('in a wide window', () => {
  test.use({ viewport: { width: 1280, height: 800 }, isMobile: false })

  test('the app is a centred column with the tab bar at its foot', async ({ app, page }) => {
    await app.open()
    expect(await app.top.boundingBox()).toEqual({ x: 400, y: 0, width: 480, height: 800 })
    expect(await tabBar(app.top).boundingBox()).toEqual({ x: 400, y: 736, width: 480, height: 64 })
    await page.setViewportSize({ width: 1280, height: 600 })
    await expect.poll(() => tabBar(app.top).boundingBox()).toMatchObject({ y: 536 })
  })
})

test('a deep link, a reload and both ways back work', async ({ app, page }) => {
  await app.open('/pages/notice/index')
  await app.go('/pages/goods/index?id=1001')
  await expect(page).toHaveURL('/pages/goods/index?id=1001')
  await page.reload()
  await expect(page).toHaveTitle('商品详情')
  await page.goBack()
  await expect(page).toHaveTitle('公告')
  await app.top.getByRole('button', { name: '返回', exact: true }).click()
  await expect(firstGoods(app.top)).toBeVisible()
})

test('with the first API base off, home fills from the second', async ({ app, backend }) => {
  await backend.setHostOnline(API_HOSTS[0], false)
  await app.open()
  await expect(firstGoods(app.top)).toBeVisible()
  expect((await backend.calls('/product/spu/page')).at(-1)?.host).toBe(API_HOSTS[1])
})

test('a missing template opens the error page, whose button starts the app again', async ({ app, backend }) => {
  await backend.fail(TEMPLATE, { answer: { code: 0, data: null } })
  await app.open()
  await expect(app.top.getByText('未找到模板,请前往后台启用对应模板')).toBeVisible()
  await app.top.getByRole('button', { name: '重新加载' }).click()
  await expect(firstGoods(app.top)).toBeVisible()
  await expect.poll(() => backend.calls(TEMPLATE)).toHaveLength(2)
})

test('no answer for the template is a network error', async ({ app, backend }) => {
  await backend.fail(TEMPLATE, { status: 0, times: API_HOSTS.length })
  await app.open()
  await expect(app.top.getByText('网络连接失败')).toBeVisible()
})

test('the error page words each kind of error', async ({ app }) => {
  for (const [query, text] of Object.entries({
    'errCode=NetworkError&errMsg=别的': '网络连接失败重新连接',
    'errCode=EnvError&errMsg=环境有误': '环境有误重新加载',
    '': '重新加载',
    'errCode=': '',
  })) {
    await app.open(`/pages/public/error?${query}`)
    await expect(app.top).toHaveText(`错误页面${text}`)
  }
})

test('the app works in a plain browser', async ({ app, page, phone }) => {
  await phone.set('plainBrowser', true)
  await app.open()
  await expect(firstGoods(app.top)).toBeVisible()
  await tab(app.top, '我的').click()
  await expect(page).toHaveURL('/pages/index/user')
  expect(await phone.get('systemBars')).toBeNull()
})
