// Prints the figures of the production build. Times depend on the machine, so they are told as multiples of the
// baseline page's in the same run, and nothing here passes or fails.
import { execFileSync } from 'node:child_process'
import { resolve } from 'node:path'
import { chromium } from '@playwright/test'
import vue from '@vitejs/plugin-vue'
import { build, preview } from 'vite'
import { bundleSizes, median } from './sizes.mjs'

const OUT_DIR = 'dist-bench'
const ROUNDS = 9
const CPU_SLOWDOWN = 4

/** Runs in the page: `drawn(text)` resolves with the time of the first frame that holds the text. */
function watchTexts(textsAtStart) {
  window.drawn = text =>
    new Promise(resolve => {
      const observer = new MutationObserver(() => {
        if (!document.body?.textContent.includes(text)) return
        observer.disconnect()
        requestAnimationFrame(() => setTimeout(() => resolve(performance.now())))
      })
      observer.observe(document, { childList: true, subtree: true })
    })
  window.started = Promise.all(textsAtStart.map(window.drawn))
}

async function timeOneVisit(browser, url, lastGoodsName) {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 }, isMobile: true })
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN })
  await page.addInitScript(watchTexts, ['搜索商品', lastGoodsName])
  await page.goto(url)
  const [firstPaint, hundredGoods] = await page.evaluate(() => window.started)
  await page.waitForLoadState('networkidle')
  const pageChange = await page.getByText('搜索商品').evaluate(async link => {
    const [start, drawn] = [performance.now(), window.drawn('搜索历史')]
    link.click()
    return (await drawn) - start
  })
  await page.close()
  return { firstPaint, pageChange, hundredGoods }
}

await build({ logLevel: 'error', build: { outDir: OUT_DIR, manifest: true } })
await build({
  configFile: false,
  logLevel: 'error',
  root: 'bench/baseline',
  base: '/baseline/',
  plugins: [vue()],
  build: { outDir: resolve(OUT_DIR, 'baseline') },
})

const server = await preview({
  logLevel: 'error',
  build: { outDir: OUT_DIR },
  preview: { port: 4180, strictPort: false },
})
const [origin] = server.resolvedUrls.local
const browser = await chromium.launch({ executablePath: execFileSync('sh', ['scripts/chromium.sh']).toString().trim() })
const goodsPage = await fetch(`${origin}__hosts/api.voltara.example/app-api/product/spu/page?pageSize=100`)
const lastGoodsName = (await goodsPage.json()).data.list.at(-1).name

const visits = { app: [], baseline: [] }
for (let round = 0; round < ROUNDS; round++) {
  visits.app.push(await timeOneVisit(browser, origin, lastGoodsName))
  visits.baseline.push(await timeOneVisit(browser, `${origin}baseline/index.html`, lastGoodsName))
}
await browser.close()
await server.close()

const kB = size => `${size.toFixed(1)} kB gzip`

function ratio(figure) {
  const [app, baseline] = [visits.app, visits.baseline].map(times => median(times.map(time => time[figure])))
  return `${(app / baseline).toFixed(2)} × (${app.toFixed(0)} ms / ${baseline.toFixed(0)} ms)`
}

const sizes = bundleSizes(OUT_DIR)
console.table({
  'first script': { measured: kB(sizes.firstScript), aim: '120 kB' },
  'first style': { measured: kB(sizes.firstStyle), aim: '45 kB' },
  'median page chunk': { measured: kB(sizes.medianPage), aim: '15 kB' },
  '… with the chunks it shares': { measured: kB(sizes.medianPageWithShared), aim: '' },
  'first paint of home': { measured: ratio('firstPaint'), aim: '1.5 ×' },
  'page change': { measured: ratio('pageChange'), aim: '2 ×' },
  'home with 100 goods': { measured: ratio('hundredGoods'), aim: '' },
})
