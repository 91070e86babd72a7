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

async function tapGoodsOnHome({ page, open, rest, tapTo }) {
  await open('/', PRICE)
  await rest()
  const picture = await page.evaluate(largestPicture)
  return { picture, tap: await tapTo(page.getByRole('button', { name: /已售/ }).first(), SECOND_PAGE) }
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
    "slow 4G: home's largest picture": { measured: ms(times.picture), aim: '' },
  }
}
