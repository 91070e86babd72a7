import type { Locator, Page } from '@playwright/test'
import type { appDriver } from './support/app'
import { expect, test } from './support/test'

/** A wait that the app answers with a frame for the page. */
const FELT_WAIT_MS = 300

const probe = (name: string) => `/workbench/stack?name=${name}`
const move = (page: Page, how: 'navigateTo' | 'redirectTo' | 'reLaunch' | 'switchTab', url: string) =>
  page.evaluate(([how, url]) => window.workbench[how](url), [how, url] as const)
const back = (page: Page, pages = 1) => page.evaluate(pages => window.workbench.navigateBack(pages), pages)

test('a covered page stays alive and hears its hooks, the background included', async ({ app, page, phone }) => {
  await app.open(probe('a+b%2520c'))
  await expect(app.top.getByRole('heading')).toHaveText('a+b%20c')
  await move(page, 'navigateTo', probe('second'))
  await page.goBack()
  await expect(app.top.getByRole('log')).toHaveText('load, show, ready, hide, show')
  await phone.leaveAndReturn()
  await expect(app.top.getByRole('log')).toHaveText('load, show, ready, hide, show, hide, show')
})

test('a page that comes while the user is in another app is shown on their return', async ({ app, page, phone }) => {
  await app.open(probe('first'))
  await phone.leaveApp()
  await move(page, 'navigateTo', probe('second'))
  await expect(app.top.getByRole('log')).toHaveText('load, ready')
  await phone.enterApp()
  await expect(app.top.getByRole('log')).toHaveText('load, ready, show')
})

test('a reload keeps the way back, and the only page gives way to home', async ({ app, page }) => {
  await app.open(probe('1'))
  for (const name of ['2', '3', '4']) await move(page, 'navigateTo', probe(name))
  await move(page, 'redirectTo', probe('5'))
  await page.reload()
  await expect(app.top.getByRole('heading')).toHaveText('5')
  await page.goBack()
  await expect(app.top.getByRole('heading')).toHaveText('3')
  await page.goForward()
  await expect(app.top.getByRole('heading')).toHaveText('5')
  await back(page, 9)
  await expect(app.top.getByRole('heading')).toHaveText('1')
  await back(page)
  await expect(page).toHaveURL('/pages/index/index')
})

test('a relaunch closes everything, and what lay ahead in the history is dead', async ({ app, page }) => {
  await app.open('/')
  await move(page, 'navigateTo', probe('old'))
  await move(page, 'reLaunch', probe('new'))
  await expect(page.locator('.page')).toHaveCount(1)
  await page.goForward()
  await expect(page).toHaveURL(probe('new'))
  await expect(app.top.getByRole('log')).toHaveText('load, show, ready')
})

test('only the upper ten pages stay in memory; a deeper one is rebuilt', async ({ app, page }) => {
  await app.open(probe('0'))
  for (let name = 1; name <= 12; name++) await move(page, 'navigateTo', probe(`${name}`))
  await expect(page.locator('.page')).toHaveCount(10)
  await back(page, 11)
  await expect(app.top.getByRole('heading')).toHaveText('1')
  await expect(app.top.getByRole('log')).toHaveText('load, show, ready')
})

test('moves that cannot be made reject, and a double tap opens one page', async ({ app, page }) => {
  await app.open(probe('first'))
  await expect(move(page, 'navigateTo', '/pages/index/cart')).rejects.toThrow('tab page')
  await expect(move(page, 'redirectTo', '/pages/nowhere')).rejects.toThrow('not found')
  await expect(move(page, 'switchTab', '/pages/goods/index')).rejects.toThrow('tab page')
  await page.evaluate(url => Promise.all([url, url].map(url => window.workbench.navigateTo(url))), probe('once'))
  await expect(page.locator('.page')).toHaveCount(2)
  await move(page, 'navigateTo', '/pages/login/index?from=x')
  await expect(page).toHaveURL('/pages/index/login?from=x')
})

test('the back key goes to the dialog, then to the popup, then to the page', async ({ app, page, phone }) => {
  await app.open(probe('below'))
  await move(page, 'navigateTo', `${probe('above')}&refuse=1`)
  await app.top.getByRole('button', { name: 'popup' }).click()
  await app.top.getByRole('button', { name: 'dialog' }).click()

  await phone.pressBackKey()
  await expect(app.dialog).toBeHidden()
  await expect(app.top.getByText('popup is open')).toBeVisible()
  await page.goBack()
  await expect(app.top.getByText('popup is open')).toBeHidden()
  await phone.pressBackKey()
  await back(page)

  await expect(app.top.getByRole('log')).toHaveText('load, show, ready, cancelled, backbutton, navigateBack')
  await expect(page).toHaveURL(/above/)
})

test('the back key leads from a linked page home, and only from there out of the app', async ({ app, page, phone }) => {
  await app.open(probe('linked'))
  await phone.pressBackKey()
  await expect(page).toHaveURL('/pages/index/index')
  expect(await phone.calls('quit')).toEqual([])
  await phone.pressBackKey()
  await expect.poll(() => phone.calls('quit')).toHaveLength(1)
})

test.describe('on the first entry of the history', () => {
  test.beforeEach(async ({ app }) => {
    await app.open(probe('only'))
    await app.top.getByRole('button', { name: 'popup' }).click()
  })
  const isBackCaught = (page: Page) => page.evaluate(() => history.state.isSpare === true)

  async function expectBackToLeave(page: Page) {
    await expect.poll(() => isBackCaught(page)).toBe(false)
    await page.goBack()
    await expect(page).toHaveURL('about:blank')
  }

  test('Back closes the dialog, then the popup, and only then leaves', async ({ app, page }) => {
    await app.top.getByRole('button', { name: 'dialog' }).click()
    await page.goBack()
    await expect(app.dialog).toBeHidden()
    await expect(app.top.getByText('popup is open')).toBeVisible()
    await page.goBack()
    await expect(app.top.getByText('popup is open')).toBeHidden()
    await expect(app.top.getByRole('log')).toHaveText('load, show, ready, cancelled')
    await expectBackToLeave(page)
  })

  test('a popup that was left open under another page still takes Back', async ({ app, page }) => {
    await move(page, 'navigateTo', probe('above'))
    await page.goBack()
    await expect(app.top.getByText('popup is open')).toBeVisible()
    await page.goBack()
    await expect(app.top.getByText('popup is open')).toBeHidden()
    await expectBackToLeave(page)
  })

  test('a popup that goes in any other way leaves no step behind', async ({ app, page, phone }) => {
    const ways = [
      phone.pressBackKey,
      () => page.reload(),
      () => move(page, 'redirectTo', probe('other')),
      () => move(page, 'reLaunch', probe('anew')),
    ]
    for (const close of ways) {
      await app.top.getByRole('button', { name: 'popup' }).click()
      await expect.poll(() => isBackCaught(page)).toBe(true)
      await close()
      await expect.poll(() => isBackCaught(page)).toBe(false)
    }
    await page.goForward()
    await expectBackToLeave(page)
  })
})

test('after a move the focus stands on the page that is shown', async ({ app, page }) => {
  const hasFocus = () => app.top.evaluate(top => top.contains(document.activeElement))
  await app.open(probe('first'))
  await move(page, 'navigateTo', probe('second'))
  expect(await hasFocus()).toBe(true)
  await page.goBack()
  await expect(app.top.getByRole('heading')).toHaveText('first')
  expect(await hasFocus()).toBe(true)
  await move(page, 'navigateTo', '/pages/index/search')
  await expect(app.top.getByRole('searchbox')).toBeFocused()
})

test('a double tap answers one dialog, and not the next', async ({ app, page }) => {
  const thrown: string[] = []
  page.on('console', line => line.text().includes('TypeError') && thrown.push(line.text()))
  const tapTwice = (button: HTMLElement) => [button.click(), button.click()]
  await app.open(probe('messages'))
  await app.top.getByRole('button', { name: 'dialog' }).evaluate(tapTwice)

  await app.dialog.getByRole('button', { name: '就这个' }).evaluate(tapTwice)
  await app.dialog.getByRole('button', { name: '取消' }).evaluate(async (button: HTMLElement) => {
    const { x, y } = button.getBoundingClientRect()
    button.click()
    await Promise.resolve()
    // The dialog has gone, and its backdrop is still fading under the finger.
    document.elementFromPoint(x, y)?.dispatchEvent(new Event('click'))
  })
  await expect(app.top.getByRole('log')).toHaveText('load, show, ready, named , cancelled')
  expect(thrown).toEqual([])
})

test('dialogs and sheets answer, and the loading mask stops a tap of the same turn', async ({ app, page }) => {
  await app.open(probe('messages'))
  await app.top.getByRole('button', { name: 'dialog' }).click()
  await app.dialog.getByRole('textbox').fill('林')
  await app.dialog.getByRole('button', { name: '就这个' }).click()
  for (const choice of ['乙', '取消']) {
    await app.top.getByRole('button', { name: 'sheet' }).click()
    await page.getByRole('dialog').getByRole('button', { name: choice }).click()
  }
  await app.top.getByRole('button', { name: 'load' }).evaluate((button: HTMLElement) => {
    button.click()
    button.click()
  })
  await expect(app.top.getByRole('log')).toHaveText(/ready, named 林, chose 1, showActionSheet:fail cancel, tapped$/)
})

test('pulling down refreshes until it is stopped, and the end of the page is reported', async ({ app }) => {
  await app.open(probe('scroll'))
  await app.pullDown()
  await expect(app.top.getByRole('progressbar')).toBeVisible()
  await app.top.getByRole('button', { name: 'stop' }).click()
  await expect(app.top.getByRole('progressbar')).toBeHidden()
  await app.scrollToEnd()
  await expect(app.top.getByRole('log')).toHaveText('load, show, ready, pull, bottom')
})

test('a finger that draws over an open popup does not refresh the page behind it', async ({ app, page }) => {
  await app.open(probe('scroll'))
  await app.top.getByRole('button', { name: 'popup' }).click()
  await app.pullDown()
  await page.goBack()
  await expect(app.top.getByText('popup is open')).toBeHidden()
  await expect(app.top.getByRole('log')).toHaveText('load, show, ready')
})

test('a tab is found again where it was left', async ({ app }) => {
  await app.open()
  const tab = (name: string) => app.top.getByRole('navigation', { name: '主导航' }).getByRole('button', { name })
  const scrolled = () => app.top.locator('.page-scroll').evaluate(({ scrollTop }) => scrollTop)
  await app.scrollToEnd()
  await expect.poll(scrolled).toBeGreaterThan(0)
  await tab('我的').click()
  await expect(tab('我的')).toHaveAttribute('aria-current', 'page')
  await tab('首页').click()
  await expect(tab('首页')).toHaveAttribute('aria-current', 'page')
  expect(await scrolled()).toBeGreaterThan(0)
})

test.describe('a page whose files do not arrive', () => {
  const FAILED = '页面加载失败，请检查网络后重试'
  const LOGIN = '/pages/index/login'
  const FILES = /\/assets\/login-[\w-]{8}\.(js|css)/
  const retry = (within: Locator) => within.getByRole('button', { name: '重新加载' })

  test('is offered again in its own window, also when it is the first', async ({ app, page }) => {
    await page.route(FILES, route => route.abort())
    await page.route('/', route => (route.request().method() === 'HEAD' ? route.abort() : route.continue()))
    await page.goto(LOGIN)
    await expect(app.toast).toHaveText(FAILED)
    await expect(page.locator('#splash')).toBeHidden()
    await page.unrouteAll()
    const styles = page.waitForResponse(response => FILES.test(response.url()) && response.url().endsWith('.css'))
    await retry(app.top).click()
    await styles
    await expect(app.top.getByRole('textbox').first()).toBeVisible()
  })

  // Chromium can do without it. WebKit would fail every later import of the file.
  test('has a failed preload cleared by a second request, and the start page has no preload', async ({ app, page }) => {
    expect(await (await page.request.get('/')).text()).not.toContain('modulepreload')
    await app.open(probe('below'))
    await page.route(FILES, route => route.abort())
    const second = page.waitForRequest(request => FILES.test(request.url()) && request.method() === 'HEAD')
    await app.go(LOGIN)
    await second
  })

  test('offers a reload while the server answers, as after a release', async ({ app, page }) => {
    await app.open(probe('old'))
    await page.route(FILES, route => setTimeout(() => route.fulfill({ status: 404 }), FELT_WAIT_MS))
    await app.go(LOGIN)
    await app.dialog.getByRole('button', { name: '取消' }).click()

    await retry(app.top).click()
    await Promise.all([page.waitForEvent('load'), retry(app.dialog).click()])
    await expect(page).toHaveURL(LOGIN)
  })

  test('is spoken of, too, when a visitor’s tap was to lead to the login page', async ({ app, context }) => {
    await app.open(probe('visitor'))
    await context.setOffline(true)
    await app.go('module:aigc')
    await expect(app.toast).toHaveText(FAILED)
  })

  test('leaves the user where they are when there is no line at all', async ({ app, context, page, phone }) => {
    await app.open(LOGIN)
    await move(page, 'navigateTo', probe('above'))
    await page.reload()
    await app.top.waitFor()
    await context.setOffline(true)
    for (const goBack of [() => page.goBack(), phone.pressBackKey]) {
      await goBack()
      await expect(app.toast).toHaveText(FAILED)
      await expect(page).toHaveURL(probe('above'))
      await expect(app.toast).toBeHidden()
    }
    await context.setOffline(false)
    await phone.pressBackKey()
    await expect(page).toHaveTitle('登录')
  })
})

test.describe('a page whose files are slow to arrive', () => {
  const PARCEL = '/pages/send/fastMail'

  /** Holds back the page's own files; the answer lets them through. */
  async function hold(page: Page, files: RegExp) {
    let arrive = () => {}
    const arrival = new Promise<void>(resolve => (arrive = resolve))
    await page.route(files, route => arrival.then(() => route.continue()))
    return arrive
  }

  /** After a reload it lies under the page on top and over two others, and its files are held back. */
  async function lieBelow(app: ReturnType<typeof appDriver>, page: Page) {
    await app.open(probe('1'))
    for (const url of [probe('2'), PARCEL, probe('top')]) await move(page, 'navigateTo', url)
    await page.reload()
    await app.top.waitFor()
    await hold(page, /\/assets\/fastMail-/)
  }

  test('has its bar and shapes of its content until then, also when it is the first', async ({ app, page }) => {
    const arrive = await hold(page, /\/assets\/fastMail-/)
    await page.goto(PARCEL, { waitUntil: 'commit' })
    await expect(app.top.getByRole('heading')).toHaveText('寄快递')
    await expect(app.top.getByRole('progressbar')).toHaveAccessibleName('正在打开页面')
    await expect(page.locator('#splash')).toBeHidden()
    arrive()
    await expect(app.frame).toHaveCount(0)
    await expect(app.top.getByRole('heading', { name: '寄快递' })).toBeVisible()
  })

  test('can be left meanwhile in every way, and then does not come', async ({ app, page, phone }) => {
    await app.open(probe('below'))
    const arrive = await hold(page, /\/assets\/fastMail-/)
    const ways = [
      () => app.top.getByRole('button', { name: '返回' }).click(),
      () => page.goBack(),
      () => phone.pressBackKey(),
    ]
    for (const leave of ways) {
      await move(page, 'navigateTo', PARCEL)
      await expect(page).toHaveURL(PARCEL)
      await leave()
      await expect(app.top.getByRole('heading')).toHaveText('below')
    }
    arrive()
    await page.waitForResponse(/\/assets\/fastMail-.*js/)
    await expect(app.top.getByRole('log')).toHaveText(`load, show, ready${', hide, show'.repeat(ways.length)}`)
    await expect(page).toHaveURL(probe('below'))
    await expect(page.locator('.page')).toHaveCount(1)
  })

  test('takes the place of no other page when the one that it was to replace has just been left', async ({
    app,
    page,
  }) => {
    await app.open(probe('below'))
    await move(page, 'navigateTo', probe('left'))
    await hold(page, /\/assets\/fastMail-/)
    await page.evaluate(url => {
      const replaced = window.workbench.redirectTo(url)
      history.back()
      return replaced
    }, PARCEL)
    await expect(app.top.getByRole('heading')).toHaveText('below')
    await expect(page).toHaveURL(probe('below'))
  })

  test('is where two ways back at once lead, when it lies below after a reload', async ({ app, page }) => {
    await lieBelow(app, page)
    await page.evaluate(() => {
      const gone = window.workbench.navigateBack()
      history.back()
      return gone
    })
    await expect(app.frame).toBeVisible()
    await page.evaluate(() => history.back())
    await expect(app.top.getByRole('heading')).toHaveText('2')
  })

  test('does not call back whoever has gone further down meanwhile', async ({ app, page }) => {
    await lieBelow(app, page)
    await page.evaluate(() => {
      const gone = window.workbench.navigateBack()
      history.go(-2)
      return gone
    })
    await expect(app.top.getByRole('heading')).toHaveText('2')
    await expect(page).toHaveURL(/name=2/)
  })

  test('does nothing behind a page that has covered it, and comes once it is seen again', async ({ app, page }) => {
    await app.open(probe('below'))
    const arrive = await hold(page, /\/assets\/faq-/)
    await move(page, 'navigateTo', '/pages/public/faq')
    await move(page, 'navigateTo', probe('above'))
    arrive()
    await page.waitForResponse(/\/assets\/faq-.*js/)
    // It hands on to an article as soon as it is built.
    await move(page, 'navigateTo', probe('on top'))
    await expect(app.top.getByRole('heading')).toHaveText('on top')
    expect(await page.evaluate(() => history.state.stack)).toHaveLength(4)
    await back(page, 2)
    await expect(page).toHaveURL(/richtext/)
  })

  test('takes its place in the window that stands there, with the focus', async ({ app, page }) => {
    await app.open(probe('below'))
    const arrive = await hold(page, /\/assets\/fastMail-/)
    await move(page, 'redirectTo', PARCEL)
    const frame = await app.top.elementHandle()
    arrive()
    await expect(app.frame).toHaveCount(0)
    expect(await app.top.evaluate((top, frame) => top === frame && top.contains(document.activeElement), frame)).toBe(
      true,
    )
  })

  test('is dark from then on when it is a night page, and so is the status bar', async ({ app, page, phone }) => {
    const bars = () => phone.get('systemBars')
    await app.open(probe('by day'))
    await expect.poll(bars).toMatchObject({ darkIcons: true })
    await hold(page, /\/assets\/electricity-/)
    await app.go('/pages/activity/electricity')
    await expect(app.frame).toBeVisible()
    await expect.poll(bars).toMatchObject({ darkIcons: false })
    await move(page, 'navigateTo', probe('by day, above'))
    await expect.poll(bars).toMatchObject({ darkIcons: true })
    await page.goBack()
    await expect.poll(bars).toMatchObject({ darkIcons: false })
    await page.goBack()
    await expect.poll(bars).toMatchObject({ darkIcons: true })
  })

  test('keeps the tab bar when it is a tab, from which another can be chosen', async ({ app, page }) => {
    await app.open()
    const arrive = await hold(page, /\/assets\/(user|cart)-/)
    const tab = (name: string) => app.top.getByRole('navigation', { name: '主导航' }).getByRole('button', { name })
    await tab('我的').click()
    await expect(app.frame).toBeVisible()
    await tab('首页').click()
    await expect(app.top.getByRole('heading', { name: '首页' })).toBeAttached()
    await tab('我的').click()
    arrive()
    await expect(app.frame).toHaveCount(0)
    await expect(tab('我的')).toHaveAttribute('aria-current', 'page')
  })
})

test.describe('with motion', () => {
  test.use({ contextOptions: { reducedMotion: 'no-preference' } })

  test('a page is seen until the one that slides over it has arrived, and again on the way back', async ({
    app,
    page,
  }) => {
    await app.open(probe('below'))
    const below = page.locator('.page').first()
    // As on a phone that draws the new page for longer than a slide takes.
    await page.addStyleTag({ content: '.page { --calm: 0s } .slide-enter-active { transition-delay: 1s !important }' })
    await move(page, 'navigateTo', probe('above'))
    await expect(below).toBeVisible()
    await expect(below).toBeHidden()

    await move(page, 'navigateTo', probe('interrupted'))
    await back(page)
    await expect(app.top.getByRole('heading')).toHaveText('above')
    await expect(app.top).toBeVisible()
    await expect(below).toBeHidden()
  })

  test('a move that the browser made does not slide again', async ({ app, page }) => {
    await app.open(probe('1'))
    for (const name of ['2', '3']) await move(page, 'navigateTo', probe(name))
    await expect(page.locator('.slide-enter-active')).toHaveCount(0)
    await page.addStyleTag({ content: '.page { --calm: 60s }' })
    await page.goBack()
    await expect(page.locator('.page')).toHaveCount(2)
    await back(page)
    await expect(page.locator('.slide-leave-active')).toHaveCount(1)
  })

  test('a double tap on the way back closes one page', async ({ app, page }) => {
    const frame = (title: string) => `/workbench/frame?title=${title}`
    await app.open(frame('1'))
    for (const title of ['2', '3']) await move(page, 'navigateTo', frame(title))
    const way = app.top.getByRole('button', { name: '返回' })
    await way.hover()
    // Slow enough for the second tap to come during the slide on any machine.
    await page.addStyleTag({ content: '.page { --calm: 60s }' })
    await page.mouse.down()
    await page.mouse.up()
    await expect(app.top.getByRole('heading')).toHaveText('2')
    await page.mouse.down()
    await page.mouse.up()
    await move(page, 'navigateTo', frame('4'))
    expect(await page.evaluate(() => history.state.stack)).toHaveLength(3)
  })
})

test.describe('with motion', () => {
  test.use({ contextOptions: { reducedMotion: 'no-preference' } })

  test('what is out of sight keeps still: the place of an ad below the fold, and a skeleton under another page', async ({
    app,
    backend,
    page,
  }) => {
    const moving = () =>
      page.evaluate(() => document.getAnimations().filter(({ playState }) => playState === 'running').length)
    await app.signIn()
    await app.open('/pages/workbench/feed-ad?long=1')
    await expect(app.top.getByLabel('广告位')).toHaveText('广告')
    await expect.poll(moving).toBe(0)

    await backend.fail('/trade/order/page', { delayMs: 60_000 })
    await app.go('/pages/order/list')
    await expect.poll(moving).toBeGreaterThan(0)
    await app.go('/pages/public/setting')
    await expect.poll(moving).toBe(0)
  })
})
