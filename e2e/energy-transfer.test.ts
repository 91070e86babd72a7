import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const TRANSFER = '/energy/asset/compute-transfer'

const button = (scope: Locator, name: string) => scope.getByRole('button', { name, exact: true })
const rowOf = (scope: Locator, text: string) => scope.getByRole('listitem').filter({ hasText: text })

test.use({ permissions: ['clipboard-read', 'clipboard-write'] })

test('a member sends compute, is refused once, and finds one debit in the ledger', async ({ app, backend, page }) => {
  await backend.control('assets', { memberId: 10002, compute: 1000 })
  await app.signIn(10002)
  await app.open('/pages/activity/compute-account')
  await app.go('/pages/activity/compute-transfer')
  await app.top.getByPlaceholder('用户ID输入').fill('10003')
  await button(app.top, '核验用户ID').click()
  await expect(app.top.getByText('阿岚')).toBeVisible()

  const amount = app.top.getByLabel('传输算力输入')
  await amount.fill('5000')
  await amount.blur()
  await expect(amount).toHaveValue('952')
  await amount.clear()
  await amount.pressSequentially('0200.9')
  await expect(amount).toHaveValue('200.')
  await amount.fill('2009')
  await amount.press('ArrowLeft')
  await amount.pressSequentially('.9')
  await expect(amount).toHaveValue('200.')
  await amount.press('Enter')
  await expect(app.top.getByRole('listitem')).toHaveText([
    '传输消耗比例 5%',
    '传输消耗 10',
    '本次合计支出 210',
    '对方接收算力 200',
    '传输后可用 790',
  ])
  await expect(button(app.top, '确认传输')).toHaveAccessibleDescription('传输 200，合计支出 210')
  await expectAccessible(page)

  await backend.fail(TRANSFER, { answer: { code: 1_020_002_009, msg: '账户处理中，请稍后再试' } })
  await button(app.top, '确认传输').click()
  await expect(app.toast).toHaveText('账户处理中，请稍后再试')
  await button(app.top, '确认传输').click()
  await expect(app.toast).toHaveText('传输成功')
  await expect(page).toHaveURL(/compute-account/)
  const [refused, granted] = await backend.calls(TRANSFER)
  expect(granted?.body).toEqual(refused?.body)
  expect(await backend.control('ledger', { memberId: 10002, asset: 'compute' })).toMatchObject({ available: '790' })

  await app.go('/pages/activity/compute-detail')
  await app.top.getByRole('tab', { name: '传输算力' }).click()
  await expect(app.top.getByRole('article')).toHaveText([/ID 10003.*-210/])
  await expectAccessible(page)
})

test('whoever comes back after a lost answer is asked before they send the same again', async ({
  app,
  backend,
  page,
}) => {
  async function fillIn() {
    await app.open('/pages/activity/compute-transfer?receiverUserId=10003')
    await expect(app.top.getByText('阿岚')).toBeVisible()
    await app.top.getByLabel('传输算力输入').fill('200')
  }
  await backend.control('assets', { memberId: 10002, compute: 1000 })
  await app.signIn(10002)
  await backend.fail(TRANSFER, { drop: true, times: 3 })
  await fillIn()
  await button(app.top, '确认传输').click()
  await expect(app.toast).toHaveText('传输 200，合计支出 210，请核对后再次确认')
  await page.waitForTimeout(1100)
  await button(app.top, '确认传输').click()
  await expect(app.top.getByRole('status')).toHaveText('传输结果待确认，再次确认不会重复扣除')
  await expect(rowOf(app.top, '本次合计支出')).toContainText('210')

  await page.reload()
  await fillIn()
  await expect(rowOf(app.top, '本次合计支出')).toContainText('210')
  await button(app.top, '确认传输').click()
  await expect(app.dialog).toContainText('传输 200 算力')
  await expect(app.dialog).toContainText('上次操作已成功，确定要再操作一次吗？')
  await expectAccessible(page)
  await button(app.dialog, '确定').click()
  await expect(app.toast).toHaveText('传输成功')
  expect(await backend.control('ledger', { memberId: 10002, asset: 'compute' })).toMatchObject({ available: '580' })
})

test('a collector picks another in the plaza, and confirms the transfer against the quota', async ({
  app,
  backend,
  page,
}) => {
  await app.signIn(10005)
  await app.open('/pages/activity/compute-center')
  await app.top.getByRole('button', { name: '算力交换' }).click()
  const detail = app.top.getByRole('dialog', { name: '收藏家详情' })
  await app.top.getByRole('article', { name: '许多多' }).click()
  await expect(detail).toContainText('顶级收藏家')
  await expect(button(detail, '传输算力')).toHaveCount(0)
  await button(detail, '关闭').click()

  await app.top.getByRole('article', { name: '叶知秋' }).click()
  await expect(rowOf(detail, '微信')).toContainText('**********')
  await expect(rowOf(detail, 'QQ')).toContainText('--')
  await expectAccessible(page)
  await button(detail, '复制微信').click()
  await expect(app.toast).toHaveText('微信已复制')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('snowman_4156')

  await button(detail, '传输算力').click()
  await expect(app.top.getByPlaceholder('用户ID输入')).toHaveValue('20073')
  await expect(app.top.getByText('叶知秋')).toBeVisible()
  await app.top.getByLabel('传输算力输入').fill('300')
  const question = app.top.getByRole('dialog', { name: '收藏家权益确认' })
  await button(app.top, '确认传输').click()
  await expect(rowOf(app.top, '本次合计支出')).toContainText('300')
  await page.waitForTimeout(1100)
  await button(app.top, '确认传输').click()
  await expect(rowOf(question, '收藏家优惠额度')).toContainText('300')
  await expect(rowOf(question, '传输超额')).toHaveText(/^传输超额\s*0$/)
  await button(question, '取消传输').click()
  await expect(question).toBeHidden()
  expect(await backend.calls(TRANSFER)).toEqual([])

  await button(app.top, '确认传输').click()
  await button(question, '确认传输').click()
  await expect(app.toast).toHaveText('传输成功')
  await button(app.top, '我的收藏家').click()
  await expect(app.top.getByRole('region', { name: '今日转出优惠额度' })).toContainText('300 / 10,000')
  await expectAccessible(page)
  await app.go('/pages/activity/asset-report')
  await expect(app.top.getByRole('region', { name: '今日支出' })).toContainText('300.00')
  await app.top.getByRole('tab', { name: '支出/消耗分类' }).click()
  await expect(rowOf(app.top, '转出算力')).toContainText('300 T')
  await expectAccessible(page)
})

test('a member becomes a collector, upgrades, waits out the lock and gets the pledge back', async ({
  app,
  backend,
  page,
}) => {
  const DAY_MS = 86_400_000
  const dialog = app.top.getByRole('dialog', { name: '确认收藏家身份' })
  const card = (name: string) => app.top.getByRole('article', { name })
  const compute = () => backend.control('ledger', { memberId: 10003, asset: 'compute' })
  async function openDialog(level: string, action: string) {
    await button(card(level), action).click()
    await expect(button(app.top, '返回收藏等级')).toBeVisible()
    await button(app.top, action).click()
  }

  await backend.control('assets', { memberId: 10003, compute: '3000.5' })
  await backend.control('collectorPlaces', { levelId: 103, left: 0 })
  await app.signIn(10003)
  await app.open('/pages/activity/compute-collection')
  await button(app.top, '成为收藏家').click()
  await expect(button(card('顶级收藏家'), '今日名额已满')).toBeDisabled()
  await expectAccessible(page)
  await openDialog('普通收藏家', '立即参与')
  await expect(button(dialog, '确认冻结并参与')).toBeDisabled()
  await dialog.getByRole('checkbox').click()
  await expectAccessible(page)
  await backend.fail('/energy/collector/open', { drop: true })
  await button(dialog, '确认冻结并参与').click()
  await expect(app.top.getByText('已可申请退出')).toBeVisible()
  await expect(rowOf(app.top, '当前封存算力')).toContainText('1,000')
  expect(await compute()).toMatchObject({ available: '2000.5', frozen: '1000' })

  await button(app.top, '晋级收藏家').click()
  await openDialog('高级收藏家', '晋级此等级')
  await expect(dialog).toContainText('还需冻结 2,000.5 算力')
  await dialog.getByRole('checkbox').click()
  await button(dialog, '确认补差并晋级').click()
  await expect(app.top.getByText(/^44天 23时/)).toBeVisible()
  await expect(button(app.top, '最低冻结期内暂不可退出')).toBeDisabled()

  await backend.stepTime(45 * DAY_MS)
  await page.reload()
  await button(app.top, '取回封存算力').click()
  await button(app.dialog, '确定').click()
  await expect(app.top.getByText('退出已申请 · 算力解冻中')).toBeVisible()
  await backend.stepTime(DAY_MS)
  await button(app.top, '刷新到账状态').click()
  await expect(button(app.top, '重新参与收藏家')).toBeVisible()
  expect(await compute()).toMatchObject({ available: '3000.5', frozen: '0' })
})
