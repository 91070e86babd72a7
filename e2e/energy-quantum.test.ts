import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { cutControls, doubleTextSize } from './support/large-text'
import { expect, test } from './support/test'

const PAGE = '/pages/quantum/index'
const BURN = '燃烧加速，兑换加速时长'

const button = (scope: Locator, name: string) => scope.getByRole('button', { name, exact: true })
const tab = (scope: Locator, name: string) => scope.getByRole('tab', { name })
const records = (scope: Locator) => scope.getByRole('rowgroup').last().getByRole('row')

test('a start whose answer is lost is sent again after a restart, and takes the batteries once', async ({
  app,
  backend,
}) => {
  await app.signIn()
  await app.open(PAGE)
  await backend.fail('/energy/quantum/start', { drop: true, times: 3 })
  await button(app.top, '开启计算').click()
  await button(app.top, '确认').click()
  await expect(app.top.getByRole('alert')).toContainText('操作结果待确认，请重试原操作')

  await app.reload()
  await expect(app.top.getByRole('alert')).toContainText('有一笔操作结果待确认')
  for (const name of ['升级', BURN, '使用加速']) await expect(button(app.top, name)).toBeDisabled()
  await expect(app.top.getByRole('button', { name: '下一等级' })).toBeDisabled()
  await expect(app.top.getByRole('switch', { name: '自动循环' })).toBeDisabled()
  await expect(button(app.top, '历史记录')).toBeEnabled()

  await button(app.top, '重试原操作').click()
  await expect(app.toast).toHaveText('操作成功')
  await expect(app.top.getByText('自动计算中')).toBeVisible()
  await expect(app.top.getByRole('alert')).toBeHidden()

  const [first, ...again] = (await backend.calls('/energy/quantum/start')).map(call => call.body)
  expect(first).toMatchObject({ requestNo: expect.stringMatching(/^q-\w+-\w{10}$/) })
  expect(again).toEqual([first, first, first])
  expect(await backend.control('ledger', { asset: 'batteries' })).toMatchObject({
    available: '1166.5',
    rows: [{ amount: '-120' }],
  })
})

test('an upgrade spends the fragments, and shows in the growth table and the records', async ({ app }) => {
  await app.signIn()
  await app.open(PAGE)
  await button(app.top, '升级').click()
  await button(app.top, '确认升级').click()
  await expect(app.toast).toHaveText('操作成功')
  await expect(app.top.getByRole('dialog')).toBeHidden()
  await expect(app.top.getByText('Lv.7', { exact: true })).toBeVisible()

  await button(app.top, '升级').click()
  await expect(button(app.top, '碎片不足')).toBeDisabled()
  await button(app.top, '取消').click()

  await button(app.top, '量子碎片').click()
  await expect(tab(app.top, '碎片记录')).toHaveAttribute('aria-selected', 'true')
  await expect(records(app.top).first()).toContainText(/升级至 Lv\.7\s*已消耗\s*-200/)
  await tab(app.top, '等级成长').click()
  await expect(app.top.locator('[aria-current]')).toContainText('Lv.7')
})

test('the task records come page by page, each once, also after a page that failed', async ({ app, backend }) => {
  await app.signIn()
  await app.open(`${PAGE}?tab=history`)
  await expect(records(app.top)).toHaveCount(20)
  await button(app.top, '查看更多记录').click()
  await expect(records(app.top)).toHaveCount(40)

  await backend.fail('/energy/quantum/history/tasks', { answer: { code: 500 } })
  await button(app.top, '查看更多记录').click()
  await expect(app.top.getByRole('alert')).toContainText('记录加载失败')
  await button(app.top, '重试').click()
  await expect(records(app.top)).toHaveCount(45)
  await expect(button(app.top, '查看更多记录')).toBeHidden()
  expect(new Set(await records(app.top).allTextContents()).size).toBe(45)
})

test('burned batteries end a task early, and automatic mode starts the next', async ({ app, backend, phone }) => {
  await app.signIn()
  await app.open(PAGE)
  await app.top.getByRole('switch', { name: '自动循环' }).click()
  await button(app.top, '确认').click()
  await expect(app.top.getByRole('switch', { name: '自动循环' })).toHaveText('开启')
  await button(app.top, '开启计算').click()
  await button(app.top, '确认').click()

  await button(app.top, BURN).click()
  const amount = app.top.getByRole('textbox', { name: '燃烧电池数量' })
  await expect(amount).toBeFocused()
  await amount.fill('2000')
  await button(app.top, '确认').click()
  await expect(app.top.getByRole('alert')).toHaveText('电池余额不足')
  await amount.fill('45')
  await amount.press('Enter')
  await amount.pressSequentially('.5')
  await expect(app.top.getByText('可兑换 45:30 加速时长，有效期 06:00:00')).toBeVisible()
  await button(app.top, '确认').click()
  await expect(app.top.getByText('可用加速时间 45.5分钟')).toBeVisible()

  await button(app.top, '使用加速').click()
  await button(app.top, '确认').click()
  await expect(app.top.getByText('计算已结束，等待算力到账…')).toBeVisible()
  await expect(button(app.top, '使用加速')).toBeDisabled()

  await backend.stepTime(10 * 60_000)
  await phone.leaveAndReturn()
  await expect(app.top.getByRole('region', { name: '当前计算任务' })).toContainText(
    /自动计算中.*剩余时间\s*(20:0|19:5)\d/,
  )
})

test('back closes the dialog, then the view, then leaves for the games', async ({ app, phone, page }) => {
  await app.signIn()
  await app.open(`${PAGE}?tab=overview`)
  await button(app.top, '碎片已满足，点击升级至 Lv.7').click()
  await expect(app.top.getByRole('dialog')).toBeVisible()
  await phone.pressBackKey()
  await expect(app.top.getByRole('dialog')).toBeHidden()
  await expect(app.top.getByRole('heading', { name: '属性权益' })).toBeVisible()
  await phone.pressBackKey()
  await expect(app.top.getByRole('heading', { name: '量子计算机' })).toBeVisible()
  await button(app.top, '返回').click()
  await expect(page).toHaveURL(/\/pages\/activity\/fun-game$/)
})

test('a visitor is asked to sign in; a member meets a cut line, a closed game and the top level', async ({
  app,
  backend,
}) => {
  await app.open(PAGE)
  await expect(app.top.getByText('登录后查看你的量子计算机')).toBeVisible()
  expect(await backend.calls('/energy/quantum/snapshot')).toEqual([])

  await app.signIn()
  await backend.fail('/energy/quantum/snapshot', { status: 0, times: 99 })
  await app.open(PAGE)
  await expect(app.top.getByRole('alert')).toContainText('加载失败，请重试')
  await backend.control('quantum', { enabled: false })
  await backend.mend()
  await button(app.top, '重新加载').click()
  await expect(app.top.getByText('量子计算机暂未开放')).toBeVisible()

  await backend.control('quantum', { enabled: true, level: 10 })
  await button(app.top, '刷新状态').click()
  await expect(app.top.getByText('236/已满级')).toBeVisible()
  await expect(button(app.top, '升级')).toBeDisabled()
})

test('every view is accessible, and keeps its controls whole under large text', async ({ app, page }) => {
  await doubleTextSize(page)
  await app.signIn(10005)
  const signs = { home: '限时生效', overview: '当前生效', growth: '86.67', history: '查看更多记录', rules: '6 小时' }
  for (const [view, sign] of Object.entries(signs)) {
    await app.open(`${PAGE}?tab=${view}`)
    await expect(app.top.getByText(sign)).toBeVisible()
    await expectAccessible(page)
    expect(await cutControls(app.top)).toEqual([])
  }
  // The app is still fetching other pages' styles ahead.
  await page.unrouteAll({ behavior: 'ignoreErrors' })
})
