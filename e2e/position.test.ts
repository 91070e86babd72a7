import type { Page } from '@playwright/test'
import { expect, test } from './support/test'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

async function locateAt(page: Page, msAfterStart: number) {
  await page.clock.setSystemTime(Date.now() + msAfterStart)
  await page.getByRole('button', { name: 'locate' }).click()
}

test('a refusal keeps the app from asking for seven days', async ({ page, app, phone }) => {
  await app.open('/workbench/host')
  await locateAt(page, 0)
  await expect(app.dialog).toContainText('用于计算您与自提门店的距离并按距离展示。')
  await app.dialog.getByRole('button', { name: '暂不使用' }).click()
  await expect(app.top.getByRole('log')).toContainText('cancelled')

  await app.reload()
  await locateAt(page, 7 * DAY - 10 * MINUTE)
  await expect(app.top.getByRole('log')).toContainText('cancelled')
  await expect(app.dialog).toBeHidden()
  expect([...(await phone.calls('requestPermissions')), ...(await phone.calls('getLocation'))]).toEqual([])

  await locateAt(page, 7 * DAY + MINUTE)
  await expect(app.dialog).toContainText('使用位置信息')
})

test('a position serves for thirty minutes, coarsely', async ({ page, app, phone }) => {
  const outcome = app.top.getByRole('log')
  await app.open('/workbench/host')
  await locateAt(page, 0)
  await app.dialog.getByRole('button', { name: '同意并继续' }).click()
  await page.getByRole('button', { name: '允许' }).click()
  await expect(outcome).toContainText(/"located","precision":"precise".*"latitude":30\.274\d{3}/)

  await locateAt(page, 28 * MINUTE)
  await expect(outcome).toContainText(/"cached".*"latitude":30\.274,/)
  expect(await phone.calls('getLocation')).toHaveLength(1)

  await locateAt(page, 31 * MINUTE)
  await expect(outcome).toContainText('"status":"located"')
  expect(await phone.calls('getLocation')).toHaveLength(2)
})

test('a plain browser gives its own position', async ({ page, context, app, phone }) => {
  await phone.set('plainBrowser', true)
  await context.grantPermissions(['geolocation'])
  await context.setGeolocation({ latitude: 39.915, longitude: 116.404, accuracy: 20 })
  await app.open('/workbench/host')
  await page.getByRole('button', { name: 'locate' }).click()
  await expect(app.top.getByRole('log')).toContainText(/"latitude":39\.9164\d+,"longitude":116\.4102/)
})
