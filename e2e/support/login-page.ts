import type { Locator } from '@playwright/test'

/** On the login page, as member 10001. */
export async function signInByPassword(top: Locator) {
  await top.getByLabel('手机号', { exact: true }).fill('13800138000')
  await top.getByLabel('密码', { exact: true }).fill('voltara123')
  await top.getByRole('checkbox').check()
  await top.getByRole('button', { name: '登录', exact: true }).click()
}
