import { expect, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { fallbackProducts } from '@/biz/storefront/fallback-catalogue'
import { type GoodsFilter, useGoodsList } from './use-goods-list'

const backend = useStandIn()
const PAGE = '/product/spu/page'
const namesOf = (goods: { name: string }[]) => goods.map(({ name }) => name)
const FALLBACK_NAMES = namesOf(fallbackProducts())

async function loaded(filter: GoodsFilter = {}) {
  const list = useGoodsList(() => filter)
  await list.restart()
  return list
}

test('the built-in goods stand in for an empty first page, and end the list', async () => {
  const { goods, status } = await loaded({ keyword: '没有这种东西' })
  expect(namesOf(goods.value)).toEqual(FALLBACK_NAMES)
  expect(status.value).toBe('noMore')
})

test('an empty later page only ends the list', async () => {
  const { goods, status, loadMore } = await loaded()
  const firstPage = namesOf(goods.value)
  await backend.fail(PAGE, { answer: { code: 0, data: { list: [], total: 99 } } })
  await loadMore()
  expect(namesOf(goods.value)).toEqual(firstPage)
  expect(status.value).toBe('noMore')
})

test('a failed later page keeps the goods found so far, and is asked again', async () => {
  const { goods, status, loadMore } = await loaded()
  const firstPage = namesOf(goods.value)
  await backend.fail(PAGE)
  await loadMore()
  expect([namesOf(goods.value), status.value]).toEqual([firstPage, 'failed'])
  await loadMore()
  expect(goods.value).toHaveLength(firstPage.length * 2)
})

test('after a failed first page the built-in goods stay, without a message, until the list starts again', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const { goods, status, loadMore, restart } = await loaded()
  await backend.fail(PAGE, { answer: { code: 500, msg: '系统异常' } })
  await restart()
  await loadMore()
  expect(namesOf(goods.value)).toEqual(FALLBACK_NAMES)
  expect([status.value, backend.toast()]).toEqual(['noMore', undefined])
  expect(warn.mock.lastCall?.[0]).toContain('商品列表接口不可用')

  await restart()
  expect(status.value).toBe('more')
})

test('goods carry their promotions, and show without them when those cannot be read', async () => {
  await backend.signIn()
  const { goods, restart } = await loaded({ keyword: '降噪耳机' })
  expect(goods.value[0]).toMatchObject({ id: 1001, promotionPrice: 45900 })

  await backend.fail('/trade/order/settlement-product', { answer: { code: 500 } })
  await restart()
  expect(goods.value[0]?.id).toBe(1001)
  expect(goods.value[0]).not.toHaveProperty('promotionPrice')
})

test('the late answer to an earlier keyword is dropped', async () => {
  const filter = { keyword: '苹果' }
  const { goods, restart } = useGoodsList(() => filter)
  await backend.fail(PAGE, { delayMs: 200 })
  const earlier = restart()
  filter.keyword = '降噪耳机'
  await Promise.all([earlier, restart()])
  expect(goods.value[0]?.id).toBe(1001)
})
