import type { Page } from '@playwright/test'

/** Fingers go down at the first places, move on to the next ones, and lift at the last. The browser may scroll with them. */
export async function touch(page: Page, ...moments: { x: number; y: number }[][]) {
  const session = await page.context().newCDPSession(page)
  for (const [index, touchPoints] of moments.entries())
    await session.send('Input.dispatchTouchEvent', { type: index === 0 ? 'touchStart' : 'touchMove', touchPoints })
  await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await session.detach()
}
