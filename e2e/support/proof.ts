import type { Locator, Page } from '@playwright/test'

/** Gives the proof card on the uppermost page another picture from the album. */
export async function replaceProof(page: Page, top: Locator) {
  await top.getByRole('button', { name: '修改截图' }).click()
  for (const name of [/相册/, '苹果', '完成']) await page.getByRole('button', { name, exact: true }).click()
}
