import type { Locator, Page } from '@playwright/test'

/** The cashier as a user handles it. `top` is the uppermost page. */
export function cashierOn(page: Page, top: Locator) {
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
  const method = (name: RegExp) => top.getByRole('radio', { name })
  const tap = (name: string | RegExp) => button(name).click()

  return {
    amount: top.getByRole('region', { name: '应付金额' }),
    button,
    method,
    tap,
    choose: (name: RegExp) => method(name).click(),

    async payFromWallet() {
      await tap('立即支付')
      await page.getByRole('alertdialog').filter({ hasText: '确定要支付吗?' }).getByRole('button').last().click()
    },

    /** Uploads a picture from the album and sends it with this button. */
    async sendProof(buttonName = '我已付款，提交审核') {
      for (const name of ['添加图片', /相册/, '苹果', '完成', buttonName, '确认已露出']) await tap(name)
    },
  }
}
