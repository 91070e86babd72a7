import { medians, ms, ratio } from '../measures.mjs'
import { visitBaseline } from './home.mjs'

const SLOW = { slowLine: true }
const SECOND_PAGE = { selector: '.page ~ .page' }
const PRICE = { selector: '.page .v-price' }

/** Runs in the page: when the largest picture arrived. Its paint would tell when the swiper drew it a second time. */
const largestPicture = () =>
  new Promise(resolve => {
    const observer = new PerformanceObserver(list => {
      const [picture] = performance.getEntriesByName(list.getEntries().findLast(({ url }) => url).url)
      resolve(picture.responseEnd)
    })
    observer.observe({ type: 'largest-contentful-paint', buffered: true })
  })

/** Runs in the page: when the first of the banners arrived that the backend names. Until then a built-in one stands there. */
const ownBanner = () =>
  performance.getEntriesByType('resource').find(({ name }) => name.includes('/banners/')).responseEnd

async function tapGoodsOnHome({ page, open, rest, tapTo }) {
  await open('/', PRICE)
  await rest()
  const [picture, banner] = [await page.evaluate(largestPicture), await page.evaluate(ownBanner)]
  return { picture, banner, tap: await tapTo(page.getByRole('button', { name: /已售/ }).first(), SECOND_PAGE) }
}

export default async function slowLine({ visit }) {
  const times = await medians(async () => ({
    ...(await visit(SLOW, tapGoodsOnHome)),
    link: (await visit(SLOW, ({ open }) => open('/pages/goods/index?id=1001', PRICE)))[0],
    ...(await visitBaseline(visit, SLOW)),
  }))
  return {
    'slow 4G: goods card to its page': { measured: ratio(times.tap, times.baseChange), aim: '2 ×' },
    'slow 4G: goods link to its price': { measured: ratio(times.link, times.basePaint), aim: '1.8 ×' },
    "slow 4G: home's largest picture": { measured: ms(times.picture), aim: '2000 ms' },
    "slow 4G: the backend's own banner": { measured: ms(times.banner), aim: '2800 ms' },
  }
}
