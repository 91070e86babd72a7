import { randomUUID } from 'node:crypto'

const CPU_SLOWDOWN = 4
const SLOW_4G = { offline: false, latency: 150, downloadThroughput: 1_600_000 / 8, uploadThroughput: 750_000 / 8 }

/** Runs in the page: `drawn(text)` resolves with the time of the first frame that holds the text, or the `selector`. */
function watchScreen() {
  const seen = new Map()
  const holds = sign =>
    typeof sign === 'string' ? document.body?.textContent.includes(sign) : document.querySelector(sign.selector)
  const watch = sign =>
    new Promise(resolve => {
      const observer = new MutationObserver(() => {
        if (!holds(sign)) return
        observer.disconnect()
        requestAnimationFrame(() => setTimeout(() => resolve(performance.now())))
      })
      observer.observe(document, { childList: true, subtree: true, attributes: !!sign.selector, characterData: true })
    })
  window.drawn = sign => {
    const key = JSON.stringify(sign)
    if (!seen.has(key)) seen.set(key, watch(sign))
    return seen.get(key)
  }
}

/**
 * `visit({ slowLine, signedIn, memberId }, work)` hands `work` a slowed-down phone with an empty cache and a backend world of its
 * own, and resolves with what `work` returns. A "sign" is a text or `{ selector }` that is not on screen yet.
 */
export const visitor =
  (browser, baseURL) =>
  async ({ slowLine = false, signedIn = false, memberId }, work) => {
    const page = await browser.newPage({
      baseURL,
      viewport: { width: 390, height: 844 },
      isMobile: true,
      hasTouch: true,
      extraHTTPHeaders: { 'x-world': randomUUID() },
    })
    const control = async (name, data = {}) => (await page.request.post(`/__sandbox/${name}`, { data })).json()
    const session = await page.context().newCDPSession(page)
    const drawn = sign => page.evaluate(sign => window.drawn(sign), sign)

    if (signedIn) {
      await control('readAllNotices', { memberId })
      await page.addInitScript(
        ({ accessToken, refreshToken }) => {
          localStorage.setItem('voltara:token', JSON.stringify(accessToken))
          localStorage.setItem('voltara:refresh-token', JSON.stringify(refreshToken))
        },
        await control('openSession', { memberId }),
      )
    }
    await page.addInitScript(watchScreen)
    await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN })
    if (slowLine) {
      await session.send('Network.enable')
      await session.send('Network.emulateNetworkConditions', SLOW_4G)
    }

    const phone = {
      page,
      /** One of the stand-in's controls. */
      control,

      /** Starts the app at this address; answers the ms from there to each of the signs. */
      async open(url, ...signs) {
        await page.addInitScript(signs => void signs.map(window.drawn), signs)
        await page.goto(url, { waitUntil: 'commit' })
        await page.waitForFunction(() => window.drawn)
        return Promise.all(signs.map(drawn))
      },

      /** Waits until nothing has been fetched for a second, which is after the app has fetched ahead. */
      async rest() {
        const count = () => page.evaluate(() => performance.getEntriesByType('resource').length)
        await page.waitForLoadState('networkidle')
        for (let before; before !== (await count()); await page.waitForTimeout(1000)) before = await count()
      },

      /** The ms from a tap on the element to the sign. */
      tapTo: (locator, sign) =>
        locator.evaluate(async (element, sign) => {
          const [start, end] = [performance.now(), window.drawn(sign)]
          element.click()
          return (await end) - start
        }, sign),

      /** The ms from the last answer of this backend path to the sign, both of which `act` brings about. */
      async answerTo(path, sign, act) {
        await page.addInitScript(sign => void window.drawn(sign), sign)
        await page.evaluate(sign => void window.drawn?.(sign), sign)
        await act()
        return page.evaluate(
          async ([path, sign]) => {
            const end = await window.drawn(sign)
            const isAnswer = ({ name, responseEnd }) => name.includes(path) && responseEnd < end
            return end - performance.getEntriesByType('resource').findLast(isAnswer).responseEnd
          },
          [path, sign],
        )
      },

      /** The ms that scripts ran while `act` took its time. */
      async scriptTime(act) {
        await session.send('Performance.enable')
        const total = async () =>
          (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'ScriptDuration').value
        const before = await total()
        await act()
        return ((await total()) - before) * 1000
      },
    }
    return work(phone).finally(() => page.close())
  }
