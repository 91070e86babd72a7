import type { Locator } from '@playwright/test'

/** Signs in (as member 10001, unless told otherwise) through the popup that lies over the page. */
export async function signInOver(top: Locator, mobile = '13800138000') {
  await top.getByRole('button', { name: '账号登录' }).click()
  const sheet = top.getByRole('dialog', { name: '账号登录' })
  await sheet.getByLabel('账号', { exact: true }).fill(mobile)
  await sheet.getByLabel('密码', { exact: true }).fill('voltara123')
  await sheet.getByRole('radio', { name: '我已阅读并同意' }).check()
  await sheet.getByRole('button', { name: '登录', exact: true }).click()
}
