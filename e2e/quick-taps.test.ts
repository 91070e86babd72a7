import type { Locator, Page, Route } from '@playwright/test'
import { expect, test } from './support/test'

test('once home has come to rest, a goods page and the tabs open without another file', async ({ app, page }) => {
  const lastFetchedAhead = page.waitForResponse(/\/assets\/result-.*\.js/)
  await app.open()
  await lastFetchedAhead
  await page.route('**/assets/**', route => route.abort())

  await app.top.getByRole('button', { name: '购物车' }).click()
  await expect(app.top.getByText('登录后查看购物车')).toBeVisible()
  await app.go('/pages/goods/index?id=1001')
  await expect(app.top.getByRole('button', { name: '立即购买' })).toBeVisible()
})

test('a page that is slow to arrive shows that it is coming', async ({ app, page }) => {
  await app.open()
  const held = new Promise<Route>(hold => void page.route('**/assets/login-*.js', hold))
  await app.go('/pages/index/login')
  await expect(app.frame).toBeVisible()
  await (await held).continue()
  await expect(page).toHaveTitle('登录')
  await expect(app.frame).toBeHidden()
})

test('a page has the status bar, the tabs and the way back that its frame has shown', async ({ app, page, phone }) => {
  // Or the pages are here before they are asked for.
  await page.addInitScript(() => Object.defineProperty(navigator, 'connection', { value: { saveData: true } }))
  await app.signIn()
  await app.open()
  const seen = async () => [
    await phone.get('systemBars'),
    await app.top.getByRole('navigation', { name: /导航$/ }).allInnerTexts(),
    await app.top.getByRole('button', { name: /^返回/ }).count(),
  ]
  for (const path of [
    'index/category',
    'index/login',
    'active/privilege/index',
    'activity/seckill/list',
    'order/detail?id=20008',
    'ai-home/index',
    'ai/index',
    'work-detail/index?id=10001999',
    'quantum/index',
  ]) {
    let letCome = () => {}
    const isWanted = new Promise<void>(resolve => (letCome = resolve))
    await page.route('**/assets/*.js', route => isWanted.then(() => route.continue()))
    await app.go(`/pages/${path}`)
    await expect(app.frame).toBeVisible()
    const promised = await seen()
    letCome()
    await expect(app.frame).toBeHidden()
    await expect.poll(seen, path).toEqual(promised)
    await page.unroute('**/assets/*.js')
  }
})

test('a visitor can sign in over a page that has yet to arrive, and it takes away nothing that was typed', async ({
  app,
  page,
}) => {
  const held = new Promise<Route>(hold => void page.route('**/assets/category-*.js', hold))
  await page.goto('/pages/index/category')
  const code = await held
  await app.top.getByRole('button', { name: 'AI助手' }).click()
  const mobile = app.top.getByRole('dialog').getByLabel('手机号')
  await mobile.fill('13800138000')
  await code.continue()
  await page.waitForTimeout(500)
  await expect(mobile).toHaveValue('13800138000')
  await app.top.getByRole('button', { name: '关闭' }).click()
  await expect(app.frame).toBeHidden()
  await expect(app.top.getByText('精选商品')).toBeVisible()
})

test('a page that never arrives offers the retry, and still comes when the line wakes up', async ({ app, page }) => {
  await app.open()
  await page.clock.install()
  const held = new Promise<Route>(hold => void page.route('**/assets/login-*.js', hold))
  await app.go('/pages/index/login')
  await expect(app.frame).toBeVisible()
  const code = await held
  await page.clock.fastForward(21_000)
  await expect(app.top.getByRole('button', { name: '重新加载' })).toBeVisible()
  await code.continue()
  await expect(app.top.getByRole('heading', { name: '登录' })).toBeVisible()
  await expect(app.dialog, 'nothing asks to load the app anew over a page that is here').toBeHidden()
})

/** Its halves are 400 ms apart on any machine, and the second comes once `beneath` can be pressed in the same place. */
async function pressTwice(gesture: 'tap' | 'click', page: Page, control: Locator, beneath: string) {
  const { x, y } = await control.evaluate(element => {
    const { x, y, width, height } = element.getBoundingClientRect()
    return { x: x + width / 2, y: y + height / 2 }
  })
  const isBeneath = page.waitForFunction(
    ([x, y, beneath]) => {
      const button = document.elementFromPoint(x, y)?.closest('button')
      return button?.textContent?.trim() === beneath && !button.disabled
    },
    [x, y, beneath] as const,
  )
  const session = await page.context().newCDPSession(page)
  const now = Date.now() / 1000
  for (const [half, timestamp] of [now - 0.4, now].entries()) {
    if (gesture === 'click') {
      const press = { x, y, button: 'left', clickCount: half + 1, timestamp } as const
      await session.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...press })
      await session.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...press })
    } else {
      await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }], timestamp })
      await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp })
    }
    await isBeneath
  }
  await session.detach()
}

for (const [gesture, control, beneath, address, call] of [
  ['tap', '立即生成', '确认生成', 'ai-create/index?feature=image&prompt=海', '/ai/order/capability/submit'],
  ['click', '立即生成', '确认生成', 'ai-create/index?feature=image&prompt=海', '/ai/order/capability/submit'],
  ['tap', '取消', '发布', 'goods/comment/add?id=20005', '/trade/order/item-comment/create'],
  ['tap', '查询邀请人', '确认邀请人绑定', 'activity/compute-account', '/member/user/update-parent'],
  ['tap', '选择支付方式', '立即支付', 'benefit/confirm?id=26&skuId=261', '/benefit/checkout/pay'],
] as const) {
  test(`a double ${gesture} on "${control}" does not reach "${beneath}", which takes its place`, async ({
    app,
    backend,
    page,
  }) => {
    await app.signIn(control === '查询邀请人' ? await backend.control<number>('register') : undefined)
    await app.open(`/pages/${address}`)
    if (control === '取消') await page.getByRole('button', { name: '添加图片' }).click()
    if (control === '选择支付方式') await page.getByRole('checkbox').click()
    if (control === '查询邀请人') {
      await page.getByRole('button', { name: '查看邀请人' }).click()
      await page.getByRole('textbox').fill('10001')
    }
    await pressTwice(gesture, page, page.getByRole('button', { name: control, exact: true }), beneath)
    await page.waitForTimeout(1100)
    expect(await backend.calls(call)).toEqual([])
    await page.getByRole('button', { name: beneath, exact: true }).tap()
    await expect.poll(() => backend.calls(call)).toHaveLength(1)
  })
}

test('a goods card shows the press', async ({ app, page }) => {
  await app.open()
  const card = app.top.getByRole('button', { name: /已售/ }).first()
  await card.hover()
  await expect(card).toHaveCSS('opacity', '1')
  await page.mouse.down()
  await expect(card).not.toHaveCSS('opacity', '1')
})

test('the first picture of a carousel has the line to itself', async ({ app, page }) => {
  const held = new Promise<Route>(hold => void page.route('**/headphone-1.webp', hold))
  await app.open('/pages/goods/index?id=1001')
  const first = await held
  const pictures = app.top.getByLabel(/^第\d张图片$/).locator('img')
  expect(await pictures.count()).toBe(1)
  await first.continue()
  await expect(pictures).toHaveCount(4)
})
