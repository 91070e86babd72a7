import type { Locator, Page } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { signInOver } from './support/login-popup'
import { button } from './support/mall'
import { expect, test } from './support/test'

const CENTRE = '/pages/activity/compute-center'
const ACTIVATE = '/energy/facility/activate'

const title = (top: Locator) => top.getByRole('heading', { level: 1 }).getByRole('img')
const dots = (top: Locator) => top.getByRole('progressbar', { name: '已观看视频' })
const player = (page: Page) => page.getByRole('dialog', { name: '激励视频' })

/** A tap during the slide of the step before is ignored. */
const stepTo = (top: Locator, name: string) =>
  expect(async () => {
    await button(top, new RegExp(`^[上下]一个 ${name}`)).click()
    await expect(title(top)).toHaveAccessibleName(name, { timeout: 500 })
  }).toPass()

test('videos count towards the host, and the tenth lights it', async ({ app, backend, page, phone }) => {
  await app.signIn(10002)
  await app.open(CENTRE)
  await expect(dots(app.top)).toHaveAttribute('aria-valuenow', '3')
  await expectAccessible(page)
  await button(app.top, '观看视频').click()
  await button(player(page), '看完视频').click()
  await expect(app.toast).toHaveText('观看完成，成功次数已更新')
  await expect(dots(app.top)).toHaveAttribute('aria-valuenow', '4')

  await button(app.top, '观看视频').click()
  await button(player(page), '提前关闭').click()
  await expect(app.toast).toHaveText('视频未看完，没有获得奖励')
  await expect(dots(app.top)).toHaveAttribute('aria-valuenow', '4')

  await backend.control('setRewardConfirmation', { refuses: true })
  await button(app.top, '观看视频').click()
  await button(player(page), '看完视频').click()
  await expect(app.toast).toHaveText('本次观看未通过核验，不计入次数')
  await backend.control('setRewardConfirmation', {})

  await backend.fail('/app/rewarded-ad/attempts', { delayMs: 1000 })
  await button(app.top, '观看视频').click()
  await app.go('/pages/activity/compute-ecosystem')
  await expect.poll(() => backend.calls('/app/rewarded-ad/attempts')).toHaveLength(4)
  await page.waitForTimeout(1500)
  await expect(player(page)).toBeHidden()
  await page.goBack()

  // A real host hides the page behind its player, and may answer before it shows it again.
  await backend.control('setHostVideos', { memberId: 10002, count: 9 })
  await button(app.top, '观看视频').click()
  await expect(player(page)).toBeVisible()
  await phone.leaveApp()
  await button(player(page), '看完视频').dispatchEvent('click')
  await expect.poll(() => app.getStorage('mrw_rewarded_ad_pending_attempt')).toBeNull()
  await phone.enterApp()
  await expect(app.toast).toHaveText('算力主机解锁成功')
  await expect(button(app.top, '算力主机，已点亮')).toBeVisible()
  await expect(button(app.top, '观看视频')).toBeHidden()
})

test('a centre is activated from its detail page, and found there when the answer is lost', async ({
  app,
  backend,
  page,
}) => {
  await app.signIn()
  await app.open(CENTRE)
  await expect(button(app.top, '算力主机，已点亮')).toBeVisible()
  for (const name of ['小型算力中心', '中型算力中心']) await stepTo(app.top, name)
  await button(app.top, /^查看详情 中型算力中心.*15\.625000/).click()
  await expect(app.top).toContainText('中型算力中心详情')

  await backend.fail(ACTIVATE, { drop: true })
  await button(app.top, '激活').click()
  await expect(app.toast).toHaveText('中型算力中心激活申请已提交')
  await expect(button(app.top, '激活中')).toBeDisabled()
  await expectAccessible(page)

  await backend.stepTime(60_000)
  await button(app.top, '返回').click()
  await button(app.top, '查看职位').click()
  const sheet = app.top.getByRole('dialog', { name: '我的职位' })
  await expect(sheet.getByRole('listitem').filter({ hasText: '中型算力中心' })).toContainText('1个')
  await expect(sheet).toContainText('已达最高职位')
  await expectAccessible(page)
  await button(sheet, '收起').click()

  await button(app.top, /^查看详情/).click()
  await expect(app.top.getByRole('listitem').first()).toContainText('运行中')
  expect(await backend.control('assets')).toMatchObject({ compute: '2680.125' })
})

test('a shortage leads to the collectors, unless the member has left meanwhile', async ({ app, backend, page }) => {
  await app.signIn()
  await app.open(CENTRE)
  await stepTo(app.top, '小型算力中心')
  await button(app.top, /^查看详情/).click()
  await backend.fail(ACTIVATE, { answer: { code: 1015000000, msg: '可用算力不足' }, delayMs: 1500 })
  await button(app.top, '激活').click()
  await page.goBack()
  await expect(app.toast).toHaveText('可用算力不足')
  await expect(page).toHaveURL(CENTRE)

  await button(app.top, /^查看详情/).click()
  await expect(button(app.top, '激活')).toBeVisible()
  await backend.control('assets', { compute: '99' })
  await button(app.top, '激活').click()
  await expect(page).toHaveURL('/pages/activity/compute-collection')
})

test('a mouse swipes to a centre, which is sealed on the stage', async ({ app, backend, page }) => {
  await app.signIn()
  await app.open(CENTRE)
  await expect(button(app.top, '算力主机，已点亮')).toBeVisible()
  await button(app.top, /^查看详情/).hover()
  await page.mouse.down()
  await page.mouse.move(140, 650)
  await page.mouse.up()

  await button(app.top, '小型算力中心，点击注入算力激活').click()
  const dialog = app.top.getByRole('dialog', { name: '小型算力中心' })
  await expect(dialog).toContainText(/本次启动需要封存\s*100/)
  await expectAccessible(page)
  await button(dialog, '确认启动').click()
  await expect(app.toast).toHaveText('小型算力中心解锁成功')
  await expect(button(app.top, /^查看详情/)).toContainText('1/6')

  await button(app.top, '小型算力中心，已点亮').click()
  await expect(dialog).toBeVisible()
  await backend.control('assets', { compute: '99' })
  // For a second after a facility was built, a tap counts as the second half of a double one.
  await page.waitForTimeout(1000)
  await button(dialog, '确认启动').click()
  await expect(page).toHaveURL('/pages/activity/compute-collection')
})

test('a room without electricity leads to where it is sold', async ({ app, page }) => {
  await app.signIn()
  await app.open(CENTRE)
  await expect(button(app.top, '算力主机，已点亮')).toBeVisible()
  await stepTo(app.top, '算力机房')
  await button(app.top, /^查看详情/).click()
  await button(app.top, '获取激活资产').click()
  await expect(page).toHaveURL('/pages/activity/electricity')
})

test("a failed load is retried, and nothing of one member's stays for the next", async ({ app, backend, phone }) => {
  await app.signIn(10005)
  await backend.fail('/energy/facility/home', { status: 0, times: 99 })
  await app.open(CENTRE)
  await expect(button(app.top, '重新加载')).toBeVisible()
  await backend.mend()
  await button(app.top, '重新加载').click()
  await expect(app.top).toContainText('1.59万')
  await expect(button(app.top, /^下一个/)).toContainText('3/6')

  await backend.expireTokens(true)
  await phone.leaveAndReturn()
  await signInOver(app.top)
  await expect(app.top).toContainText('13.32')
  await expect(button(app.top, /^下一个/)).toContainText('0/6')
})
