import { expect, test } from 'vitest'
import { loadPages } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { getCombinationActivity } from '@/tamsel/api/promotion/combination'
import { getSeckillActivity } from '@/tamsel/api/promotion/seckill'

const backend = useStandIn()
const openPage = await loadPages(
  backend,
  '/pages/goods/index',
  '/pages/goods/list',
  '/pages/goods/groupon',
  '/pages/goods/seckill',
  '/pages/goods/comment/add',
  '/pages/goods/comment/list',
)

const opened = (url: string) => openPage(`/pages/goods/${url}`)

test('goods are listed from the dearest down', async () => {
  const page = await opened('list')
  for (const name of ['综合推荐', '价格降序']) await page.tap(name)
  await backend.settled()
  const queries = (await backend.calls('/product/spu/page')).map(({ query }) => query)
  expect(queries.at(-1)).toMatchObject({ pageNo: '1', sortField: 'price', sortAsc: 'false' })
})

test('the price is that of the SKU in the picker', async () => {
  const page = await opened('index?id=1002')
  await page.tap('规格:150ml')
  await page.tap('150ml×2')
  expect(page.text()).toMatch(/￥129\.90.*已售/)
})

test('an old bad comment is found under its tab, and on the second page of all', async () => {
  const page = await opened('comment/list?id=1001')
  const isThere = async () => {
    await backend.settled()
    return page.text().includes('左耳偶尔有电流声')
  }
  expect(await isThere()).toBe(false)
  await page.tap('差评')
  expect(await isThere()).toBe(true)
  await page.tap('全部')
  expect(await isThere()).toBe(false)
  page.reachBottom()
  expect(await isThere()).toBe(true)
})

test('a coupon names the yuan that it asks for', async () => {
  const page = await opened('index?id=1002')
  await page.tap('领券')
  expect(page.text()).toContain('满￥300.00可用')
})

test('a group buy whose time is up is not offered', async () => {
  const data = { ...(await granted(getCombinationActivity(3001))), endTime: Date.now() - 1000 }
  await backend.fail('/promotion/combination-activity/get-detail', { answer: { code: 0, data } })
  expect((await opened('groupon?id=3001')).text()).toContain('活动不存在或已结束')
})

test('an open group tells how many it lacks', async () => {
  expect((await opened('groupon?id=3001')).text()).toContain('还差1人成团')
})

test('whoever comes back to a flash sale finds it sold out, and still among their favourites', async () => {
  await backend.signIn()
  const page = await opened('seckill?id=4101')
  expect(page.text()).not.toContain('已售罄')
  await page.tap('收藏')
  await backend.settled()
  page.cover()
  const data = { ...(await granted(getSeckillActivity(4101))), stock: 0 }
  await backend.fail('/promotion/seckill-activity/get-detail', { answer: { code: 0, data } })
  page.uncover()
  await backend.settled()
  expect(page.text()).toMatch(/已收藏.*已售罄/)
})

test('the next member does not find the favourite of the one before on a flash sale', async () => {
  await backend.signIn()
  const page = await opened('seckill?id=4101')
  await page.tap('收藏')
  await backend.settled()
  expect(page.text()).toContain('已收藏')
  await backend.signIn(10002)
  await backend.settled()
  page.cover()
  page.uncover()
  await backend.settled()
  expect(page.text()).toMatch(/[^已]收藏/)
})

test('the service gets its own stars, not those of the goods', async () => {
  await backend.signIn()
  const page = await opened('comment/add?id=20005')
  page.root.querySelector<HTMLElement>('[aria-label=服务态度] [aria-label="2星"]')?.click()
  await page.tap('发布')
  await backend.settled()
  const [comment] = await backend.calls('/trade/order/item-comment/create')
  expect(comment?.body).toMatchObject({ descriptionScores: 5, benefitScores: 2 })
})
