// Every route on the narrowest phone. With SCREENS=<folder> it leaves a picture of each, at the usual width.
import type { Locator, Page } from '@playwright/test'
import { pageManifest } from '../src/tamsel/router/page-manifest'
import { expectAccessible } from './support/accessible'
import { watchRequests } from './support/requests'
import { expect, test } from './support/test'
import { addressOf, visitAsMember } from './support/ways-in'

const SCREENS = process.env.SCREENS
const QUIET_MS = 400
const GARBAGE = /undefined|NaN|\bnull\b|\[object |Invalid Date/

/** They send a member elsewhere. */
const NOT_FOR_MEMBERS = ['/pages/index/login', '/pages/update/index', '/pages/public/faq']

test.use({ viewport: { width: 320, height: 640 } })

async function expectSound(page: Page, top: Locator) {
  const declinePosition = page.getByRole('alertdialog').getByRole('button', { name: '暂不使用' })
  if (await declinePosition.isVisible()) await declinePosition.click()

  await expect(top.locator('.v-bone:visible:not(aside *)')).toHaveCount(0)
  await expect(top.getByText(/\S{2}/).or(top.locator('iframe')).first()).toBeAttached()
  await expect(top).not.toContainText(GARBAGE)
  expect(await top.locator('.page-scroll').evaluate(box => box.scrollWidth - box.clientWidth)).toBeLessThanOrEqual(1)
  await expectAccessible(page)
}

/** Runs in the page: keeps what the first page's bar said while its code was on the way, and right afterwards. */
function watchFirstBar() {
  const said: string[] = []
  Object.assign(window, { firstBar: said })
  const observer = new MutationObserver(() => {
    const top = document.querySelector('.page')
    if (!top) return
    const isFrame = !!top.querySelector('[aria-label="正在打开页面"]')
    if (isFrame === said.length > 0) return
    said.push(top.querySelector('header')?.textContent ?? '')
    if (!isFrame) observer.disconnect()
  })
  observer.observe(document, { childList: true, subtree: true })
}

for (const path of Object.keys(pageManifest)) {
  test(`${path} is sound for a guest and for a member`, async ({ app, backend, page }) => {
    const requests = watchRequests(page)

    await test.step('guest', async () => {
      await page.addInitScript(watchFirstBar)
      await app.open(addressOf(path))
      await requests.atRest(QUIET_MS)
      await expectSound(page, app.top)
      const [frame = '', first] = await page.evaluate(() => (window as unknown as { firstBar: string[] }).firstBar)
      expect(first ?? '', 'the bar keeps its title as the page arrives').toContain(frame)
    })

    await test.step('member', async () => {
      await page.goto('/__sandbox/blank')
      await page.evaluate(() => localStorage.clear())
      await app.signIn()
      await visitAsMember({ app, backend, page }, path)
      await requests.atRest(QUIET_MS)
      if (!NOT_FOR_MEMBERS.includes(path)) await expect(page).toHaveURL(({ pathname }) => pathname === path)
      if (path !== '/pages/public/error') await expect(app.top.getByRole('button', { name: '重新加载' })).toHaveCount(0)
      await expectSound(page, app.top)
    })

    expect(requests.faults).toEqual([])
    if (!SCREENS) return
    await page.setViewportSize({ width: 390, height: 844 })
    await page.waitForTimeout(QUIET_MS)
    await page.screenshot({ path: `${SCREENS}/${path.slice('/pages/'.length).replaceAll('/', '_')}.png` })
  })
}
