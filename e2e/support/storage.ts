import type { Page } from '@playwright/test'

/** Storage belongs to an origin: before the app's first start, an empty page of that origin opens the way. */
export async function writeStorage(page: Page, key: string, value: unknown) {
  if (page.url() === 'about:blank') await page.goto('/__sandbox/blank')
  await page.evaluate(([key, json]) => localStorage.setItem(key, json), [key, JSON.stringify(value)] as const)
}

export const readStorage = (page: Page, key: string) =>
  page.evaluate(key => JSON.parse(localStorage.getItem(key) ?? 'null') as unknown, key)
