// What holds across all areas: a member's amounts add up, and nothing of one member is left for the next.
import Big from 'big.js'
import { pageManifest } from '../src/tamsel/router/page-manifest'
import { cashierOn } from './support/cashier'
import { signInByPassword } from './support/login-page'
import { button } from './support/mall'
import { phoneField } from './support/recharge'
import { watchRequests } from './support/requests'
import { expect, test } from './support/test'
import { addressOf } from './support/ways-in'

interface Ledger {
  available: string
  rows: { id: number; name: string; amount: string }[]
}

test.beforeEach(({ app }) => app.signIn())

test('after a day in every area, wallet and compute equal their ledgers', async ({ app, backend, page }) => {
  test.slow()
  const { top } = app
  const cashier = cashierOn(page, top)
  const tap = (name: string | RegExp) => button(top, name).last().click()
  const ledger = (asset: string) => backend.control<Ledger>('ledger', { asset })
  const before = { balance: await ledger('balance'), compute: await ledger('compute') }

  await test.step('pays ￥50, a third of it in compute', async () => {
    const { id } = await backend.control<{ id: number }>('createPayOrder', { price: 5000, computeComboMaxRate: 33 })
    await app.open(`/pages/pay/index?id=${id}`)
    await cashier.choose(/^算力\+余额/)
    await expect(cashier.amount).toContainText('￥33.50')
    await cashier.payFromWallet()
    await expect(top.getByText('支付成功')).toBeVisible()
  })

  await test.step('cashes out ￥20', async () => {
    await app.go('/pages/user/wallet/withdraw')
    await top.getByLabel('提现金额').fill('20')
    await top.getByLabel('收款姓名').fill('林知夏')
    await top.getByLabel('支付宝账号').fill('lin@mail.example')
    await tap('确认提现')
    await expect(app.toast).toHaveText('提现申请已提交')
  })

  await test.step('tops up a phone for ￥47.50', async () => {
    await app.go('/pages/recharge/index')
    await phoneField(top).fill('13800138000')
    for (const name of ['50元，9.5折', '下一步', '知道了，立即支付', '直接充值', '提交订单']) await tap(name)
    await cashier.choose(/^余额支付/)
    await cashier.payFromWallet()
    await expect(page).not.toHaveURL(/\/pages\/pay\/index/)
  })

  await test.step('creates a picture for 12.5 compute', async () => {
    await app.go('/pages/ai-create/index?feature=image&prompt=雨后的石板路')
    await tap('立即生成')
    await tap('确认生成')
    await expect(app.toast).toHaveText('任务已提交')
  })

  await test.step('exchanges 50 compute', async () => {
    await app.go('/pages/user-extra/ai-token')
    await tap('确认兑换')
    await expect(app.toast).toHaveText('兑换成功')
  })

  const transferred = await test.step('transfers 200 compute, and pays the fee', async () => {
    await app.go('/pages/activity/compute-transfer?receiverUserId=10003')
    await top.getByLabel('传输算力输入').fill('200')
    await top.getByLabel('传输算力输入').blur()
    const total = top.getByRole('listitem').filter({ hasText: '本次合计支出' })
    await expect(total).toContainText(/20\d/)
    const debit = (await total.innerText()).replace(/[^\d.]/g, '')
    await tap('确认传输')
    await expect(app.toast).toHaveText('传输成功')
    return debit
  })

  for (const [asset, spent] of [
    ['balance', ['3350', '2000', '4750']],
    ['compute', ['16.5', '12.5', '50', transferred]],
  ] as const) {
    const { available, rows } = await ledger(asset)
    const added = rows.filter(({ id }) => !before[asset].rows.some(row => row.id === id)).reverse()
    expect(added.map(({ amount }) => amount)).toEqual(spent.map(amount => `-${amount}`))
    expect(available).toBe(spent.reduce((left, amount) => left.minus(amount), Big(before[asset].available)).toFixed())
  }

  await app.open('/pages/user/wallet/money')
  await expect(top.getByRole('listitem').nth(1)).toContainText(/余额提现\s*-20\.00/)
  await app.go('/pages/user/wallet/withdraw')
  await expect(top.getByRole('region', { name: '可提现余额（元）' })).toContainText('1185.40')
  await app.go('/pages/activity/compute-account')
  await expect(top).toContainText(
    Big('3601.125').minus(transferred).round(2, Big.roundDown).toNumber().toLocaleString('en'),
  )
})

/** Of member 10001 alone: mobile, address, contact, amounts, and a conversation. Others may see her name as an inviter's. */
const HERS = /13800138000|138\*{4}8000|云栖花园 6 号楼|zhixia_lin|LZX8000|1,?286\.40|3,?680\.1|125,973|产品是手冲茶壶/
/** A conversation's cache alone holds its task cards. It is read only for one that the backend lists for the member. */
const KEPT = /:chat:conversation-messages:/
/** Their queries name her, or they send a member elsewhere. */
const LEFT_OUT = /\/public\/(invite|register-success|faq)|\/index\/login|\/update\//

test('the next member finds nothing of the one before, on any page or in storage', async ({ app, backend, page }) => {
  test.setTimeout(300_000)
  const requests = watchRequests(page, { ignored: ['media', 'image'] })
  const addresses = Object.keys(pageManifest)
    .filter(path => !LEFT_OUT.test(path))
    .map(addressOf)

  /** Without a restart, so that whatever a module has kept in memory is still there. */
  async function pagesShowing(text: RegExp) {
    const showing: string[] = []
    for (const address of addresses) {
      await page.evaluate(address => window.workbench.reLaunch(address), address)
      await requests.atRest(100)
      const seen = await app.top.evaluate(top =>
        [top.textContent, ...[...top.querySelectorAll('input')].map(({ value }) => value)].join(' '),
      )
      if (text.test(seen)) showing.push(`${address}: ${seen.match(text)}`)
      // The app asks for the position, and the phone shows a web page of its own.
      for (const question of [button(app.dialog, '暂不使用'), button(page.locator('body'), '返回 Voltara')])
        if (await question.isVisible()) await question.click()
    }
    return showing
  }

  await backend.control('readAllNotices', { memberId: 10003 })
  await app.open()
  expect(await pagesShowing(HERS)).not.toEqual([])

  await app.go('/pages/public/setting')
  await button(app.top, '退出登录').click()
  await button(app.dialog, '确定').click()
  await expect(page).toHaveURL('/pages/index/user')
  await app.go('/pages/index/login')
  await signInByPassword(app.top, '13800000003')
  await expect(page).not.toHaveURL(/login/)

  expect(await pagesShowing(HERS)).toEqual([])
  const stored = await page.evaluate(() => Object.entries(localStorage))
  const keeping = stored.filter(([key, value]) => key.startsWith('voltara:') && !KEPT.test(key) && HERS.test(value))
  expect(keeping.map(([key]) => key)).toEqual([])
})
