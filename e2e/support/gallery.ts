import type { Page } from '@playwright/test'

/** After a tap that asks for pictures: takes these from the simulated phone's gallery ("苹果", "花束", "蛋糕", …). */
export async function pickFromGallery(page: Page, ...photos: string[]) {
  await page.getByRole('button', { name: '从相册选择' }).click()
  const gallery = page.getByRole('dialog', { name: '相册' })
  for (const name of photos) await gallery.getByRole('button', { name }).click()
  await gallery.getByRole('button', { name: photos.length ? '完成' : '取消' }).click()
}
