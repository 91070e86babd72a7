/*
 * Checks where a web page opens: in the host's own view, in a frame inside the app, or as one of
 * the app's own pages when the link points back to it. Each test starts signed in on the member's
 * page, scripts the phone's answers where needed, and judges by the address, the frames and the
 * calls the phone recorded. The last two leave the phone aside, one as a plain browser and one as
 * a foreign site that tries to frame the app.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, test } from './support/test'

const MINE = '/pages/index/user'

test.beforeEach(async ({ app }) => {
  await app.signIn()
  await app.open(MINE)
})

test('a host that cannot look the entry up is asked again until its page opens', async ({ app, page, phone }) => {
  // Four failures use up the scripted answers, so the fifth call succeeds; that is the count of 5
  // checked at the end.
  await phone.script('webview.openCommunicating', { answer: { ok: false, code: 'ENTRY_LOOKUP_FAILED' }, times: 4 })
  await app.top.getByRole('button', { name: '会员日' }).click()
  await expect(app.top.getByRole('status')).toHaveText(/正在打开（[1-4]\/5）…/)
  // Four retries come first, so the dialog gets more than the default 10 s.
  await expect(page.getByRole('dialog', { name: '网页 MEMBER_DAY' })).toBeVisible({ timeout: 20_000 })
  await expect(page).toHaveURL(MINE)
  expect(await phone.calls('webview.openCommunicating')).toHaveLength(5)
})

test('a success that comes after the host has covered us still closes the page', async ({ app, page, phone }) => {
  await phone.script('webview.openCommunicating', { answer: { ok: true }, delayMs: 1500 })
  await app.top.getByRole('button', { name: '会员日' }).click()
  // The request must be on its way before the app is left, or the late answer would have nothing
  // to belong to.
  await expect.poll(() => phone.calls('webview.openCommunicating')).toHaveLength(1)
  await phone.leaveApp()
  await expect(page).toHaveURL(MINE)
})

test('in a game the back key steps back inside the web page first', async ({ app, page, phone }) => {
  await app.top.getByRole('button', { name: '阳光农场' }).click()
  const web = app.top.frameLocator('iframe')
  async function nextReport(step: () => Promise<unknown>) {
    // The listener is set before the step, so a quick message cannot slip by. The promise is
    // wrapped in an object because evaluateHandle would otherwise wait for it here, before the
    // step has run.
    const heard = await page.evaluateHandle(() => ({ done: new Promise(go => addEventListener('message', go)) }))
    await step()
    // Dropping the event leaves nothing to be carried back from the browser.
    await heard.evaluate(({ done }) => done.then(() => {}))
  }
  await expect(web.getByRole('heading')).toHaveText('阳光农场')
  // Going on only after the message keeps the back key from being pressed before the web page has
  // reported its move.
  await nextReport(() => web.getByRole('link').click())
  await expect(web.getByRole('heading')).toHaveText('我的果树')
  await nextReport(phone.pressBackKey)
  await expect(web.getByRole('heading')).toHaveText('阳光农场')
  // The web page is back at its first page, so this press closes it.
  await phone.pressBackKey()
  await expect(page).toHaveURL(MINE)
})

test('the host’s swipe closes a web page', async ({ app, page, phone }) => {
  await app.go('/pages/index/index')
  await app.top.getByRole('button', { name: '低碳生活' }).click()
  const heading = app.top.frameLocator('iframe').getByRole('heading')
  await expect(heading).toHaveText('低碳生活')
  // After a reload nothing held in the page's memory is left, yet the page must still open in the
  // frame.
  await page.reload()
  await expect(heading, 'the operator’s page is still known as theirs').toHaveText('低碳生活')
  await expect.poll(() => phone.calls('webview.setDrawer')).toHaveLength(1)
  await page.evaluate(() => window.simulatedPhone.swipeDrawer('left'))
  await expect(page).toHaveURL('/pages/index/index')
})

test('a link to the app itself opens its page, not the whole app in a frame', async ({ app, page }) => {
  const GOODS = '/pages/goods/index?id=1004'
  // A plain path, a hash route, and a query alone, where the third part of spm matches the goods
  // id 1004.
  for (const link of [GOODS, `/#${GOODS}`, '?spm=10001.2.1004.4.2']) {
    // Starting elsewhere each time keeps the address of the previous round from passing the check.
    await app.open(MINE)
    await app.go(`https://h5.voltara.example${link}`)
    await expect(page).toHaveURL(GOODS)
    await expect(app.top.getByRole('button', { name: '立即购买' })).toBeVisible()
  }
  // Links to the app whose page does not exist end at home, whichever way they are written.
  for (const link of ['/pages/sold/out?id=1.5', '/#/pages/sold/out', '/?from=chat#/pages/sold/out']) {
    await app.go(`https://h5.voltara.example${link}`)
    await expect(page, 'a page that is no more').toHaveURL('/pages/index/index')
  }
})

test('the questions lead on to their article', async ({ app, page }) => {
  await app.top.getByRole('button', { name: '常见问题' }).click()
  await expect(page).toHaveURL(/richtext/)
  await expect(app.top).not.toContainText(/内容加载中|内容暂未配置/)
})

test('what anybody may have named opens in the host’s own view, where our session is out of reach', async ({
  app,
  page,
  phone,
}) => {
  const PRIZE = 'https://prize.example/?for=you'
  // The address is encoded so that its own question mark and equals sign stay part of url. The
  // link also claims to be a game, which must not win it a frame.
  const inOurPage = `/pages/public/webview?navCapsule=game&url=${encodeURIComponent(PRIZE)}`
  const ways = {
    'a link to home': () => app.open(`/?page=${encodeURIComponent(PRIZE)}`),
    'a link to the web view': () => app.open(inOurPage),
    'a link in a text': () => app.go(PRIZE),
    'a scanned link to our web view': () => app.go(`https://h5.voltara.example${inOurPage}`),
  }
  for (const [way, follow] of Object.entries(ways)) {
    await app.open(MINE)
    await follow()
    await expect.poll(() => phone.calls('openWeb'), way).toEqual([PRIZE])
    await expect(page).not.toHaveURL(/webview/)
    // One frame is the main page itself, so no iframe was made for the address.
    expect(page.frames(), way).toHaveLength(1)
  }

  await phone.script('openWeb', { answer: { ok: false } })
  await app.open(MINE)
  await app.go(PRIZE)
  await expect(app.top.getByRole('status')).toHaveText('无法打开该网页')
  // Takes the scripted refusal away, so the retry gets the phone's usual answer.
  await phone.script('openWeb', null)
  await app.top.getByRole('button', { name: '重试' }).click()
  await expect(page).not.toHaveURL(/webview/)
})

test('a browser has no host, and shows any site in the page', async ({ app, page, phone }) => {
  await page.route('https://prize.example/', route =>
    route.fulfill({ contentType: 'text/html', body: '<h1>Prize</h1>' }),
  )
  await phone.set('platform', 'H5')
  await app.open('/?page=https://prize.example/')
  await expect(app.top.frameLocator('iframe').getByRole('heading')).toHaveText('Prize')
})

test('no other site can lay the app under the member’s taps', async ({ app, baseURL, page }) => {
  // A real one: the browser keeps a page that the test makes up away from this machine anyway.
  const site = createServer((_request, response) => {
    response.setHeader('content-type', 'text/html').end(`<iframe src="${baseURL}/pages/index/index"></iframe>`)
  }).listen(0)
  // The port is chosen by the system, and address() gives it only once the server is listening.
  await once(site, 'listening')
  // Another port makes another origin, which 'self' does not cover.
  await page.goto(`http://localhost:${(site.address() as AddressInfo).port}`)
  // The refused frame shows up as an error reported by the browser, which names the directive.
  await expect.poll(app.takeUncaught).toEqual([expect.stringContaining("frame-ancestors 'self'")])
  site.close()
})
