import type { Locator } from '@playwright/test'

/** On the login page; as member 10001 without a mobile. */
export async function signInByPassword(top: Locator, mobile = '13800138000') {
  await top.getByLabel('手机号', { exact: true }).fill(mobile)
  await top.getByLabel('密码', { exact: true }).fill('voltara123')
  await top.getByRole('checkbox').check()
  await top.getByRole('button', { name: '登录', exact: true }).click()
}
