import { expect, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { fallbackProducts } from '@/biz/storefront/fallback-catalogue'
import { readGoodsPage } from './read-goods'

const backend = useStandIn()
const PAGE = '/product/spu/page'
const namesOf = (goods: { name: string }[]) => goods.map(({ name }) => name)
const FALLBACK_NAMES = namesOf(fallbackProducts())

const read = (pageNo: number, keyword?: string) => readGoodsPage({ pageNo, pageSize: 6, keyword })

test('the built-in goods stand in for an empty first page, and end the list', async () => {
  const { list, total } = await read(1, '没有这种东西')
  expect([namesOf(list), total]).toEqual([FALLBACK_NAMES, 0])
})

test('an empty later page only ends the list', async () => {
  // The answer claims 99 in total but has no rows; the total must become 0 for the list to end.
  await backend.fail(PAGE, { answer: { code: 0, data: { list: [], total: 99 } } })
  expect(await read(2)).toEqual({ list: [], total: 0 })
})

test('the built-in goods stand in for a refused first page, without a message', async () => {
  // Silences the warning that a refusal logs, and keeps it for the check below.
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  await backend.fail(PAGE, { answer: { code: 500, msg: '系统异常' } })
  const { list, total } = await read(1)
  expect([namesOf(list), total, backend.toast()]).toEqual([FALLBACK_NAMES, 0, undefined])
  expect(warn.mock.lastCall?.[0]).toContain('商品列表接口不可用')
})

test.each([
  ['a first page without an answer', 1, { status: 500 }],
  ['a refused later page', 2, { answer: { code: 500 } }],
])('%s is a failure, to be asked again', async (_name, pageNo, fault) => {
  // A bare status 500 leaves no answer to judge, so even a first page throws.
  await backend.fail(PAGE, fault)
  await expect(read(pageNo)).rejects.toThrow()
})

test('goods carry their promotions, and show without them when those cannot be read', async () => {
  await backend.signIn()
  expect((await read(1, '降噪耳机')).list[0]).toMatchObject({ id: 1001, promotionPrice: 45900 })

  await backend.fail('/trade/order/settlement-product', { answer: { code: 500 } })
  const [goods] = (await read(1, '降噪耳机')).list
  expect(goods?.id).toBe(1001)
  // The field is absent altogether, not set to undefined.
  expect(goods).not.toHaveProperty('promotionPrice')
})
