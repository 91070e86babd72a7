import { medians, ratio } from '../measures.mjs'

async function visitHome(phone, url) {
  const goods = await phone.page.request.get('/__hosts/api.voltara.example/app-api/product/spu/page?pageSize=100')
  const [firstPaint, hundredGoods] = await phone.open(url, '搜索商品', (await goods.json()).data.list.at(-1).name)
  await phone.rest()
  return { firstPaint, hundredGoods, pageChange: await phone.tapTo(phone.page.getByText('搜索商品'), '搜索历史') }
}

/** The minimal page, under the same conditions as the app. */
export async function visitBaseline(visit, conditions) {
  const times = await visit(conditions, phone => visitHome(phone, '/baseline/index.html'))
  return { basePaint: times.firstPaint, baseChange: times.pageChange, baseGoods: times.hundredGoods }
}

export default async function home({ visit }) {
  const times = await medians(async () => ({
    ...(await visit({}, phone => visitHome(phone, '/'))),
    ...(await visitBaseline(visit, {})),
  }))
  return {
    'first paint of home': { measured: ratio(times.firstPaint, times.basePaint), aim: '1.4 ×' },
    'page change': { measured: ratio(times.pageChange, times.baseChange), aim: '1.2 ×' },
    'home with 100 goods': { measured: ratio(times.hundredGoods, times.baseGoods), aim: '' },
  }
}
