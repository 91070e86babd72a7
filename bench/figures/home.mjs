import { medians, ms, ratio } from '../measures.mjs'

/** The app draws no more before the user scrolls. */
const FIRST_GOODS = 20
/** A shorter task delays no tap that anybody notices. */
const UNNOTICED_MS = 50

/** Runs in the page: by how much its long tasks since the first paint could have delayed a tap. */
function blockingTime(unnoticed) {
  const [{ startTime: firstPaint }] = performance.getEntriesByName('first-contentful-paint')
  const observer = new PerformanceObserver(() => {})
  observer.observe({ type: 'longtask', buffered: true })
  return observer
    .takeRecords()
    .filter(({ startTime }) => startTime > firstPaint)
    .reduce((sum, { duration }) => sum + duration - unnoticed, 0)
}

async function visitHome(phone, url) {
  const answer = await phone.page.request.get('/__hosts/api.voltara.example/app-api/product/spu/page?pageSize=100')
  const { list } = (await answer.json()).data
  const [firstPaint, goods] = await phone.open(url, '搜索商品', list[FIRST_GOODS - 1].name)
  await phone.rest()
  const blocking = await phone.page.evaluate(blockingTime, UNNOTICED_MS)
  const pageChange = await phone.tapTo(phone.page.getByText('搜索商品'), '搜索历史')
  return { firstPaint, goods, blocking, pageChange }
}

/** The minimal page, under the same conditions as the app. */
export async function visitBaseline(visit, conditions) {
  const times = await visit(conditions, phone => visitHome(phone, '/baseline/index.html'))
  return { basePaint: times.firstPaint, baseChange: times.pageChange, baseGoods: times.goods }
}

export default async function home({ visit }) {
  const times = await medians(async () => ({
    ...(await visit({}, phone => visitHome(phone, '/'))),
    ...(await visitBaseline(visit, {})),
  }))
  return {
    'first paint of home': { measured: ratio(times.firstPaint, times.basePaint), aim: '1.25 ×' },
    'page change': { measured: ratio(times.pageChange, times.baseChange), aim: '1.15 ×' },
    'home with its first 20 goods': { measured: ratio(times.goods, times.baseGoods), aim: '' },
    'total blocking time of home': { measured: ms(times.blocking), aim: '140 ms' },
  }
}
