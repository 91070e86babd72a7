import { expect, test } from 'vitest'
import type { StoreRecord } from '@/tamsel/api/product/store'
import { normalizeBrandList } from './brands'

const brandsOf = (...records: object[]) => normalizeBrandList(records as StoreRecord[])

test('a store is listed once, and only with an id and a name', () => {
  const brands = brandsOf({ id: 1, name: '甲' }, { id: '1', name: '乙' }, { id: 0, name: '丙' }, { id: 2, name: '' })
  expect(brands).toMatchObject([{ storeId: 1, name: '甲', logoUrl: '', tags: [] }])
})

test.each([
  [{ rating: 4, salesCount: 0 }, '4.0', 0],
  [{ rating: '5', salesCount: '1200' }, '5.0', 1200],
  [{ rating: 0, salesCount: -1 }, undefined, undefined],
  [{ rating: 5.5, salesCount: null }, undefined, undefined],
  [{ rating: '好' }, undefined, undefined],
])('%o', (fields, rating, salesCount) => {
  expect(brandsOf({ id: 1, name: '甲', ...fields })).toMatchObject([{ rating, salesCount }])
})
