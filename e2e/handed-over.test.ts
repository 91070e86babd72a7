// What one page hands to the next is for that visit alone.
import { button, orderCard, phoneField, tap } from './support/recharge'
import { expect, test } from './support/test'

const CENTRE = '/pages/recharge/index'
const EXPIRED_ELECTRICITY = 610086
const ACCOUNT = '0319002288461057'
const IDENTITY_DIGITS = '08152X'

test('an order is repeated in the form that it has opened, and in no other', async ({ app, page }) => {
  const account = app.top.getByRole('textbox', { name: '充值户号' })
  const stored = () =>
    page.evaluate(() => JSON.stringify([localStorage, sessionStorage, history.state].map(part => ({ ...part }))))
  let arrive = () => {}
  const arrival = new Promise<void>(resolve => (arrive = resolve))
  await page.route(/\/assets\/recharge-/, route => arrival.then(() => route.continue()))

  await app.signIn()
  await app.open('/pages/recharge/order-list?type=1')
  await tap(orderCard(app.top, EXPIRED_ELECTRICITY), '再次充值')
  await expect(app.frame).toBeVisible()
  expect(await stored()).not.toContain(IDENTITY_DIGITS)
  await page.goBack()
  await page.goForward()
  await expect(app.frame).toBeVisible()
  arrive()
  await expect(account).toHaveValue(ACCOUNT)
  await expect(app.top.getByLabel('户主校验码')).toHaveValue(IDENTITY_DIGITS)

  await page.goBack()
  await app.go(`${CENTRE}?type=1`)
  await expect(account).toHaveValue('')
})

test('a number from the history gives way to what is typed over it', async ({ app }) => {
  await app.signIn()
  await app.open(CENTRE)
  await tap(app.top, /历史号码/)
  await tap(app.top, /13800006021/)
  await expect(phoneField(app.top)).toHaveValue('13800006021')
  await phoneField(app.top).fill('13900139000')
  await app.top.getByRole('tab', { name: '电费充值' }).click()
  await app.top.getByRole('tab', { name: '话费充值' }).click()
  await expect(phoneField(app.top)).not.toHaveValue('13800006021')
  await app.go(CENTRE)
  await expect(phoneField(app.top)).toHaveValue('')
})

test('a link to a card is not answered with the one that was looked at before', async ({ app }) => {
  const CONFIRM = '/pages/active/privilege/confirm?skuId='
  await app.signIn()
  await app.open('/pages/active/privilege/index')
  await tap(app.top, /^星澜视频/)
  await button(app.top, '提取卡密').first().click()
  await expect(app.top).toContainText('会员周卡')
  await app.open(`${CONFIRM}402003`)
  await expect(app.top).toContainText('橙子影视 会员季卡')
})
