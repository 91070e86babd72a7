import type { Locator } from '@playwright/test'
import { expect, test } from './support/test'

const frame = (query = '') => `/workbench/frame?${query}`
const button = (within: Locator, name: string) => within.getByRole('button', { name, exact: true })

test('each page gets its system bars, again on its return and from the background', async ({ app, page, phone }) => {
  const bars = () => phone.get('systemBars')
  const dark = { darkIcons: false, statusBarColor: '#11164B', navigationBarColor: '#000000' }
  await app.open(frame('bar=%2311164B'))
  await expect.poll(bars).toEqual(dark)
  await app.go('/pages/public/error')
  await expect.poll(bars).toEqual({ darkIcons: true, statusBarColor: '#ffffff', navigationBarColor: '#ffffff' })
  await page.goBack()
  await expect.poll(bars).toEqual(dark)
  await phone.set('systemBars', null)
  await phone.leaveAndReturn()
  await expect.poll(bars).toEqual(dark)
})

test('iOS has no transparent status bar, and a host that fails harms no page', async ({ app, phone }) => {
  await phone.set('os', 'ios')
  await app.open(frame('navbar=goods&bar=%23ffffff'))
  await expect.poll(() => phone.get('systemBars')).toEqual({ darkIcons: false, statusBarColor: '#00143C' })
  await phone.script('systemBars', { throws: 'no window' })
  await app.open(frame())
  await expect(app.top.getByRole('heading')).toHaveText('页面框架')
})

test('the search box hands its text to the page', async ({ app }) => {
  await app.open(frame('tools=search'))
  const box = app.top.getByRole('searchbox')
  await expect(box).toHaveValue('耳机')
  await box.fill('茶壶')
  await box.press('Enter')
  await expect(app.top.getByText('搜索：茶壶')).toBeVisible()
})

test('the inner bar turns dark on white when scrolled, and leads home from a first page', async ({ app, page }) => {
  await app.open(frame('navbar=inner'))
  await expect(app.top.getByRole('heading')).toHaveCSS('color', 'rgb(255, 255, 255)')
  await app.scrollToEnd()
  await expect(app.top.getByRole('heading')).toHaveCSS('color', 'rgb(19, 26, 51)')
  await button(app.top, '首页').click()
  await expect(page).toHaveURL('/pages/index/index')
})

test('the status bar’s icons follow the inner bar of the page on screen', async ({ app, page, phone }) => {
  const bars = () => phone.get('systemBars')
  await app.open(frame('navbar=inner'))
  await expect.poll(bars).toMatchObject({ darkIcons: false })
  await app.scrollToEnd()
  await expect.poll(bars).toMatchObject({ darkIcons: true })
  await page.evaluate(url => window.workbench.navigateTo(url), frame('navbar=inner&title=另一页'))
  await expect.poll(bars).toMatchObject({ darkIcons: false })
  await page.goBack()
  await expect.poll(bars).toMatchObject({ darkIcons: true })
})

test('a popup that is still on its way takes the back key, and one that failed is asked for again', async ({
  app,
  page,
  phone,
}) => {
  const menu = page.getByRole('dialog', { name: '快捷菜单' })
  await app.open()
  await page.evaluate(url => window.workbench.navigateTo(url), frame('navbar=inner'))
  let cutLine = () => {}
  const lineIsCut = new Promise<void>(resolve => (cutLine = resolve))
  await page.route('/', route => route.abort())
  await page.route(/menu-panel/, route => lineIsCut.then(() => route.abort()))
  await button(app.top, '更多').click()
  await phone.pressBackKey()
  await button(app.top, '更多').click()
  cutLine()
  await expect(app.toast).toHaveText('加载失败，请检查网络后重试')

  await page.unrouteAll()
  await button(app.top, '更多').click()
  await expect(menu).toBeVisible()
  await expect(page).toHaveURL(/navbar=inner/)
})

test('a popup does not follow the user to the next page', async ({ app, page }) => {
  await app.open()
  await page.evaluate(url => window.workbench.navigateTo(url), frame('navbar=inner'))
  await button(app.top, '更多').click()
  await expect(page.getByRole('dialog')).toBeVisible()
  await page.evaluate(url => window.workbench.reLaunch(url), frame('navbar=inner&title=下一页'))
  await expect(app.top.getByRole('heading', { name: '下一页' })).toBeVisible()
  await button(app.top, '首页').click()
  await expect(page).toHaveURL('/pages/index/index')
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('the quick menu opens on the uppermost page alone and goes through the router', async ({ app, page, phone }) => {
  const menu = page.getByRole('dialog', { name: '快捷菜单', includeHidden: true })
  await app.open()
  await page.evaluate(url => window.workbench.navigateTo(url), frame('navbar=inner'))
  await button(app.top, '更多').click()
  await expect(menu).toBeVisible()
  await phone.pressBackKey()
  await expect(menu).toHaveCount(0)

  await button(app.top, '更多').click()
  await button(menu, '个人中心').click()
  await expect(page).toHaveURL('/pages/index/user')
  await expect(menu).toHaveCount(0)
})

test.describe('the AI studio', () => {
  const studio = frame('studio=pages/ai/index%3Fa')

  test('its tabs replace the page', async ({ app, page }) => {
    await app.open()
    await page.evaluate(url => window.workbench.navigateTo(url), studio)
    await expect(button(app.top, '对话')).toHaveAttribute('aria-current', 'page')
    await button(app.top, '灵感广场').click()
    await expect(page).toHaveURL('/pages/ai-inspiration/index')
    await page.goBack()
    await expect(app.top.getByRole('navigation', { name: '主导航' })).toBeVisible()
  })

  test('its exit leads to the nearest page that is not the studio’s', async ({ app, page }) => {
    await app.open()
    for (const url of [frame('title=商品'), '/pages/ai-home/index', '/pages/ai-tools/index', studio])
      await page.evaluate(url => window.workbench.navigateTo(url), url)
    await button(app.top, '退出 AI').click()
    await expect(app.top.getByRole('heading')).toHaveText('商品')
  })

  test('with nothing below, "首页" is the studio’s home and the exit the app’s', async ({ app, page }) => {
    await app.open(studio)
    await button(app.top, '首页').click()
    await expect(page).toHaveURL('/pages/ai-home/index')
    await page.evaluate(url => window.workbench.navigateTo(url), studio)
    await button(app.top, '退出 AI').click()
    await expect(page).toHaveURL('/pages/index/index')
  })
})

test('a night page is dark with its messages and status bar, and its back button has somewhere to go', async ({
  app,
  page,
  phone,
}) => {
  await app.open('/workbench/night')
  await expect.poll(() => phone.get('systemBars')).toMatchObject({ darkIcons: false })
  await button(app.top, '提问').click()
  await expect(app.dialog).toHaveCSS('background-color', 'rgb(27, 35, 102)')
  await button(app.dialog, '取消').click()

  await button(app.top, '返回').click()
  await expect(page).toHaveURL('/workbench/frame')
  await expect.poll(() => phone.get('systemBars')).toMatchObject({ darkIcons: true })
})

test('a sprite moves only while it can be seen', async ({ app, page }) => {
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await app.open('/workbench/night')
  const sprite = page.getByRole('img', { name: '电力卡', includeHidden: true })
  const position = () => sprite.evaluate(box => box.style.backgroundPosition)
  async function moves() {
    const before = await position()
    await page.waitForTimeout(400)
    return (await position()) !== before
  }

  await expect.poll(moves).toBe(true)
  await app.go('/pages/public/error')
  await expect.poll(moves).toBe(false)
  await page.goBack()
  await expect.poll(moves).toBe(true)
  await app.scrollToEnd()
  await expect.poll(moves).toBe(false)
})
