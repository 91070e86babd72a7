import { expect, test, vi } from 'vitest'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { setStorage } from '@/kit/storage'
import { go } from '@/tamsel/router'

vi.mock('@/tamsel/router', async original => ({ ...(await original()), go: vi.fn() }))

const backend = useStandIn()
const openPage = await loadPages(backend, '/pages/index/cart', '/pages/index/search')

test('an earlier search is made again by a tap', async () => {
  setStorage('searchHistory', ['抽纸', '耳机'])
  const page = await openPage('/pages/index/search')
  await page.tap('耳机')
  expect(go).toHaveBeenLastCalledWith('/pages/goods/list', { keyword: '耳机' })
})

test('a row of the cart grows up to the stock of its own SKU', async () => {
  // The row already counts 2 and its SKU has 2 in stock, so the tap must send nothing. Judged by
  // the 9 of the SPU, a third one would have been asked for.
  const sku = { id: 1, price: 100, stock: 2, properties: [] }
  const row = { id: 801, count: 2, selected: true, sku, spu: { id: 1, name: '耳机', status: 1, stock: 9 } }
  await backend.signIn()
  await backend.fail('/trade/cart/list', { answer: { code: 0, data: { validList: [row] } }, times: 9 })
  const page = await openPage('/pages/index/cart')
  await page.tap('增加数量')
  expect(await backend.calls('/trade/cart/update-count')).toEqual([])
})
