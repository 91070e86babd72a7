/*
 * Drives the member's own page in a browser against a simulated backend and phone. The tests cover
 * a guest, a missing balance, expired tokens, a late video reward and review mode. Failures and
 * delays are arranged before the visit, click or return that must meet them, since the page asks
 * for its figures at those moments. Buttons are found by their visible names, so a changed label
 * breaks a test as surely as a changed behaviour.
 */
import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const USER_CENTER_PAGE = '/pages/index/user'

/**
 * A string name matches as part of the accessible name, so a button that also carries a figure is
 * found. Taking the first match keeps strict mode from failing when several fit.
 */
const button = (within: Locator, name: string) => within.getByRole('button', { name }).first()

test('a guest is asked to sign in for what is a member’s, and reads the notices at once', async ({
  app,
  page,
  phone,
}) => {
  await app.open(USER_CENTER_PAGE)
  await expect(button(app.top, '账户余额')).toContainText('-- 元')
  for (const name of ['会员登录', '收货地址', '待付款', '实名认证', '会员日']) {
    await button(app.top, name).click()
    await expect(app.top.getByRole('dialog')).toContainText('登录')
    await phone.pressBackKey()
    // The dialog has to be gone before the next name is tried, or the old one would satisfy the
    // next check.
    await expect(app.top.getByRole('dialog')).toHaveCount(0)
  }
  await button(app.top, '系统公告').click()
  await expect(page).toHaveURL('/pages/notice/index')
  await expect(button(app.top, '版本更新')).not.toContainText('未读')
})

test('a balance that has not come does not read as an empty wallet', async ({ app, backend }) => {
  await app.signIn()
  // So many failures that a repeated request would still bring no balance.
  await backend.fail('/pay/wallet/get', { status: 0, times: 99 })
  await app.open(USER_CENTER_PAGE)
  // The masked number proves that the member's details have come, so the dashes below are not just
  // a page still loading.
  await expect(button(app.top, '林知夏')).toContainText('138 **** 8000')
  await expect(button(app.top, '账户余额')).toContainText('-- 元')
})

test('several calls answered 401 at once share one refresh, and every figure shows', async ({ app, backend, page }) => {
  await app.signIn(10001, { hasUnreadNotices: true })
  await app.open('/pages/index/category')
  // A digit here shows that signed-in data has arrived before the tokens are made to expire.
  await expect(button(app.top, '购物车')).toContainText(/\d/)
  // The balance is held in cents: 26850 reads as 268.50 元 below.
  await backend.control('assets', { balance: 26850 })
  // Five different counts, so that two figures under each other's labels would fail the pattern.
  const orders = { unpaidCount: 1, undeliveredCount: 2, deliveredCount: 3, uncommentedCount: 4, afterSaleCount: 5 }
  await backend.fail('/trade/order/get-count', { answer: { code: 0, data: orders }, times: 9 })
  await backend.expireTokens()

  await button(app.top, '我的').click()
  await expect(button(app.top, '账户余额')).toContainText('268.50 元')
  await expect(button(app.top, '林知夏')).toContainText('138 **** 8000')
  await expect(app.top.getByRole('region', { name: '我的订单' })).toContainText(
    /待付款\s*1\s*待发货\s*2\s*待收货\s*3\s*待评价\s*4\s*退款\/售后\s*5/,
  )
  await expect(button(app.top, '系统公告')).toContainText('NEW')
  expect(await backend.calls('/member/auth/refresh-token')).toHaveLength(1)
  expect(await app.toast.count()).toBe(0)
  await expectAccessible(page)

  await button(app.top, '待发货').click()
  await expect(page).toHaveURL('/pages/order/list?type=10')
})

test('a video that is confirmed late is rewarded at the next visit, and only then', async ({ app, backend, page }) => {
  async function leaveAndComeBack() {
    await button(app.top, '分类').click()
    // Waiting for the address makes sure the page was really left before it is visited again.
    await expect(page).toHaveURL('/pages/index/category')
    await button(app.top, '我的').click()
  }

  await app.signIn()
  await backend.control('setRewardConfirmation', { delayMs: 30_000 })
  await app.open(USER_CENTER_PAGE)
  await button(app.top, '观看激励视频').click()
  await page.getByRole('button', { name: '看完视频' }).click()
  await expect(app.top.getByText('奖励核验中')).toBeVisible()
  // The app keeps asking for a while before it gives up, so this wait is longer than the
  // configured 10 s.
  await expect(app.toast).toHaveText('观看结果仍在确认，请稍后重新进入本页查看', { timeout: 30_000 })

  // Moves the backend's clock by the same 30 s as the delay, which makes the confirmation due
  // without waiting for it.
  await backend.stepTime(30_000)
  await leaveAndComeBack()
  await expect(app.toast).toHaveText('奖励已到账')
  await expect(app.toast).toHaveText('观看完成，成功次数已更新')
  // Both messages must have gone, so that a toast counted after the next visit can only be a new
  // one.
  await expect(app.toast).toHaveCount(0)

  expect(await app.getStorage('mrw_rewarded_ad_pending_attempt')).toBeNull()
  await leaveAndComeBack()
  await expect(button(app.top, '观看激励视频')).toBeEnabled()
  expect(await app.toast.count()).toBe(0)
})

test('under review only the mall’s entries are left', async ({ app, backend, phone }) => {
  await phone.set('os', 'ios')
  await app.open(USER_CENTER_PAGE)
  await expect(button(app.top, '量子计算机')).toBeVisible()
  await backend.control('setReviewMode', { on: true })
  await phone.leaveAndReturn()
  // A list given to toHaveText fixes the number and order of the buttons too, so one extra entry
  // fails.
  await expect(app.top.getByRole('region', { name: '系统设置' }).getByRole('button')).toHaveText([
    '商家入驻',
    '系统设置',
  ])
  await expect(app.top.getByText('算力应用')).toHaveCount(0)
})
