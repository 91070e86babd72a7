import type { Locator, Page } from '@playwright/test'
import { renderSVG } from 'uqr'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const ALL_BLOCKS = '/pages/index/page?id=501'
const GREETING = 'https://img.voltara.example/banners/popup-coupon.webp'

const button = (scope: Locator, name: string) => scope.getByRole('button', { name, exact: true })
const card = (top: Locator, text: string) => top.getByRole('article').filter({ hasText: text })
const addressOf = (page: Page) => () => decodeURIComponent(page.url())

test('the greeting is seen once', async ({ app }) => {
  await app.open(ALL_BLOCKS)
  await button(app.top.getByRole('dialog', { name: '活动推荐' }), '关闭').click()
  await app.reload()
  await button(app.top, '快捷入口').click()
  await expect(button(app.top, '购物车')).toBeVisible()
  await expect(app.top.getByRole('dialog')).toBeHidden()
})

test('an unknown page says so and keeps its way out', async ({ app, page }) => {
  await app.open('/pages/index/page?id=404')
  await expect(app.toast).toHaveText('装修页面不存在')
  await button(app.top, '首页').click()
  await expect(page).toHaveURL(/pages\/index\/index/)
})

test('broken settings and a failed request stay their own trouble', async ({ app, backend }) => {
  const components = [
    { id: 'Carousel', property: { items: [null] } },
    { id: 'NoticeBar' },
    { id: 'constructor', property: {} },
    { id: 'usercard', property: {} },
    { id: 'ProductCard', property: { layoutType: 'oneColSmallImg', spuIds: [1015] } },
    { id: 'TitleBar', property: { title: '还在这里' } },
  ]
  await backend.fail('/promotion/diy-page/get', { answer: { code: 0, data: { name: '坏', property: { components } } } })
  await backend.fail('/product/spu/list-by-ids', { answer: { code: 500, msg: '系统异常' } })
  await app.open(ALL_BLOCKS)

  await expect(app.top.getByText('还在这里')).toBeVisible()
  await button(app.top, '加载失败，点击重试').click()
  await expect(card(app.top, '轻量保温杯')).toBeVisible()
  await expect(app.top.getByText(/请先登录|账户余额/)).toBeHidden()
})

test.describe('the page with all blocks', () => {
  test.beforeEach(({ app }) => app.setStorage('diy-popups-seen', [GREETING]))

  test('shows what it should, runs nothing of the article, and asks a visitor to log in', async ({ app, page }) => {
    await app.open(ALL_BLOCKS)
    await app.top.getByText('多带一件').click()
    await expect(card(app.top, '去购买')).toHaveCount(6)
    await expect(card(app.top, '兑换')).toHaveCount(4)
    await expect(app.top.getByText(/不显示/)).toBeHidden()
    await expect(page.locator('[onerror], [onclick], [data-attack], #app script')).toHaveCount(0)
    await expectAccessible(page)

    await button(app.top, '请先登录').click()
    await expect(app.top.getByRole('dialog', { name: '短信登录' })).toBeVisible()
  })

  test('searches for what was typed, or for a hot keyword', async ({ app, page }) => {
    await app.open(ALL_BLOCKS)
    const field = app.top.getByPlaceholder('搜好物')
    await field.press('Enter')
    await field.fill('保温杯')
    await field.press('Enter')
    await expect.poll(addressOf(page)).toContain('/pages/goods/list?keyword=保温杯')

    await page.goBack()
    await expect(field).toHaveValue('')
    await button(app.top, '围巾').click()
    await expect.poll(addressOf(page)).toContain('/pages/goods/list?keyword=围巾')
  })

  test('a buy button opens its goods', async ({ app, page }) => {
    await app.open(ALL_BLOCKS)
    await button(card(app.top, '羊毛混纺围巾'), '去购买').click()
    await expect(page).toHaveURL(/pages\/goods\/index\?id=1109/)
  })

  test('a member without a picture or a number reaches the profile, and is offered to bind one', async ({
    app,
    page,
  }) => {
    await app.signIn('1964018852731289604')
    await app.open(ALL_BLOCKS)
    await button(app.top, '微信用户').click()
    await expect(page).toHaveURL(/pages\/user\/info/)

    await page.goBack()
    await button(app.top, '去绑定').click()
    await expect(app.top.getByRole('dialog', { name: /手机号/ })).toBeVisible()
  })

  test('a coupon is taken once, however fast the taps', async ({ app, backend }) => {
    await app.signIn()
    await app.open(ALL_BLOCKS)
    const take = button(card(app.top, '满199元,减40元'), '立即领取')
    await take.evaluate((element: HTMLElement) => {
      element.click()
      element.click()
    })
    await expect(app.toast).toHaveText('领取成功')
    expect(await backend.calls('/promotion/coupon/take')).toHaveLength(1)

    await take.click()
    await expect(app.toast).toHaveText('您已领取过该优惠券')
    await expect.poll(() => backend.calls('/promotion/coupon-template/list-by-ids')).toHaveLength(2)
  })

  test('a live room opens the mini program, whose link is asked for until it is known', async ({
    app,
    backend,
    phone,
  }) => {
    await backend.fail('/app/mplive/getMpLink', { answer: { code: 1, msg: '直播暂未开放' } })
    await phone.script('openUrl', { answer: { ok: true } })
    await app.open(ALL_BLOCKS)
    async function tapRoom(answer: string) {
      await app.top.getByRole('button', { name: /未开始.*新手怎么选帐篷/ }).click()
      await button(app.dialog, answer).click()
    }

    await tapRoom('取消')
    await tapRoom('允许')
    await expect(app.toast).toHaveText('直播暂未开放')
    for (const opened of [1, 2]) {
      await tapRoom('允许')
      await expect.poll(() => phone.calls('openUrl')).toEqual(Array(opened).fill('https://m.voltara.example/live'))
    }
    expect(await backend.calls('/app/mplive/getMpLink')).toHaveLength(2)
  })

  test("the phone's scanner: cancelled, failed, a text to copy; a tap beside it searches", async ({ app, page }) => {
    await app.open(ALL_BLOCKS)
    const scanner = page.getByRole('dialog', { name: '扫一扫' })
    for (const [choice, toast] of Object.entries({ 取消: '操作已取消', 识别失败: '扫码失败' })) {
      await button(app.top, '扫一扫').click()
      await button(scanner, choice).click()
      await expect(app.toast).toHaveText(toast)
    }

    await button(app.top, '扫一扫').click()
    await scanner.getByLabel('码的内容').fill('6901234567892')
    await button(scanner, '扫到了').click()
    await expect(app.dialog).toContainText('6901234567892')
    await button(app.dialog, '复制').click()
    await expect(app.toast).toHaveText('已复制到剪贴板')

    await button(app.top, '搜索关键字').click()
    await expect(page).toHaveURL(/pages\/index\/search/)
  })

  test('a plain browser reads a code from a picture, with a decoder that we serve only then', async ({
    app,
    baseURL,
    page,
    phone,
  }) => {
    const link = 'https://m.voltara.example/topic/orchard?a=1&b=2'
    await page.setContent(`<div style="width: 300px">${renderSVG(link, { border: 4 })}</div>`)
    const buffer = await page.screenshot()
    const decoders: string[] = []
    page.on('request', request => request.url().endsWith('.wasm') && decoders.push(request.url()))
    await phone.set('plainBrowser', true)
    await app.open(ALL_BLOCKS)

    await button(app.top, '扫一扫').click()
    await expect(app.top.getByText('无法使用相机，可从相册选择图片')).toBeVisible()
    expect(decoders).toEqual([])
    const chooser = page.waitForEvent('filechooser')
    await button(app.top, '从相册选择').click()
    await (await chooser).setFiles({ name: 'code.png', mimeType: 'image/png', buffer })

    await expect(app.dialog).toContainText(link)
    expect(decoders.map(url => new URL(url).origin)).toEqual([baseURL])
    await button(app.dialog, '访问').click()
    await expect.poll(() => new URL(page.url()).searchParams.get('url')).toBe(link)
  })

  test('a plain browser reads a code from the camera, and lets the camera go', async ({ app, page, phone }) => {
    await phone.set('plainBrowser', true)
    await app.open(ALL_BLOCKS)
    const camera = await page.evaluateHandle(
      async svg => {
        const code = Object.assign(new Image(), { src: `data:image/svg+xml,${encodeURIComponent(svg)}` })
        await code.decode()
        const canvas = Object.assign(document.createElement('canvas'), { width: 300, height: 300 })
        setInterval(() => canvas.getContext('2d')?.drawImage(code, 0, 0, 300, 300), 100)
        const stream = canvas.captureStream()
        navigator.mediaDevices.getUserMedia = async () => stream
        return stream
      },
      renderSVG('A-1024', { border: 4 }),
    )

    await button(app.top, '扫一扫').click()
    await expect(app.dialog).toContainText('A-1024')
    await expect.poll(() => camera.evaluate(stream => stream.active)).toBe(false)
  })
})
