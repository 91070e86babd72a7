import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

test('count-downs follow the clock and stop at zero', async ({ page, app }) => {
  await page.clock.setFixedTime('2026-03-02T08:00:00Z')
  await app.open('/workbench/offers')
  await expect(app.top.getByRole('timer')).toHaveText([/倒计时\s*01天\s*02时\s*02分\s*05秒/, /26:\s*02:\s*05/])
  await page.clock.setFixedTime('2026-03-04T08:00:00Z')
  await expect(app.top.getByRole('timer').last()).toHaveText(/00:\s*00:\s*00/)
})

test('point cards grow page by page and open their goods', async ({ page, app }) => {
  await app.open('/workbench/offers')
  await app.top.getByRole('button', { name: 'more than 2' }).click()
  const cards = app.top.getByRole('button', { name: /积分/ })
  await expect(cards).toHaveCount(4)
  await expectAccessible(page)
  await cards.first().click()
  await expect(page).toHaveURL(/\/pages\/goods\/point\?id=\d+$/)
})

test('the discount list names each activity and the sum', async ({ app }) => {
  await app.open('/workbench/offers')
  await app.top.getByRole('button', { name: 'discounts' }).click()
  const list = app.top.getByRole('dialog', { name: '活动优惠' })
  await expect(list.getByRole('listitem')).toHaveText([
    /限时折扣.*-￥20\.00/,
    /年终满减.*-￥30\.00/,
    /共优惠\s*-￥50\.00/,
  ])
  await list.getByRole('button', { name: '确定' }).click()
  await expect(list).toBeHidden()
})
