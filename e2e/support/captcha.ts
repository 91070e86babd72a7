import { expect, type Page } from '@playwright/test'
import type { backendControls } from '../../sandbox/backend/core/client'
import { touch } from './touch'

/** Drags the open captcha's piece with a finger: into the gap, or `missBy` beside it on the width of 310. */
export async function dragCaptcha(page: Page, backend: ReturnType<typeof backendControls>, missBy = 0) {
  const dialog = page.getByRole('dialog', { name: '安全验证' })
  const slider = dialog.getByRole('slider')
  await expect(slider).toBeEnabled()
  const [picture, button] = [await dialog.getByAltText('带缺口的拼图').boundingBox(), await slider.boundingBox()]
  if (!picture || !button) throw new Error('The captcha is not drawn')

  const distance = (((await backend.control<number>('captchaGap')) + missBy) * picture.width) / 310
  await touch(page, ...[0, 0.5, 1].map(part => [{ x: button.x + 20 + distance * part, y: button.y + 20 }]))
}
