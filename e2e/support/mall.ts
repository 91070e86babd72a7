import { expect, type Locator } from '@playwright/test'

export const button = (scope: Locator, name: string | RegExp) => scope.getByRole('button', { name, exact: true })
export const card = (top: Locator, hasText: string) => top.getByRole('article').filter({ hasText })
export const tab = (top: Locator, name: string | RegExp) => top.getByRole('tab', { name })
export const skuPicker = (top: Locator) => top.getByRole('dialog', { name: '选择规格' })

/** For the pickers that preselect nothing: the first value of each property that is to be had. */
export async function pickFirstSku(top: Locator) {
  await expect(skuPicker(top)).toBeVisible()
  for (const property of await skuPicker(top)
    .getByRole('group')
    .filter({ has: top.page().locator('legend') })
    .all())
    await property.getByRole('button', { disabled: false }).first().click()
}

export async function payFromWallet({ top, dialog }: { top: Locator; dialog: Locator }) {
  await top.getByRole('radio', { name: /^余额支付/ }).click()
  await button(top, '立即支付').click()
  await expect(dialog).toContainText('确定要支付吗?')
  await button(dialog, '确定').click()
  await expect(top.getByRole('heading', { name: '支付成功', exact: true })).toBeVisible()
}
