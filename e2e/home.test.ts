import type { Locator } from '@playwright/test'
import { API_HOSTS } from '../sandbox/backend/core/hosts'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const GOODS = '/product/spu/page'
const FIRST_GOODS = '云感头戴式降噪耳机'
const SMALL_PHONE = { width: 375, height: 667 }

const button = (within: Locator, name: string) => within.getByRole('button', { name }).first()
const services = (top: Locator) => top.getByRole('navigation', { name: '生活服务' })

test.describe('home', () => {
  test('goods that fail three times are brought by "重新加载"', async ({ app, backend, page }) => {
    await backend.fail(GOODS, { answer: { code: 500, msg: '系统繁忙' }, times: 3 })
    await page.setViewportSize(SMALL_PHONE)
    await app.open()
    await expect(button(services(app.top), '权益中心')).toBeVisible()
    await expect(app.top.getByText('首页加载失败，请稍后重试')).toBeVisible()
    await expect(button(app.top, '重新加载')).toBeInViewport({ ratio: 1 })
    expect(await backend.calls(GOODS)).toHaveLength(3)

    await backend.fail(GOODS, { answer: { code: 500 }, times: 2 })
    await button(app.top, '重新加载').click()
    await expect(button(app.top, FIRST_GOODS)).toHaveText(/¥479\.00\s*已售1268\s*算力至高抵扣 20%/)
    await expectAccessible(page)
    await button(app.top, FIRST_GOODS).click()
    await expect(page).toHaveURL('/pages/goods/index?id=1001')
  })

  test('under review it is narrowed, offline too, until the backend says otherwise', async ({
    app,
    backend,
    phone,
  }) => {
    async function expectNarrowed() {
      await expect(button(app.top, '搜索商品')).toBeVisible()
      await expect(services(app.top)).toHaveCount(0)
      await expect(button(app.top, '精选活动')).toHaveCount(0)
      await button(app.top, 'AI助手').click()
      await expect(app.toast).toHaveText('商城提审版暂不提供该功能')
      expect(await phone.calls('host.configure')).toEqual([])
    }
    const setOnline = (online: boolean) => Promise.all(API_HOSTS.map(host => backend.setHostOnline(host, online)))

    await phone.set('os', 'ios')
    await backend.control('setReviewMode', { on: true })
    await app.open()
    await expect.poll(() => backend.calls('/promotion/diy-template/used')).toHaveLength(1)
    await expect(button(app.top, FIRST_GOODS)).toBeVisible()
    await expectNarrowed()

    await setOnline(false)
    await app.open()
    await expect(app.top.getByText('网络连接失败')).toBeVisible()
    await phone.pressBackKey()
    await expectNarrowed()

    await setOnline(true)
    await backend.control('setReviewMode', { on: false })
    await phone.leaveAndReturn()
    await expect(button(services(app.top), '电影票')).toBeVisible()
    await expect(button(app.top, '精选活动')).toBeVisible()
  })

  test('a banner tapped twice opens one page', async ({ app, page }) => {
    await app.open()
    await app.top.getByLabel('精选活动2').waitFor({ state: 'attached' })
    await button(app.top, '精选活动').dblclick()
    await expect(page).toHaveURL('/pages/activity/fun-game?navCapsule=game')
    await page.goBack()
    await expect(page).toHaveURL('/pages/index/index')
  })

  test('a banner whose picture never comes does not hold back the others', async ({ app, backend, page }) => {
    const items = ['silent', 'next'].map(name => ({ imgUrl: `https://img.voltara.example/${name}.png` }))
    const home = { data: [{ id: 'Carousel', property: { items } }] }
    await backend.fail('/promotion/diy-template/used', { answer: { code: 0, data: { home } } })
    await page.route(/silent\.png/, () => {})
    await app.open()
    await expect(app.top.getByLabel('精选活动2')).toBeAttached({ timeout: 15_000 })
  })

  test('a banner whose picture fails shows the built-in one, and keeps its link', async ({ app, backend, page }) => {
    const items = [{ imgUrl: 'https://img.voltara.example/gone.png', url: '/pages/index/search' }]
    const home = { data: [{ id: 'Carousel', property: { items } }] }
    await backend.fail('/promotion/diy-template/used', { answer: { code: 0, data: { home } } })
    const pictureAnswer = page.waitForResponse(/gone\.png/)
    await app.open()
    await pictureAnswer
    await expect(button(app.top, '精选活动').locator('img').last()).toHaveAttribute('src', /home-banner\.webp$/)
    await button(app.top, '精选活动').click()
    await expect(page).toHaveURL('/pages/index/search')
  })

  test('a service that is not ready says so', async ({ app, backend }) => {
    const data = [{ entryCode: 'CAR_SERVICE', title: '车主服务', badgeText: '开发中', action: { type: 'NONE' } }]
    await backend.fail('/app/entry-configs', { answer: { code: 0, data }, times: 9 })
    await app.open()
    await button(services(app.top), '车主服务，开发中').click()
    await expect(app.toast).toHaveText('功能开发中，敬请期待')
  })

  test('a service opens, or asks a guest to sign in', async ({ app, page }) => {
    await app.open()
    await button(services(app.top), '快递').click()
    await expect(page).toHaveURL('/pages/index/login')
    await page.goBack()
    await button(services(app.top), '电影票').click()
    await expect(page).toHaveURL('/pages/movie/index')
  })

  test('a scanned share code opens its goods, with the home page below', async ({ app, page }) => {
    await app.open('/pages/index/index?scene=spm%3D10002.2.1003.3.1&page=%25')
    await expect(page).toHaveURL('/pages/goods/index?id=1003')
    expect(await app.getStorage('shareId')).toBe('10002')
    await page.goBack()
    await expect(button(app.top, FIRST_GOODS)).toBeVisible()
  })
})

test.describe('categories', () => {
  const rail = (top: Locator) => top.getByRole('navigation', { name: '一级分类' })

  test('a handed-over root is chosen once, and choosing asks for nothing', async ({ app, backend, page }) => {
    await app.open('/pages/index/search')
    await app.go('/pages/index/category?id=38')
    await expect(rail(app.top).locator('[aria-current]')).toHaveText('电子数码')

    await button(rail(app.top), '家用电器').click()
    await expect(app.top.getByText('共 11 件')).toBeVisible()
    await button(app.top, '生活清洁').click()
    await expect(button(app.top, '抽纸')).toBeVisible()
    await expect(button(app.top, '电饭煲')).toHaveCount(0)
    expect(await backend.calls(GOODS)).toHaveLength(1)
    await expectAccessible(page)

    await button(app.top, '抽纸').click()
    await expect(page).toHaveURL(/goods\/index/)
    await page.goBack()
    await expect(button(app.top, '电饭煲')).toBeVisible()
  })

  test('what is chosen comes into sight', async ({ app, page }) => {
    await page.setViewportSize({ width: 375, height: 480 })
    await app.open('/pages/index/category')
    await button(rail(app.top), '宠物生活').click()
    await button(app.top, '首页').click()
    await expect(page).toHaveURL('/pages/index/index')
    await button(app.top, '分类').click()
    await expect(rail(app.top).locator('[aria-current]')).toHaveText('家用电器')
    await expect(button(rail(app.top), '家用电器')).toBeInViewport({ ratio: 0.9 })

    // A real click would scroll the pill into sight by itself.
    await button(app.top, '影音娱乐').dispatchEvent('click')
    await expect(button(app.top, '影音娱乐')).toBeInViewport({ ratio: 0.99 })
  })

  test('failing goods fail the page, and it can be loaded again', async ({ app, backend }) => {
    await backend.fail(GOODS, { answer: { code: 1 } })
    await app.open('/pages/index/category')
    await expect(app.top.getByText('分类加载失败')).toBeVisible()
    await button(app.top, '重新加载').click()
    await expect(button(app.top, '电饭煲')).toBeVisible()
  })
})

test.describe('notices', () => {
  const popup = (top: Locator) => top.getByRole('dialog', { name: '公告' })

  test.beforeEach(({ app }) => app.signIn(10001, { hasUnreadNotices: true }))

  test('the popup walks through the unread ones, and a version notice checks for an update', async ({ app, page }) => {
    await app.open()
    await expect(popup(app.top)).toContainText('商品搜索记住最近十个关键词')
    await expectAccessible(page)
    await button(popup(app.top), '立即更新').click()
    await expect(app.toast).toHaveText('当前已是最新版本')
    await expect(popup(app.top)).toHaveCount(0)

    await app.reload()
    for (const title of ['本周末发货与客服安排', '关于谨防冒充客服的提醒', '受天气影响']) {
      await expect(popup(app.top).getByRole('heading')).toContainText(title)
      await button(popup(app.top), '我知道了').click()
    }
    await expect(popup(app.top)).toHaveCount(0)
  })

  test('a notice that was opened from the list is read', async ({ app, backend, page }) => {
    await app.open()
    await button(popup(app.top), '查看全部公告').click()
    await expect(button(app.top, '谨防冒充客服')).toContainText('未读')
    await button(app.top, '谨防冒充客服').click()
    await expect(app.top.getByRole('article')).toContainText('金额 < 0.01 元')
    await page.goBack()
    await expect(button(app.top, '谨防冒充客服')).toContainText('已读')
    await app.scrollToEnd()
    await expect(button(app.top, '欢迎来到 Voltara')).toBeVisible()

    await page.goBack()
    await expect(button(app.top, FIRST_GOODS)).toBeVisible()
    await expect(popup(app.top)).toHaveCount(0)
    expect(await backend.calls('/system/notice/get-unread-list')).toHaveLength(1)

    await app.go('/pages/notice/detail?id=1')
    await expect(app.top.getByText('公告不存在或已下线')).toBeVisible()
  })
})
