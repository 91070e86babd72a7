import type { Page } from '@playwright/test'
import { expect, test } from './support/test'

const PENDING_KEY = 'mrw_rewarded_ad_pending_attempt'
const STILL_CONFIRMING = '观看结果仍在确认，请稍后重新进入本页查看'
const POINTS = 5680
const RESOLVE = '/app/ad-placement/resolve'

test.describe('rewarded video', () => {
  const BENCH = '/pages/workbench/rewarded-ad'
  const offer = (page: Page) => page.getByRole('button', { name: '看广告领取奖励' })
  const player = (page: Page) => page.getByRole('dialog', { name: '激励视频' })
  const heard = (page: Page) => page.getByRole('log')
  const points = (page: Page, gained: number) => page.getByText(`积分 ${POINTS + gained}`, { exact: true })

  async function watch(page: Page, end: string) {
    await offer(page).click()
    await player(page).getByRole('button', { name: end }).click()
  }

  test.beforeEach(({ app }) => app.signIn())

  test('a watched video is rewarded, and the daily limit is told', async ({ app, backend, page }) => {
    await backend.control('setVideoPlacement', { dailyLimit: 1 })
    await app.open(BENCH)
    await offer(page).click()
    await expect(page.getByRole('button', { name: '广告播放中…' })).toBeDisabled()
    await player(page).getByRole('button', { name: '看完视频' }).click()
    await expect(heard(page)).toHaveText('rewarded REWARDED')
    await expect(points(page, 10)).toBeVisible()
    expect(await app.getStorage(PENDING_KEY)).toBeNull()

    await offer(page).click()
    await expect(app.toast).toHaveText('今日观看次数已用完，明天再来吧')
  })

  test('confirmed late, it is reported once although the page recovers meanwhile', async ({
    app,
    backend,
    page,
    phone,
  }) => {
    await backend.control('setRewardConfirmation', { delayMs: 60_000 })
    await app.open(BENCH)
    await watch(page, '看完视频')
    await expect(page.getByRole('button', { name: '广告已完成，奖励核验中…' })).toBeVisible()
    await backend.stepTime(60_000)
    await phone.leaveAndReturn()
    await expect(offer(page)).toBeEnabled()
    await expect(heard(page)).toHaveText('rewarded REWARDED')
    await expect(points(page, 10)).toBeVisible()
  })

  test('still open when the run gives up, it is collected at the next start, and only then', async ({
    app,
    backend,
    page,
  }) => {
    await backend.control('setRewardConfirmation', { delayMs: 300_000 })
    await app.open(BENCH)
    await watch(page, '看完视频')
    await expect(app.toast).toHaveText(STILL_CONFIRMING, { timeout: 30_000 })

    await backend.stepTime(300_000)
    await page.reload()
    await expect(app.toast).toHaveText('奖励已到账')
    await expect(heard(page)).toHaveText('recovered REWARDED')

    await page.reload()
    await expect(points(page, 10)).toBeVisible()
    await watch(page, '提前关闭')
    await expect(heard(page)).toHaveText('closed CLOSED_NO_REWARD')
  })

  test('that it is still open is not said on another page', async ({ app, backend, page }) => {
    await backend.control('setRewardConfirmation', { delayMs: 300_000 })
    await app.open(BENCH)
    await watch(page, '看完视频')
    await expect(page.getByRole('button', { name: '广告已完成，奖励核验中…' })).toBeVisible()

    await app.open(BENCH)
    await app.go('/pages/notice/index')
    await expect(page.locator('[role=log]')).toHaveText('recovered REWARD_PENDING')
    expect(await app.toast.count()).toBe(0)
  })

  test("refused by the backend, the host's claim counts for nothing", async ({ app, backend, page }) => {
    await backend.control('setRewardConfirmation', { refuses: true })
    await app.open(BENCH)
    await watch(page, '看完视频')
    await expect(heard(page)).toHaveText('failed VERIFY_FAILED')
    expect(await app.getStorage(PENDING_KEY)).toBeNull()
    await page.reload()
    await expect(points(page, 0)).toBeVisible()
  })

  test('closed early or failed, each is told once and nothing stays behind', async ({ app, page }) => {
    await app.open(BENCH)
    await watch(page, '提前关闭')
    await watch(page, '播放失败')
    await expect(app.toast).toHaveText('视频播放失败，请稍后重试')
    await expect(heard(page)).toHaveText('closed CLOSED_NO_REWARD, failed PLAY_FAILED')
    expect(await app.getStorage(PENDING_KEY)).toBeNull()
  })

  test('a reward still reaches the page when its button has gone', async ({ app, page }) => {
    await app.open(BENCH)
    await offer(page).click()
    await player(page).waitFor()
    await page.getByRole('button', { name: '移除或放回按钮' }).dispatchEvent('click')
    await player(page).getByRole('button', { name: '看完视频' }).click()
    await expect(heard(page)).toHaveText('rewarded REWARDED')
  })

  test('a placement that is off may let the user go on', async ({ app, backend, page }) => {
    await backend.control('setVideoPlacement', { enabled: false, fallbackMode: 'CONTINUE_WITHOUT_REWARD' })
    await app.open(BENCH)
    await offer(page).click()
    await expect(app.toast).toHaveText('广告暂不可用，将继续操作但不含广告奖励')
    await expect(heard(page)).toHaveText('fallback PLACEMENT_UNAVAILABLE')
  })

  test('an older host plays it through its bridge class', async ({ app, page, phone }) => {
    await phone.set('hostEvents', false)
    await app.open(BENCH)
    await watch(page, '看完视频')
    await expect(heard(page)).toHaveText('rewarded REWARDED')
  })
})

test.describe('feed slot', () => {
  const BENCH = '/pages/workbench/feed-ad'
  const ad = (page: Page) => page.getByLabel('信息流广告', { exact: true })
  const slot = (page: Page) => page.getByLabel('广告位')
  const scrollBy = (page: Page, top: number) =>
    page.locator('.page:not([inert]) .page-scroll').evaluate((scroller, top) => scroller.scrollBy({ top }), top)

  async function expectAdOnItsSlot(page: Page) {
    await expect(ad(page)).toBeVisible()
    await expect(async () => expect(await ad(page).boundingBox()).toEqual(await slot(page).boundingBox())).toPass()
  }

  test('it waits until it is in sight, and gives way to the tab bar', async ({ app, page, phone }) => {
    await app.open(`${BENCH}?long=1`)
    await expect(slot(page)).toHaveText('广告')
    expect(await phone.calls('ad.nativeFeed.show')).toEqual([])
    await app.scrollToEnd()
    await expectAdOnItsSlot(page)
    expect(await ad(page).boundingBox()).toMatchObject({ x: 16, width: 358, height: 268.5 })

    await scrollBy(page, -40)
    await expect(ad(page)).toBeHidden()
    await scrollBy(page, 34)
    await expectAdOnItsSlot(page)
    await page.setViewportSize({ width: 376, height: 844 })
    await app.scrollToEnd()
    await expect.poll(() => ad(page).boundingBox()).toMatchObject({ width: 344 })
    await expectAdOnItsSlot(page)
    await page.setViewportSize({ width: 800, height: 844 })
    await app.scrollToEnd()
    await expect.poll(() => ad(page).boundingBox(), 'on an unfolded phone').toMatchObject({ x: 176, width: 448 })
    await expectAdOnItsSlot(page)
    expect(await phone.calls('ad.nativeFeed.show')).toHaveLength(1)
  })

  for (const url of ['/pages/goods/index?id=1004', '/pages/workbench/offers']) {
    test(`at the end of ${url} it gets clear of the foot bars and the home indicator`, async ({
      app,
      backend,
      page,
    }) => {
      const session = await page.context().newCDPSession(page)
      await session.send('Emulation.setSafeAreaInsetsOverride', { insets: { bottom: 34 } })
      await backend.control('setFeedPlacement', { pageRoute: url.split('?')[0], position: 'BOTTOM', spacing: 0 })
      await app.open(url)
      await app.top.getByText(/立即购买|more than 2/).waitFor()
      await expect(async () => {
        await app.scrollToEnd()
        await expect(ad(page)).toBeVisible({ timeout: 500 })
      }).toPass({ timeout: 10_000 })
    })
  }

  test('at the top of a page that draws its own bar it stands below that bar', async ({ app, backend, page }) => {
    await backend.control('setFeedPlacement', { pageRoute: '/pages/goods/index', position: 'TOP' })
    await app.open('/pages/goods/index?id=1004')
    await expectAdOnItsSlot(page)
  })

  test('it hides from popups, dialogs and the keyboard', async ({ app, page, phone }) => {
    await app.open(BENCH)
    for (const opener of ['快捷菜单', '对话框']) {
      await expectAdOnItsSlot(page)
      await page.getByRole('button', { name: opener }).click()
      await page.getByLabel(opener, { exact: true }).waitFor()
      await expect(ad(page)).toBeHidden()
      await phone.pressBackKey()
    }
    await expectAdOnItsSlot(page)

    await page.getByPlaceholder('键盘').focus()
    await page.setViewportSize({ width: 390, height: 700 })
    await expect(ad(page)).toBeHidden()
    await page.setViewportSize({ width: 390, height: 844 })
    await expectAdOnItsSlot(page)
  })

  test('it gives way to a toast that falls on it', async ({ app, backend, page }) => {
    await app.signIn()
    await backend.control('setFeedPlacement', { pageRoute: '/pages/user/info', position: 'TOP' })
    await app.open('/pages/user/info')
    await expectAdOnItsSlot(page)
    await app.top.getByLabel('昵称').clear()
    await app.top.getByRole('button', { name: '保存' }).click()
    await expect(app.toast).toHaveText('请输入昵称')
    await expect(ad(page)).toBeHidden()
    await expectAdOnItsSlot(page)
  })

  test('it is destroyed under another page, returns with its own, and goes when the user closes it', async ({
    app,
    page,
    phone,
  }) => {
    await app.open(`${BENCH}?pinned=1`)
    await expectAdOnItsSlot(page)
    await page.evaluate(() => window.workbench.navigateTo('/workbench/stack'))
    await expect(ad(page)).toHaveCount(0)
    await phone.pressBackKey()
    await expectAdOnItsSlot(page)

    await page.getByRole('button', { name: '关闭广告' }).click()
    await expect(ad(page)).toHaveCount(0)
    await expect(slot(page)).toHaveCount(0)
  })

  test('a view that the host confirms after the page has gone is destroyed', async ({ app, page, phone }) => {
    await phone.script('ad.nativeFeed.show', { delayMs: 1500 })
    await app.open(BENCH)
    await expect(ad(page)).toBeVisible()
    await page.evaluate(() => window.workbench.redirectTo('/workbench/stack'))
    await expect(ad(page)).toHaveCount(0)
  })

  test('a plain browser asks for no placement', async ({ app, backend, page, phone }) => {
    await phone.set('plainBrowser', true)
    await app.open('/pages/workbench/rewarded-ad')
    await page.getByRole('button', { name: '看广告领取奖励' }).click()
    await expect(app.toast).toHaveText('当前版本暂不支持该功能，请更新 App')
    expect(await backend.calls(RESOLVE)).toEqual([])
  })

  test('review mode takes the slots away', async ({ app, backend, page, phone }) => {
    await phone.set('os', 'ios')
    await app.open(BENCH)
    await expectAdOnItsSlot(page)
    await backend.control('setReviewMode')
    await phone.leaveAndReturn()
    await expect.poll(() => app.getStorage('mall_review_mode_ios')).toBe(true)
    await expect(slot(page)).toHaveCount(0)
    await expect(ad(page)).toHaveCount(0)
  })
})
