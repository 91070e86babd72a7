import type { Locator } from '@playwright/test'
import dayjs from 'dayjs'
import { clockOn, clockText } from '../sandbox/backend/core/clock'
import { expectAccessible } from './support/accessible'
import { pickFromGallery } from './support/gallery'
import { expect, test } from './support/test'

const USER_CENTER_PAGE = '/pages/index/user'

const button = (within: Locator, name: string | RegExp) => within.getByRole('button', { name }).first()

test.beforeEach(({ app }) => app.signIn())

/** An iPhone's keyboard puts in the word that it takes for the right one as the field is left. */
const correctWords = () =>
  document.addEventListener('focusout', ({ target }) => {
    if (!(target instanceof HTMLInputElement) || target.getAttribute('autocorrect') === 'off') return
    target.value = target.value.replace('lin@', 'line@')
    target.dispatchEvent(new Event('input', { bubbles: true }))
  })

test('a member cashes the whole balance out', async ({ app, backend, page, phone }) => {
  async function submit(amount: string, words: string) {
    await app.top.getByLabel('提现金额').fill(amount)
    await button(app.top, '确认提现').click()
    await expect(app.toast).toHaveText(words)
  }
  await page.addInitScript(correctWords)
  await backend.control('assets', { balance: 500 })
  await app.open(USER_CENTER_PAGE)
  await button(app.top, '账户余额').click()
  const balance = app.top.getByRole('region', { name: '钱包余额（元）' })
  await expect(balance).toContainText('*****')
  await button(balance, '显示金额').click()
  await expect(balance).toContainText('5.00')
  await expectAccessible(page)
  await button(balance, '提现').click()

  await expect(app.top.getByRole('region', { name: '可提现余额（元）' })).toContainText('5.00')
  await submit('4', '提现金额必须是5元以上的整数')
  await submit('6', '可提现余额不足')
  await submit('5.5', '提现金额必须是5元以上的整数')
  await submit('5', '请完整填写支付宝提现信息')
  await app.top.getByLabel('收款姓名').fill('林知夏')
  await app.top.getByLabel('支付宝账号').fill('lin@mail.example')
  await submit('5', '提现申请已提交')
  expect(await backend.calls('/trade/brokerage-withdraw/create')).toMatchObject([
    { body: { userAccount: 'lin@mail.example' } },
  ])
  await expect(app.top.getByRole('listitem').first()).toContainText(/提现 5\.00 元\s*审核中.*到账 4\.95 元/)
  await expectAccessible(page)

  await phone.pressBackKey()
  await expect(balance).toContainText('0.00')
  await phone.pressBackKey()
  await button(app.top, '账户余额').click()
  await expect(app.top.getByRole('listitem').first()).toContainText(/余额提现\s*-5\.00/)
})

test('the wallet lists the chosen days and kind, page by page, and no day after today', async ({ app, backend }) => {
  const today = dayjs(clockText(Date.now()))
  const first = today.subtract(1, 'month').date(1)
  const calendar = app.top.getByRole('dialog', { name: '选择日期' })
  const day = (date: number) => button(calendar, `月${date}日`)
  const rows = app.top.getByRole('listitem')
  await app.open('/pages/user/wallet/money')

  await button(app.top, today.format('YYYY-MM-DD')).click()
  await expect(button(calendar, '下个月')).toBeDisabled()
  await button(calendar, '上个月').click()
  await day(1).click()
  await button(calendar, '下个月').click()
  await day(today.date()).click()
  await button(calendar, '确定').click()
  await expect(button(app.top, '日期')).toContainText(`${first.format('YYYY-MM-DD')}~${today.format('YYYY-MM-DD')}`)
  await expect(rows).toHaveCount(8)
  await expect(app.top).toContainText(/总收入￥1379\.00\s*总支出￥499\.40/)
  expect((await backend.calls('/pay/wallet/transaction/page')).at(-1)?.query).toMatchObject({
    'createTime[0]': first.format('YYYY-MM-DD 00:00:00'),
    'createTime[1]': today.format('YYYY-MM-DD 23:59:59'),
  })
  await app.scrollToEnd()
  await expect(app.top).toContainText('+1000.00')

  await app.top.getByRole('tab', { name: '支出' }).click()
  await expect(rows.first()).toContainText('-19.90')
  await expect(rows.filter({ hasText: '+' })).toHaveCount(0)

  await backend.fail('/pay/wallet/transaction/summary', { status: 500 })
  await button(app.top, '日期').click()
  await day(2).click()
  await button(calendar, '确定').click()
  await expect(button(app.top, '日期')).toHaveText(new RegExp(`${first.format('YYYY-MM')}-02\\s*$`))
  await expect(app.top).toContainText('暂无数据')
  // The other days' totals do not stand in for these.
  await expect(app.top).toContainText(/总收入￥--\s*总支出￥--/)
})

test('a keyboard chooses the days of a ledger', async ({ app, page }) => {
  const month = dayjs(clockText(Date.now())).subtract(1, 'month')
  const calendar = app.top.getByRole('dialog', { name: '选择日期' })
  await app.open('/pages/user/wallet/score')
  await button(app.top, '日期').press('Enter')
  await button(calendar, '上个月').press('Enter')
  await button(calendar, '下个月').focus()
  for (const key of ['Tab', 'ArrowRight', 'Enter', 'ArrowDown', 'Space']) await page.keyboard.press(key)
  await expect(calendar.getByRole('button', { pressed: true })).toHaveCount(8)
  for (const key of ['Tab', 'Enter']) await page.keyboard.press(key)
  await expect(button(app.top, '日期')).toContainText(month.format('YYYY-MM-02~YYYY-MM-09'))
})

test('a member pledges compute to become a merchant', async ({ app, backend, page, phone }) => {
  await backend.fail('/energy/merchant-onboarding/status', { status: 500 })
  await app.open(USER_CENTER_PAGE)
  await button(app.top, '商家入驻').click()
  await button(app.top, '封存状态加载失败，点击重试').click()
  await expect(button(app.top, '立即封存 1000 算力')).toBeEnabled()
  await expectAccessible(page)
  await button(app.top, '立即封存 1000 算力').click()
  await expect(app.dialog).toContainText('确认封存 1000 算力')
  await button(app.dialog, '取消').click()
  expect(await backend.calls('/energy/merchant-onboarding/pledge')).toEqual([])

  await button(app.top, '立即封存 1000 算力').click()
  await button(app.dialog, '确认封存').click()
  await expect(app.toast).toHaveText('1,000 算力封存成功')
  await expect(app.top).toContainText('2,680.125')

  await phone.pressBackKey()
  await button(app.top, '商家入驻').click()
  await expect(app.top.getByText('已封存', { exact: true })).toBeVisible()
  await expect(button(app.top, '联系客服开通商家账户')).toContainText('提交资质 · 开通商家账户')
})

test('a member takes a new portrait and a new name', async ({ app, page, phone }) => {
  await phone.set('permissions', { cameraAuthorized: 'not determined' })
  await app.open(USER_CENTER_PAGE)
  await button(app.top, '个人资料').click()
  await expect(app.top.getByLabel('昵称')).toHaveValue('林知夏')

  await button(app.top, /^修改$/).click()
  await pickFromGallery(page)
  await button(app.top, /^修改$/).click()
  for (const name of ['拍摄', '允许', '拍照']) await page.getByRole('button', { name, exact: true }).click()
  await expect(app.top).toContainText('头像已上传，点击保存后生效')
  const uploaded = await app.top.locator('img').first().getAttribute('src')
  expect(uploaded).not.toContain('member-lin')
  expect(await phone.calls('deleteCachedImage')).toHaveLength(1)

  await app.top.getByLabel('昵称').fill(' 小狐狸 ')
  await app.top.getByRole('radio', { name: '男' }).click()
  await button(app.top, '保存').click()
  await expect(app.toast).toHaveText('更新成功')
  await expect(app.top.getByRole('radio', { name: '男' })).toBeChecked()
  await expectAccessible(page)

  await phone.pressBackKey()
  await expect(button(app.top, '小狐狸').locator('img')).toHaveAttribute('src', uploaded ?? '')
})

test('favourites are cancelled one by one, and a refusal stops none of the others', async ({ app, backend, page }) => {
  const marks = app.top.getByRole('listitem').getByRole('checkbox')
  const all = app.top.getByRole('checkbox', { name: '全选' })
  await app.open('/pages/user/goods-collect')
  await expect(app.top).toContainText('共 7 件商品')
  await button(app.top, '编辑').click()
  await button(app.top, '取消收藏').click()
  await all.click()
  await expect(marks.last()).toBeChecked()
  await marks.first().click()
  await expect(all).not.toBeChecked()

  await button(app.top, /^取消$/).click()
  await button(app.top, '编辑').click()
  await expect(marks.nth(1)).toBeChecked()
  await expectAccessible(page)
  const selected = await marks.and(page.getByRole('checkbox', { checked: true })).count()
  await backend.fail('/product/favorite/delete', { answer: { code: 400, msg: '操作太快了' } })
  await button(app.top, '取消收藏').click()
  await expect(app.top).toContainText(`共 ${7 - selected + 1} 件商品`)
  await expect(marks).toHaveCount(0)
})

test('footprints lead to their goods, are deleted, then cleared without a question', async ({ app, page }) => {
  await app.open('/pages/user/goods-log')
  await expect(app.top).toContainText('共 12 件商品')
  await expect(app.top.getByRole('listitem').first()).toContainText(/￥\s*479\.00/)
  const newest = app.top.getByRole('listitem').first().getByRole('button')
  const name = await newest.innerText()
  await newest.click()
  await expect(app.top.getByRole('heading', { name })).toBeVisible()
  await page.goBack()
  await button(app.top, '编辑').click()
  await app.top.getByRole('checkbox').first().click()
  await button(app.top, '删除足迹').click()
  await expect(app.top).toContainText('共 11 件商品')

  await button(app.top, '编辑').click()
  await button(app.top, '清空').click()
  await expect(app.toast).toHaveText('清空成功')
  await expect(app.top).toContainText('暂无浏览记录')
})

test('rewards in an unknown shape cost the sign-in centre only its strip of days', async ({ app, backend }) => {
  await backend.fail('/member/sign-in/config/list', { answer: { code: 0, data: {} } })
  await app.open('/pages/app/sign')
  await button(app.top, /重试/).click()
  await expect(app.top).toContainText('第7天')
})

test('the daily sign-in earns points, once', async ({ app, backend, page, phone }) => {
  await backend.fail('/member/sign-in/record/get-summary', { status: 500 })
  await app.open(USER_CENTER_PAGE)
  await button(app.top, '每日签到').click()
  await button(app.top, '重新加载').click()
  await expect(app.top).toContainText('已连续签到 3 天')
  await expect(app.top.getByText('已达成')).toHaveCount(3)
  await expectAccessible(page)
  await button(app.top, /^签到$/).click()
  const result = app.top.getByRole('dialog', { name: '签到成功' })
  await expect(result).toContainText(/20 积分\s*已连续打卡 4 天/)
  await button(result, '确认').click()
  await expect(button(app.top, '已签到')).toBeDisabled()

  await phone.pressBackKey()
  await button(app.top, '我的积分').click()
  await expect(app.top.getByRole('region', { name: '当前积分' })).toContainText('5700')
  await app.top.getByRole('tab', { name: '收入' }).click()
  await expect(app.top.getByRole('listitem').first()).toContainText(/每日签到 - 连续第 4 天\s*\+20/)
  await expect(app.top).not.toContainText('-300')
})

test.describe('abroad, where it is still yesterday', () => {
  test.use({ timezoneId: 'America/Los_Angeles' })

  test("a ledger, a courier and a flash sale go by China's clock", async ({ app, backend, page }) => {
    const morning = clockOn(Date.now() + 86_400_000, '08:30')
    await backend.stepTime(morning - Date.now())
    await page.clock.setSystemTime(morning)
    await app.signIn()
    await app.open('/pages/app/sign')
    await button(app.top, '签到').click()
    await expect(button(app.top, '已签到')).toBeVisible()
    await app.open('/pages/user/wallet/score')
    await expect(app.top.getByRole('listitem').first()).toContainText(clockText(morning).slice(0, 10))

    await app.open('/pages/send/fastMail')
    await button(app.top, '期望上门时间').click()
    await expect(app.top.getByRole('radio', { name: /^今天/ }).first()).toHaveAccessibleName('今天 11:00-13:00')

    await app.open('/pages/activity/seckill/list')
    await expect(app.top.getByRole('tab', { name: /^08:00/ })).toContainText('进行中')
  })
})
