import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { cashierOn } from './support/cashier'
import { seatsPage } from './support/films'
import { expect, test } from './support/test'
import { touch } from './support/touch'

const AGREEMENT = '我已核对影院、场次、座位和手机号'
/** From neither of the two hosts. */
const NO_ANSWER = { status: 0, times: 2 }
const OFFLINE = '请检查网络后重试'

const button = (scope: Locator, name: string | RegExp) => scope.getByRole('button', { name, exact: true })
const heading = (top: Locator, name: string) => top.getByRole('heading', { name, exact: true })
const showIn = (top: Locator, text: string) => top.getByRole('listitem').filter({ hasText: text })
const chooseThirdDate = (top: Locator) => top.getByRole('tablist', { name: '日期' }).getByRole('tab').nth(2).click()

async function centreOf(target: Locator) {
  const box = await target.boundingBox()
  if (!box) throw new Error('Not on screen')
  return { x: box.x + box.width / 2, y: box.y + box.height / 2, width: box.width }
}

test('from the home page to the pick-up code', async ({ app, backend, page }) => {
  test.slow()
  const { top } = app
  await page.clock.install()
  await app.signIn()
  await app.open()
  await button(top, '电影票').click()
  await button(app.dialog, '同意并继续').click()
  await page.getByRole('button', { name: '允许' }).click()
  await expect(top.getByText('杭州 · 12部')).toBeVisible()
  await expectAccessible(page)

  await button(top, /^星港夜航/).click()
  await chooseThirdDate(top)
  await expect(button(top, /^星澜影城/)).toBeVisible()
  await expectAccessible(page)
  await button(top, /^星澜影城/).click()
  await button(showIn(top, '1号激光厅'), '购票').click()

  await button(top, '9排1座，可选').click()
  await expect(top.getByRole('alert')).toHaveText('情侣座需成对选择，请选择其他座位')
  await button(top, '9排4座，可选').click()
  await expect(button(top, /，已选$/)).toHaveCount(2)
  const freeInFront = button(top, /^[12]排.*，可选$/).first()
  for (let tap = 0; tap < 3; tap++) await freeInFront.click()
  await expect(top.getByRole('alert')).toHaveText('每单最多选择4个座位')
  await expectAccessible(page)
  await button(top, '¥198.00 确认座位').click()

  const mobile = top.getByRole('textbox', { name: '手机号' })
  await expect(mobile).toHaveValue('13800138000')
  await expect(button(top, '确认并前往付款')).toBeDisabled()
  await top.getByRole('checkbox', { name: AGREEMENT }).click()
  await mobile.fill('1280013800')
  await button(top, '确认并前往付款').click()
  await expect(top.getByRole('alert')).toHaveText('请输入正确的11位手机号')
  await expectAccessible(page)
  await mobile.fill('12800138000')
  await button(top, '确认并前往付款').click()

  const cashier = cashierOn(page, top)
  await cashier.choose(/^余额支付/)
  await cashier.payFromWallet()
  await expect(heading(top, '支付成功')).toBeVisible()
  // The backend's clock is held back, so that the first look at the order comes before the cinema's answer.
  await backend.stepTime(-60_000)
  await button(top, '查看订单').click()
  await expect(top.getByText('已收到付款，正在提交出票')).toBeVisible()
  await backend.stepTime(40_000)
  for (const state of ['出票中', '已出票']) {
    await expect(async () => {
      await backend.stepTime(3000)
      await page.clock.fastForward(10_000)
      await expect(heading(top, state)).toBeVisible({ timeout: 300 })
    }).toPass({ intervals: [0] })
  }
  await expect(top).toContainText('128****8000')
  await button(top, '复制取票码').click()
  await expect(app.toast).toHaveText('复制成功')
  await expectAccessible(page)
})

test('a city chosen by hand stays without locating; recommended seats are sold once ordered', async ({
  app,
  page,
  phone,
}) => {
  const { top } = app
  await app.signIn()
  await app.open('/pages/movie/city')
  await top.getByRole('searchbox', { name: '搜索城市' }).fill('ShangH')
  await expect(button(top, '北京')).toBeHidden()
  await button(top, '上海').click()
  await expect(top.getByText('上海 · 12部')).toBeVisible()
  await page.reload()
  await expect(top.getByText('上海 · 12部')).toBeVisible()
  expect(await phone.calls('getLocation')).toEqual([])

  await top.getByRole('tab', { name: '影院' }).click()
  await button(top, /^拾光电影院/).click()
  await expect(button(top, '已停售')).toBeDisabled()
  await expectAccessible(page)
  await chooseThirdDate(top)
  await button(showIn(top, '巨幕厅'), '购票').click()
  await button(top, '3人').click()
  await expect(button(top, /取消\d+排/)).toHaveCount(3)
  const seats = (await button(top, /取消\d+排/).allInnerTexts()).map(text => /(\d+)排(\d+)座/.exec(text) ?? [])
  const [, row, first] = seats[0] ?? []
  expect(seats.map(([name]) => name)).toEqual([0, 1, 2].map(step => `${row}排${Number(first) + step}座`))

  const seatMap = page.url()
  await button(top, /确认座位$/).click()
  await top.getByRole('checkbox', { name: AGREEMENT }).click()
  await button(top, '确认并前往付款').click()
  await expect(button(top, '立即支付')).toBeVisible()
  await app.open(seatMap)
  for (const [name] of seats) await expect(button(top, `${name}，已售`)).toBeDisabled()
})

test('the hall pans and zooms under mouse and fingers with its row labels, and a drag picks no seat', async ({
  app,
  page,
}) => {
  const { top } = app
  await app.open(seatsPage(4))
  const seat = button(top, /^3排.*，可选$/).nth(4)
  const label = top.getByRole('list', { name: '排号' }).getByText('3', { exact: true })
  const gapToLabel = async () => Math.abs((await centreOf(seat)).y - (await centreOf(label)).y)
  await seat.hover()
  const start = await centreOf(seat)

  await page.mouse.down()
  await page.mouse.move(start.x + 30, start.y - 60, { steps: 6 })
  await page.mouse.up()
  await expect.poll(async () => (await centreOf(seat)).y).toBeLessThan(start.y - 50)
  await expect.poll(gapToLabel).toBeLessThan(1)

  const fingers = (apart: number) => [-1, 1].map(side => ({ x: 195 + side * apart, y: start.y }))
  await touch(page, ...[20, 60, 100, 140, 180].map(fingers))
  await expect.poll(async () => (await centreOf(seat)).width / start.width).toBeCloseTo(2.2)
  await expect.poll(gapToLabel).toBeLessThan(1)
  await expect(button(top, '请选座位')).toBeDisabled()

  await seat.tap()
  await expect(button(top, /^3排.*，已选$/)).toBeVisible()
  await expect.poll(gapToLabel).toBeLessThan(1)
})

test('a flick carries the hall on, but never out of sight', async ({ app, page }) => {
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await app.open(seatsPage(4))
  const screen = app.top.getByText('银幕中央')
  await screen.hover()
  const start = await centreOf(screen)
  // The events carry their own times, so the flick is as fast on a slow machine.
  const session = await page.context().newCDPSession(page)
  const now = Date.now() / 1000
  for (const [step, type] of (['touchStart', 'touchMove', 'touchMove', 'touchMove', 'touchEnd'] as const).entries()) {
    const touchPoints = type === 'touchEnd' ? [] : [{ x: 100 + 30 * step, y: start.y }]
    await session.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: now + step / 100 })
  }
  await expect.poll(async () => (await centreOf(screen)).x - start.x).toBeCloseTo(390 - 180, -1)
})

test('the orders page through, and an unpaid one is cancelled', async ({ app, backend, page }) => {
  const { top } = app
  await app.signIn()
  await app.open('/pages/movie/order-list')
  await expect(button(top, /订单 \d+/)).toHaveCount(10)
  await expectAccessible(page)
  await backend.fail('/movie/order/page', NO_ANSWER)
  await app.scrollToEnd()
  await expect(top.getByRole('alert')).toHaveText(OFFLINE)
  // Without scrolling, which at the list's end would retry by itself.
  await button(top, '重试').dispatchEvent('click')
  await expect(top.getByText('已显示全部订单')).toBeVisible()

  await button(top, /待付款/).click()
  await backend.control('movieSales', { orderEnabled: false })
  await button(top, '继续付款').click()
  await expect(top.getByRole('alert')).toHaveText('电影票暂未开放付款')
  await button(top, '取消订单').click()
  await button(app.dialog, '确定').click()
  await expect(heading(top, '已关闭')).toBeVisible()
  await expect(button(top, '再选一场电影')).toBeVisible()
})

test('a visitor is sent to the login page once, and can come back from it', async ({ app, page }) => {
  await app.open('/pages/movie/order-detail?id=31007')
  await expect(page).toHaveURL(/login\?from=.*order-detail/)
  await page.goBack()
  await expect(app.top.getByText('登录后查看订单详情')).toBeVisible()
  await button(app.top, '重新加载').click()
  await expect(page).toHaveURL(/login\?from=/)
})

test('a closed service says so, and a cut line is not an empty city', async ({ app, backend }) => {
  const { top } = app
  await app.setStorage('movie:city-selection-source', 'manual')
  await backend.control('movieSales', { enabled: false, orderEnabled: false, message: '系统维护中' })
  await app.open('/pages/movie/index')
  await expect(top.getByRole('status')).toContainText('系统维护中')

  await backend.control('movieSales', { enabled: true })
  await backend.fail('/movie/films', NO_ANSWER)
  await button(top, '重新加载').click()
  await expect(top.getByRole('status')).toContainText(OFFLINE)
  await button(top, '重新加载').click()
  await expect(top.getByText('北京 · 12部')).toBeVisible()
  await expect(top.getByText('系统维护中，可先浏览影片和影院')).toBeVisible()
})

for (const [direction, backendMs] of [
  ['ahead', -1_800_000],
  ['behind', 1_800_000],
] as const)
  test(`seats are paid for on a phone whose clock is half an hour ${direction}`, async ({ app, backend, page }) => {
    const { top } = app
    const cashier = cashierOn(page, top)
    await backend.stepTime(backendMs)
    await app.signIn()
    await app.open(seatsPage(2))
    await button(top, '9排4座，可选').click()
    await button(top, /确认座位$/).click()
    await top.getByRole('checkbox', { name: AGREEMENT }).click()
    await button(top, '确认并前往付款').click()
    await expect(cashier.amount).toContainText(/订单将在0:1[45]:\d\d后自动关闭/)

    await app.open('/pages/movie/order-list')
    await button(top, /待付款/)
      .first()
      .click()
    await button(top, '继续付款').click()
    await cashier.choose(/^余额支付/)
    await cashier.payFromWallet()
    await expect(heading(top, '支付成功')).toBeVisible()
  })

test('a quote that holds nothing keeps the member at the seats', async ({ app, backend }) => {
  await app.signIn()
  await app.open(seatsPage(2))
  await backend.fail('/movie/order/quote', { answer: { code: 0, data: null } })
  await button(app.top, '9排4座，可选').click()
  await button(app.top, /确认座位$/).click()
  await expect(app.top.getByRole('alert')).toHaveText('电影票服务暂不可用，请稍后重试')
  await expect(button(app.top, /，已选$/)).toHaveCount(2)
})
