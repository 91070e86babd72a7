import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const CONTROLS = '/workbench/controls'

for (const theme of ['light', 'dark']) {
  test(`the controls have names and contrast in the ${theme} theme`, async ({ app, page }) => {
    await app.open(`${CONTROLS}?theme=${theme}`)
    await app.top.getByRole('button', { name: '提交订单' }).click()
    await expect(app.top.getByRole('textbox', { name: '手机号' })).toHaveAccessibleDescription('请输入手机号')
    await expect(app.top.getByText('保养说明')).toBeVisible()
    await expectAccessible(page)

    await app.top.getByRole('button', { name: '选择区域' }).click()
    await expect(app.top.getByRole('option').first()).toBeVisible()
    await expectAccessible(page)
  })
}

test('popups stack, close from the top by mask and back key, and hold while sending', async ({ app, page }) => {
  await app.open('/workbench/stack')
  await page.evaluate(url => window.workbench.navigateTo(url), CONTROLS)
  const opener = app.top.getByRole('button', { name: '选择区域' })
  const sheet = app.top.getByRole('dialog', { name: '选择区域' })
  const box = app.top.getByRole('dialog', { name: '寄到这里？' })

  await opener.click()
  await expect(sheet).toBeFocused()
  await sheet.getByRole('button', { name: '确定' }).click()
  await box.getByRole('button', { name: '寄出' }).click()
  await page.keyboard.press('Tab')
  await expect(box.getByRole('button', { name: '停止' })).toBeFocused()
  await page.mouse.click(20, 100)
  await page.goBack()
  await box.getByRole('button', { name: '停止' }).click()

  await page.goBack()
  await expect(box).toBeHidden()
  await expect(sheet).toBeVisible()
  await page.mouse.click(20, 100)
  await expect(sheet).toBeHidden()
  await expect(opener).toBeFocused()
})

test('a popup inside a sticky bar covers the foot bar too', async ({ app, page }) => {
  await app.open(CONTROLS)
  await app.top.getByRole('button', { name: '筛选' }).click()
  await app.scrollToEnd()
  await expect(app.top.getByText('有货')).toBeInViewport()
  await page.mouse.click(330, 815)
  await expect(app.top.getByRole('dialog')).toBeHidden()

  await expect(app.top.getByRole('alert')).toBeHidden()
  await page.mouse.click(330, 815)
  await expect(app.top.getByRole('alert')).toHaveText('请输入手机号')
})

test('turning a wheel sets the wheels to its right back; reading one out turns nothing', async ({ app, page }) => {
  await app.open(CONTROLS)
  await app.top.getByRole('button', { name: '选择区域' }).click()
  const wheel = (name: string) => app.top.getByRole('listbox', { name })
  const row = (name: string, index: number) => wheel(name).getByRole('option').nth(index)

  await row('区县', 2).click()
  await expect(row('区县', 2)).toHaveAttribute('aria-selected', 'true')
  const firstCity = await row('城市', 0).innerText()
  // As a listener silences the speech, who is no hand either.
  await page.keyboard.press('Control')
  // As a screen reader does with every row that it comes to.
  await row('省份', 20).scrollIntoViewIfNeeded()
  await expect(row('省份', 20)).toBeInViewport()
  await expect(row('区县', 2)).toHaveAttribute('aria-selected', 'true')
  await wheel('省份').evaluate(element => element.scrollTo(0, 0))

  await wheel('省份').hover()
  await page.mouse.wheel(0, 3 * 44)
  await expect(row('省份', 3)).toHaveAttribute('aria-selected', 'true')
  await expect(row('城市', 0)).not.toHaveText(firstCity)
  await expect(row('区县', 0)).toHaveAttribute('aria-selected', 'true')
})

test('the number box stays within its limits, whatever is typed', async ({ app }) => {
  await app.open(CONTROLS)
  const entry = app.top.getByRole('textbox', { name: '数量' })
  await app.top.getByRole('button', { name: '减少数量' }).click()
  await expect(app.top.getByRole('button', { name: '减少数量' })).toBeDisabled()

  for (const [typed, held] of [
    ['999', '120'],
    ['121', '120'],
    ['', '120'],
    ['1.5', '120'],
    ['0', '1'],
    ['07', '7'],
  ] as const) {
    await entry.fill(typed)
    await entry.blur()
    await expect(entry).toHaveValue(held)
    await expect(app.top.getByText(`购买 ${held} 件`)).toBeVisible()
  }
})

test('prices read exactly, marks answer taps, and a busy button does not', async ({ app }) => {
  await app.open(CONTROLS)
  for (const price of ['￥19.90', '-￥30.00', '￥0.05', '￥599.00']) {
    await expect(app.top.getByText(price, { exact: true })).toBeVisible()
  }
  await app.top.getByRole('button', { name: '提交中…' }).click({ force: true })
  expect(await app.toast.count()).toBe(0)

  await app.top.getByRole('switch', { name: '自动循环' }).uncheck()
  await app.top.getByRole('checkbox', { name: '我已阅读并同意' }).check()
  await app.top.getByRole('radio', { name: '2星' }).check()
  await expect(app.top.getByRole('img', { name: '评分 2星' })).toBeVisible()
  await expect(app.top.getByRole('radio', { checked: true })).toHaveCount(1)

  await app.top.getByRole('button', { name: '加载失败，点击重试' }).click()
  await expect(app.toast).toHaveText('重试')
})

test('a picture opens full screen among its fellows, and the back key closes only that', async ({
  app,
  page,
  phone,
}) => {
  await app.open('/workbench/stack')
  await page.evaluate(url => window.workbench.navigateTo(url), CONTROLS)
  await app.top.getByRole('button', { name: '查看大图 耳机' }).click()
  const viewer = app.top.getByRole('dialog', { name: '图片预览' })
  await expect(viewer).toContainText('2 / 3')
  await expectAccessible(page)

  await page.goBack()
  await expect(viewer).toBeHidden()
  await app.top.getByRole('link', { name: '帮助中心' }).click()
  await expect.poll(() => phone.calls('openWeb')).toEqual(['https://help.example/care'])
})

test('the carousel turns by itself, but not while its page is covered', async ({ app, page }) => {
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await page.clock.install()
  await app.open(CONTROLS)
  const counter = page.getByText(/^\d\/4$/)
  await expect(counter).toBeVisible()
  await page.clock.fastForward(4500)
  await expect(counter).not.toHaveText('1/4')

  await page.evaluate(() => window.workbench.navigateTo('/workbench/stack'))
  await page.clock.runFor(500)
  const restingAt = await counter.textContent()
  await page.clock.runFor(9000)
  expect(await counter.textContent()).toBe(restingAt)
})

test('the web view hears only its own frame, which cannot reach the app', async ({ app, page }) => {
  const script = `let reach = '已隔离'; try { reach = parent.localStorage.length } catch {} parent.postMessage(reach, '*')`
  await page.route('**/h5.voltara.example/**', route =>
    route.fulfill({ contentType: 'text/html; charset=utf-8', body: `<script>${script}</script>` }),
  )
  await app.open(`${CONTROLS}?web=${encodeURIComponent('https://h5.voltara.example/game')}`)
  await expect(app.top.getByText('收到：')).toHaveText('收到：已隔离')
  await page.evaluate(() => window.postMessage('冒充', '*'))
  await page.frames()[1]?.evaluate(() => parent.postMessage('再见', '*'))
  await expect(app.top.getByText('收到：')).toHaveText('收到：已隔离,再见')

  await app.open(`${CONTROLS}?web=${encodeURIComponent('javascript:alert(1)')}`)
  await expect(app.top.getByText('无法打开该网页')).toBeVisible()
})

test('steps that a framed page made are its own: the way back still leaves the page', async ({ app, page }) => {
  await page.route('https://games.example/**', route =>
    route.fulfill({
      contentType: 'text/html',
      body: `<a href="${route.request().url()}x">${route.request().url()}</a>`,
    }),
  )
  await app.open('/workbench/stack')
  await page.evaluate(url => window.workbench.navigateTo(url), `${CONTROLS}?web=https://games.example/`)
  const link = app.top.frameLocator('iframe').getByRole('link')
  await link.click()
  await expect(link).toHaveText('https://games.example/x')
  await link.click()
  await expect(link).toHaveText('https://games.example/xx')

  await page.evaluate(() => window.workbench.navigateBack())
  await expect(page).toHaveURL('/workbench/stack')
  await expect(app.top.getByText('保养说明')).toBeHidden()
  await page.goBack()
  await expect(page).not.toHaveURL(/workbench/)
})

test.describe('on a desktop', () => {
  test.use({ viewport: { width: 1280, height: 800 }, isMobile: false, hasTouch: false })

  test('the mouse swipes the carousel and the preview, and a swipe is no click', async ({ app, page }) => {
    const viewer = app.top.getByRole('dialog', { name: '图片预览' })
    async function swipeLeft(area: Locator) {
      await area.hover({ position: { x: 400, y: 150 } })
      await page.mouse.down()
      await page.mouse.move(420, 200, { steps: 4 })
      await page.mouse.up()
    }

    await app.open('/workbench/controls')
    await swipeLeft(app.top.getByRole('button', { name: '第1张图片' }))
    await expect(app.top.getByText(/^2\/\d$/)).toBeVisible()
    await expect(viewer).toHaveCount(0)

    await app.open('/workbench/controls')
    await app.top.getByRole('button', { name: '第1张图片' }).click()
    await swipeLeft(viewer)
    await expect(viewer).toContainText('2 /')
  })

  test('the mouse drags a row that scrolls sideways, and chooses nothing by it', async ({ app, page }) => {
    await app.open('/pages/index/category')
    const pills = app.top.getByRole('navigation', { name: '二级分类' }).getByRole('button')
    await pills.nth(2).hover()
    await expect(pills.last()).not.toBeInViewport({ ratio: 1 })
    await page.mouse.down()
    await page.mouse.move(400, 200, { steps: 4 })
    await page.mouse.up()
    await expect(pills.first()).not.toBeInViewport({ ratio: 1 })
    await expect(pills.first()).toHaveAttribute('aria-pressed', 'true')
  })
})
