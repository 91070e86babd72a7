import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { pickFromGallery } from './support/gallery'
import { holdUploads } from './support/requests'
import { expect, test } from './support/test'

const CREATE = '/trade/brokerage-withdraw/create'

const button = (within: Locator, name: string | RegExp) => within.getByRole('button', { name }).first()
const tab = (within: Locator, name: string) => within.getByRole('tab', { name })

async function chooseMethod(top: Locator, name: string) {
  await button(top, '提现至').click()
  await top.getByRole('radio', { name }).click()
  await button(top, '确定').click()
  await expect(top.getByRole('dialog')).toHaveCount(0)
}

test('a distributor withdraws all commission into the wallet', async ({ app, backend, page }) => {
  await app.signIn()
  await backend.control('commission', { price: 1610 })
  await app.open('/pages/index/user')
  await button(app.top, '分销中心').click()
  await expect(app.top.getByRole('definition')).toHaveText(['***', '***', '***'])
  await button(app.top, '显示金额').click()
  await expect(app.top.getByRole('definition').first()).toHaveText('16.10')
  const feed = app.top.getByRole('log')
  await expect(feed).toContainText('一级佣金 12.80 元')
  await feed.evaluate(box => box.scrollTo(0, box.scrollHeight))
  await expect(feed).toContainText('没有更多了')
  await expectAccessible(page)

  await button(app.top, '佣金明细').click()
  await expect(page).toHaveURL('/pages/commission/wallet')
  await button(app.top, /^提现$/).click()
  const amount = app.top.getByLabel('提现金额', { exact: true })
  await amount.fill('1')
  await chooseMethod(app.top, '钱包余额')
  await expect(amount).toHaveValue('')
  await amount.fill('16.11')
  await expectAccessible(page)
  await button(app.top, '确认提现').click()
  await expect(app.toast).toHaveText('请输入正确的提现金额')
  await expect(amount).toHaveAccessibleDescription('请输入正确的提现金额')
  await amount.fill('16.10')
  await button(app.top, '确认提现').click()
  await expect(app.dialog).toContainText('操作成功')
  await button(app.dialog, '查看记录').click()

  await expect(tab(app.top, '提现')).toHaveAttribute('aria-selected', 'true')
  await expect(app.top.getByRole('listitem').first()).toContainText(/钱包余额\s*16\.10.*提现成功/)
  expect(await backend.control('assets')).toMatchObject({ balance: 128640 + 1610 })
  await expectAccessible(page)
})

test('each method on offer asks for its own details', async ({ app, backend, page }) => {
  async function submit() {
    await app.top.getByLabel('提现金额', { exact: true }).fill('20')
    await button(app.top, '确认提现').click()
    await button(app.dialog, '继续提现').click()
    await expect(button(app.top, '提现至')).toContainText('请选择提现方式')
    return (await backend.calls(CREATE)).at(-1)?.body
  }
  await app.signIn()
  await backend.fail('/trade/config/get', { answer: { code: 0, data: { brokerageWithdrawTypes: [2, 4] } } })
  await app.open('/pages/commission/withdraw')

  await chooseMethod(app.top, '银行卡转账')
  await app.top.getByLabel('提现账号').fill('6222000011112222')
  await app.top.getByLabel('收款真名').fill('林知夏')
  await button(app.top, '请选择银行').click()
  await app.top.getByRole('radio', { name: '海晏银行' }).click()
  expect(await submit()).toEqual({
    type: '2',
    price: 2000,
    userAccount: '6222000011112222',
    userName: '林知夏',
    bankName: '4',
  })

  await button(app.top, '提现至').click()
  await expect(app.top.getByRole('radio', { name: '银行卡转账' })).toBeChecked()
  await expect(app.top.getByRole('radio', { name: '钱包余额' })).toBeDisabled()
  await button(app.top, '关闭').click()
  await chooseMethod(app.top, '支付宝收款码')
  await button(app.top, '添加图片').click()
  await pickFromGallery(page, '相机')
  await expect(button(app.top, /删除.*图片 1/)).toBeVisible()
  expect(await submit()).toEqual({ type: '4', price: 2000, qrCodeUrl: expect.stringMatching(/^https:/) })
})

test('no commission goes to a collection code that is being replaced', async ({ app, backend, page }) => {
  await app.signIn()
  await app.open('/pages/commission/withdraw')
  await chooseMethod(app.top, '微信收款码')
  await app.top.getByLabel('提现金额', { exact: true }).fill('20')
  await button(app.top, '添加图片').click()
  await pickFromGallery(page, '苹果')

  await button(app.top, '更换').click()
  const release = await holdUploads(page)
  await pickFromGallery(page, '花束')
  await button(app.top, '确认提现').click()
  await expect(app.toast).toHaveText('图片上传中，请稍候')
  await expect(app.top.getByRole('progressbar', { name: '上传中' })).toBeVisible()
  release()
  await expect(button(app.top, '更换')).toBeVisible()
  await button(app.top, '确认提现').click()
  await expect(app.dialog).toContainText('操作成功')
  const latest = (await backend.calls('/infra/file/create')).at(-1)?.body as { url: string }
  expect(await backend.calls(CREATE)).toMatchObject([{ body: { qrCodeUrl: latest.url } }])
})

test('commission moves to the balance, and WeChat change is accepted in WeChat', async ({
  app,
  backend,
  page,
  phone,
}) => {
  await app.signIn()
  const { accessToken } = await backend.openSession()
  await page.request.post(`/__hosts/api.voltara.example/app-api${CREATE}`, {
    headers: { authorization: `Bearer ${accessToken}` },
    data: { type: '5', price: 1880, userAccount: '32-lin', userName: '林知夏', transferChannelCode: 'wx_app' },
  })
  await app.open('/pages/commission/wallet')
  const calendar = app.top.getByRole('dialog', { name: '选择日期' })
  await button(app.top, '日期').click()
  for (const name of ['上个月', '月1日', '确定']) await button(calendar, name).click()
  await button(app.top, '转余额').click()
  await app.top.getByPlaceholder('请输入金额').fill('0')
  await button(app.top, '确定').click()
  await expect(app.toast).toHaveText('请输入正确的金额')
  await app.top.getByPlaceholder('请输入金额').fill('16.1')
  await button(app.top, '确定').click()
  await button(app.dialog, '确定').click()
  await expect(app.top.getByRole('listitem').first()).toContainText(/钱包余额\s*16\.10/)

  const change = app.top.getByRole('listitem').filter({ hasText: '18.80' })
  const wechat = page.getByRole('dialog', { name: '微信收款' })
  await phone.script('requestMerchantTransfer', { silent: true, times: 1 })
  await button(change, '确认收款').click()
  await expect.poll(() => phone.calls('requestMerchantTransfer')).toHaveLength(1)
  await phone.leaveAndReturn()
  await expect(async () => {
    await button(change, '确认收款').click({ timeout: 500 })
    await expect(wechat).toBeVisible({ timeout: 500 })
  }).toPass()
  await button(wechat, '取消').click()
  await expect(app.toast).toHaveText('已取消收款')
  await button(change, '确认收款').click()
  await button(wechat, '收下').click()
  await expect(app.toast).toHaveText('确认收款成功')
  await expect(change).toContainText('提现成功')
})

for (const [memberId, way] of [
  [10002, '知道了'],
  [10003, '返回'],
  [10003, 'the back key'],
] as const) {
  test(`member ${memberId} is no distributor and is led back by ${way}`, async ({ app, page, phone }) => {
    await app.signIn(memberId)
    await app.open('/pages/index/user')
    await button(app.top, '分销中心').click()
    const notice = app.top.getByRole('dialog').filter({ hasText: '抱歉！您没有分销权限' })
    await expect(notice).toBeVisible()
    await page.mouse.click(10, 400)
    if (way === 'the back key') await phone.pressBackKey()
    else await button(notice, way).click()
    await expect(page).toHaveURL('/pages/index/user')
  })
}

test('goods name their commission and are shared without being opened', async ({ app, backend, page }) => {
  await app.signIn()
  await backend.fail('/trade/brokerage-record/get-product-brokerage-price', { status: 500 })
  await app.open('/pages/commission/goods')
  const rows = app.top.getByRole('listitem')
  await expect(rows).toHaveCount(8)
  await expect(rows.filter({ hasText: '预计佣金：计算中' })).toHaveCount(1)
  await expect(rows.filter({ hasText: /预计佣金：[\d.]+ ~ [\d.]+/ }).first()).toBeVisible()
  await expectAccessible(page)

  await button(rows.first(), '分享赚').click()
  await expect(app.top.getByRole('dialog')).toContainText('复制链接')
  await expect(page).toHaveURL('/pages/commission/goods')
})

test('the count of promoted orders stays whichever tab is open', async ({ app }) => {
  await app.signIn()
  await app.open('/pages/commission/order')
  await expect(app.top.getByRole('listitem').nth(2)).toContainText('已取消 ( 佣金 5.90 元 )')
  await tab(app.top, '待结算').click()
  await expect(app.top.getByRole('listitem')).toHaveCount(5)
  await expect(app.top.getByRole('region', { name: '累计推广订单' })).toContainText('12')
})

test('the team keeps level, search and sort together', async ({ app, backend, page }) => {
  const lastQuery = async () => (await backend.calls('/trade/brokerage-user/child-summary-page')).at(-1)?.query
  const rows = app.top.getByRole('listitem')
  await app.signIn()
  await app.open('/pages/commission/team')
  await expect(app.top.getByRole('region', { name: '推广人数' })).toContainText('20')
  await button(app.top, '金额排序').click()
  await expect(rows.first()).toContainText('44.46元')
  await button(app.top, '金额排序').click()
  await expect(rows.first()).toContainText('0.00元')
  await button(app.top, '团队排序').click()
  await expect(rows.first()).toContainText('周小满')
  await expectAccessible(page)

  await app.top.getByRole('searchbox').fill('白')
  await app.top.getByRole('searchbox').press('Enter')
  await expect(app.top).toContainText('暂无推广人数')
  await tab(app.top, '二级(9)').click()
  await expect(rows).toHaveCount(2)
  expect(await lastQuery()).toMatchObject({
    level: '2',
    nickname: '白',
    'sortingField.field': 'userCount',
    'sortingField.order': 'desc',
  })
})

test('only the commission ranking reloads on its current tab, and tells the own place', async ({
  app,
  backend,
  page,
}) => {
  const count = async (path: string) => (await backend.calls(`/trade/brokerage-user/${path}`)).length
  await app.signIn()
  await app.open('/pages/commission/promoter')
  await expect(app.top.getByRole('list', { name: '前三名' })).toContainText(/许多多\s*19人/)
  await tab(app.top, '周排行').click()
  await tab(app.top, '月排行').click()
  await expect(app.top.getByRole('list', { name: '前三名' })).toContainText(/许多多\s*64人/)
  expect(await count('rank-page-by-user-count')).toBe(2)
  await expectAccessible(page)

  await app.go('/pages/commission/commission-ranking')
  await expect(app.top).toContainText(/您目前的排名\s*5\s*名/)
  await button(app.top, '上拉加载更多').dispatchEvent('click')
  await expect(app.top.getByRole('listitem')).toHaveCount(14)
  expect(await count('get-rank-by-price')).toBe(1)
  await backend.fail('/trade/brokerage-user/get-rank-by-price', { status: 500 })
  await tab(app.top, '周排行').click()
  await expect.poll(() => count('get-rank-by-price')).toBe(2)
  await expect(app.top).toContainText(/您目前的排名\s*--\s*名/)
  await expectAccessible(page)
})

test('a ranking that did not arrive does not say that the member has no place', async ({ app, backend }) => {
  await app.signIn()
  await backend.fail('/trade/brokerage-user/rank-page-by-price', { status: 500 })
  await app.open('/pages/commission/commission-ranking')
  await expect(app.top).toContainText('重新加载')
  await expect(app.top).not.toContainText('暂无排名')
})

test('rules and counts that could not be read are unknown, not 0', async ({ app, backend }) => {
  await app.signIn()
  await backend.fail('/trade/config/get', { status: 500 })
  await app.open('/pages/commission/withdraw')
  await expect(app.top).toContainText(/最低提现金额 -- 元.*冻结期为 -- 天/)
  await button(app.top, /重试/).click()
  await expect(app.top).toContainText('最低提现金额 10.00 元')

  await backend.fail('/trade/brokerage-user/get-summary', { status: 500 })
  await app.go('/pages/commission/team')
  await expect(tab(app.top, '一级(--)')).toBeVisible()
})

test('a withdrawal whose answer is lost is looked up in the records, not offered again', async ({ app, backend }) => {
  async function expectLookedUp(row: RegExp) {
    await expect(app.dialog).toContainText('提现申请可能已经提交')
    await button(app.dialog, '查看记录').click()
    await expect(app.top.getByRole('listitem').first()).toContainText(row)
  }
  await app.signIn()
  await backend.fail(CREATE, { drop: true, times: 2 })
  await app.open('/pages/commission/withdraw')
  await chooseMethod(app.top, '钱包余额')
  await app.top.getByPlaceholder('请输入提现金额').fill('12.34')
  await button(app.top, '确认提现').click()
  await expectLookedUp(/钱包余额\s*12\.34/)

  await button(app.top, '转余额').click()
  await app.top.getByPlaceholder('请输入金额').fill('23.45')
  await button(app.top, '确定').click()
  await button(app.dialog, '确定').click()
  await expectLookedUp(/钱包余额\s*23\.45/)
  await button(app.top, '转余额').click()
  await expect(app.top.getByPlaceholder('请输入金额')).toHaveValue('')
})
