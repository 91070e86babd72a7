import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { button, card, tab } from './support/mall'
import { expect, test } from './support/test'

const CENTER = '/pages/activity/manager-center'
const ACCOUNT = '/pages/activity/compute-account'
const FACILITIES = '/pages/activity/compute-center'
const LOOKUP = '/member/user/exact-query'

const openService = (top: Locator, name: string) => top.getByRole('button', { name }).click()

/** It stands beside the host, which is on stage at first. */
async function tapRoom(top: Locator) {
  await expect(button(top, /^算力主机，/)).toBeVisible()
  await button(top, /^[上下]一个 算力机房/).click()
  await button(top, /^算力机房，/).click()
}

async function lookUp(scope: Locator, userId: string) {
  await scope.getByPlaceholder('用户ID输入').fill(userId)
  await button(scope, '核验用户ID').click()
}

test('a manager restocks and hands cards to a member, who receives them as electricity', async ({ app, page }) => {
  const { top, toast } = app
  await app.signIn()
  await app.open(ACCOUNT)
  await openService(top, '店长中心')
  const restock = top.getByPlaceholder('输入进货数量')
  await restock.fill('1.5')
  await button(top, '立即进货').click()
  await expect(toast).toHaveText('请输入正确的进货数量')
  await expect(restock).toBeFocused()
  await restock.fill('3')
  await expect(top.getByRole('alert')).toHaveCount(0)
  await expect(top.getByText('对公打款金额')).toContainText('¥ 599.7')
  await expectAccessible(page)
  await button(top, '立即进货').click()
  await expect(toast).toHaveText('进货申请已提交')
  await expect(top.getByRole('row').nth(1)).toContainText('100度电力卡3张')

  const dialog = top.getByRole('dialog', { name: '指定ID划拨' })
  await button(top, '指定ID划拨').click()
  await expect(dialog).toContainText('剩余库存 86')
  await button(dialog, '确认划拨').click()
  await expect(toast).toHaveText('请先核验接收用户')
  await expect(dialog.getByPlaceholder('用户ID输入')).toBeFocused()
  await lookUp(dialog, '10003')
  await expect(dialog).toContainText(/阿岚.*10003.*普通用户/)
  await button(dialog, '确认划拨').click()
  await expect(dialog.getByLabel('电力卡数量')).toHaveAccessibleDescription('请输入正确的电力卡张数')
  await expectAccessible(page)
  await dialog.getByLabel('电力卡数量').fill('2')
  await button(dialog, '确认划拨').click()
  await expect(toast).toHaveText('划拨成功')

  await tab(top, '划拨记录').click()
  await expect(top.getByRole('row').nth(1)).toContainText(/^10003支出\d+\.\d+ \d\d：\d\d：\d\d2张$/)
  await top.getByPlaceholder('请输入用户ID或昵称').fill('阿岚')
  await button(top, '搜索').click()
  await expect(top.getByRole('row')).toHaveCount(2)
  await button(top, '指定ID划拨').click()
  await expect(dialog).not.toContainText('阿岚')
  await button(dialog, '全部').click()
  await expect(dialog.getByLabel('电力卡数量')).toHaveValue('84')

  await app.signIn(10003)
  await app.open(ACCOUNT)
  await openService(top, '我的订单')
  await button(top, '待收货 1').click()
  await expectAccessible(page)
  await button(top, '确认收货').click()
  await expect(toast).toHaveText('收货成功')
  await expect(top.getByText('暂无订单')).toBeVisible()
  await tab(top, '已完成').click()
  await expect(card(top, '已完成')).toContainText('电力：200')

  await button(top, '返回').click()
  await expect(top.getByText(/^\s*电力\s*200\s*$/)).toBeVisible()
  await openService(top, '电力卡激活')
  await expect(card(top, '获得电力卡')).toContainText(/来源：店长划拨\s*\+2张\s*获得成功/)
  await expect(top.getByRole('listitem')).toHaveText(['累计获得 2张', '累计使用 2张'])
  await tab(top, '使用记录').click()
  await expect(card(top, '使用电力卡')).toContainText('-2张')
  await expectAccessible(page)

  await button(top, '返回').click()
  await tab(top, '智算中心').click()
  await tapRoom(top)
  await expect(toast).toHaveText('算力机房解锁成功')
})

test('cards count as received only once the backend says so, and then even if the list cannot be reloaded', async ({
  app,
  backend,
}) => {
  await app.signIn()
  await app.open('/pages/activity/orders')
  await backend.fail('/energy/power-card/user-order/receive', { answer: { code: 500, msg: '系统繁忙' } })
  await button(app.top, '确认收货').click()
  await expect(app.toast).toHaveText('系统繁忙')
  await expect(button(app.top, '待收货 1')).toBeVisible()

  await backend.fail('/energy/power-card/user-order/page', { status: 0, times: 9 })
  await button(app.top, '确认收货').click()
  await expect(button(app.top, '已完成 4')).toBeVisible()
  await expect(button(app.top, '确认收货')).toBeHidden()
})

test('without the picture host, the words that pictures carry can still be read', async ({ app, page }) => {
  await page.route(/__hosts\/.*\/static\//, route => route.abort())
  await app.signIn()
  await app.open(CENTER)
  await expect(app.top.getByRole('tab')).toHaveText(['进货记录', '划拨记录'])
  await app.open('/pages/activity/electricity-buy')
  await expect(app.top.getByText('立即购买')).toBeVisible()
})

test('a late answer about one member does not make them the receiver of cards meant for another', async ({
  app,
  backend,
  page,
}) => {
  await app.signIn()
  await app.open(CENTER)
  await button(app.top, '指定ID划拨').click()
  await backend.fail(LOOKUP, { delayMs: 1000 })
  const answered = page.waitForResponse(response => response.url().includes(LOOKUP))
  await lookUp(app.top, '10003')
  await app.top.getByPlaceholder('用户ID输入').fill('10005')
  await app.top.getByLabel('电力卡数量').fill('2')
  await (await answered).finished()
  await button(app.top, '确认划拨').click()
  await expect(app.toast).toHaveText('请先核验接收用户')
})

test('a member without electricity is led to the nearest managers, and verifies them', async ({
  app,
  backend,
  page,
  phone,
}) => {
  const { top } = app
  const sound = page.waitForRequest(/electricity\/battery\.mp3/)
  await app.signIn(10003)
  await app.open(FACILITIES)
  await tapRoom(top)
  await expect(top.getByRole('heading', { name: '电力不足' })).toBeVisible()
  await sound
  await top.getByRole('switch').click()
  await button(top, '立即购买电力卡').click()
  await expect(top.getByText('--元/张')).toBeVisible()
  await expect(top.getByRole('switch')).toHaveText('声音')
  await expectAccessible(page)
  await button(top, '返回').click()
  await expect(top.getByRole('switch')).toHaveText('静音')

  await button(top, '找店长购买').click()
  await button(app.dialog, '同意并继续').click()
  await page.getByRole('button', { name: '允许', exact: true }).click()
  await expect(top.getByText('已为您优先匹配最近店长')).toBeVisible()
  const rows = top.getByRole('list', { name: '附近店长' }).getByRole('button')
  await expect(rows.first()).toHaveText(/西湖电力站\s*0\.4km/)
  await expect(rows.last()).toContainText('30km')

  const sheet = top.getByRole('dialog', { name: '店长核验结果' })
  await backend.fail('/member/user-profile/store-manager/search', { status: 500 })
  await rows.filter({ hasText: '钱塘老李' }).click()
  await button(sheet, '重新加载').click()
  await expect(sheet).toContainText(/店长身份已验证.*微信--/)
  await expect(sheet.getByRole('button', { name: /^复制/ })).toHaveCount(2)
  await expectAccessible(page)
  await phone.pressBackKey()
  await rows.filter({ hasText: '萧山电卡铺' }).click()
  await expect(sheet).toContainText('该店长已下线或身份已失效')

  await phone.set('locationEnabled', false)
  await page.reload()
  await expect(top.getByText('系统定位服务已关闭，可前往设置开启')).toBeVisible()
  await expect(rows).toHaveCount(8)
  await button(top, '去设置').click()
  await expect.poll(() => phone.calls('openAppSettings')).toHaveLength(1)
})

test('a manager is verified by hand, and nobody is shown as verified before that', async ({ app, page }) => {
  const { top, toast } = app
  const ask = async (text: string) => {
    await top.getByRole('textbox').fill(text)
    await button(top, '查询验证').click()
  }
  await app.signIn(10003)
  await app.open('/pages/activity/manager-verify-result')
  await expect(top.getByText('未查询到有效店长')).toBeVisible()
  await expect(top.getByText('店长身份已验证')).toBeHidden()

  await app.open(FACILITIES)
  await button(top, 'Tav玩店长').click()
  await button(app.dialog, '暂不使用').click()
  await expect(top.getByText('暂无可用历史位置，请开启定位后重试')).toBeVisible()
  await button(top, '店长核验').click()
  await ask('0')
  await expect(toast).toHaveText('UID 只能输入正整数')
  await ask('10003')
  await expect(toast).toHaveText('未查询到有效店长')
  await tab(top, 'QQ').click()
  await expectAccessible(page)
  await ask(' 1571910400 ')
  await expect(top.getByRole('heading')).toContainText(['核验结果', '店长身份已验证', '西湖电力站'])
  await button(top, '复制QQ').click()
  await expect(toast).toHaveText('已复制')
})

test('a manager proposes a subordinate, who counts once accepted', async ({ app, backend, page }) => {
  const { top } = app
  const board = top.getByRole('dialog', { name: '1级店长列表' })
  await app.signIn()
  await app.open(CENTER)
  await expect(top.getByRole('listitem')).toContainText(['1级店长(共3人)', '2级店长(共4人)'])
  await button(top, '查看详情').first().click()
  await expect(board.getByRole('article')).toHaveCount(3)
  await expectAccessible(page)
  await button(board, '+ 添加').click()
  await expect(button(board, '确认添加')).toBeDisabled()
  await lookUp(board, '10003')
  await button(board, '确认添加').click()
  await expect(app.toast).toHaveText('添加申请已提交')
  expect(await backend.calls('/energy/store-manager/authorization/apply')).toMatchObject([
    { body: { granteeUserId: 10003, remark: '添加为2级店长' } },
  ])

  await backend.control('reviewManagerProposal', { memberId: 10003 })
  await page.reload()
  await button(top.getByRole('listitem').filter({ hasText: '1级店长(共4人)' }), '查看详情').click()
  await expect(card(board, '阿岚')).toContainText('已生效')

  await app.signIn(10005)
  await app.open(CENTER)
  await expect(top.getByRole('listitem')).toContainText(['2级店长(共2人)'])
  await expect(button(top, '立即进货')).toBeHidden()
})

test('a member without a manager record reads how to apply', async ({ app, backend, page }) => {
  const { top } = app
  await app.signIn(10002)
  await app.open(ACCOUNT)
  await openService(top, '店长中心')
  await expect(top.getByRole('heading')).toContainText(['申请店长', '对公打款信息'])
  await expect(top.getByText('9900 1202 6000 0168 036')).toBeVisible()
  await expectAccessible(page)

  await backend.fail('/energy/store-manager/application/info', { answer: { code: 0, data: {} } })
  await page.reload()
  await expect(top.getByRole('button', { name: '商务合作' })).toHaveText(/暂无二维码\s*商务合作信息暂未配置/)
  await expect(top.getByText('暂未配置', { exact: true })).toHaveCount(3)
})
