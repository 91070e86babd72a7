/*
 * Runs the app's own cart calls against the sandbox backend, signed in afresh before each test.
 * The tests cover the split into valid and invalid rows, the stock limit and the separation of
 * members' carts; their ids and counts rest on the seeded carts and stock.
 */
import { beforeEach, expect, test } from 'vitest'
import { granted, useStandIn } from '#sandbox/testing'
import { addCart, deleteCart, getCartList, updateCartCount, updateCartSelected } from '@/tamsel/api/trade/cart'

const backend = useStandIn()
beforeEach(() => backend.signIn())

const validRows = async () => (await granted(getCartList())).validList ?? []

test('rows of goods that are off sale or sold out are invalid, and keep their own selection', async () => {
  // Rows 805 and 806 are both invalid but get opposite selections, which shows that validity
  // doesn't overwrite the choice.
  await updateCartSelected({ ids: [801, 805], selected: false })
  await updateCartSelected({ ids: [806], selected: true })
  const { validList, invalidList } = await granted(getCartList())
  expect(validList?.filter(row => row.selected)).toMatchObject([{ id: 802 }])
  expect(invalidList).toMatchObject([
    { id: 804, selected: false },
    { id: 805, selected: false },
    { id: 806, selected: true },
  ])
})

test('the same SKU again raises the count, as far as the stock goes', async () => {
  // Two are in stock, so the first two calls fill one row up to 2. The third would make 3 and is
  // refused, as is setting the count to 3 directly.
  const lastTwoApples = { skuId: 100302, count: 1 }
  const id = await granted(addCart(lastTwoApples))
  expect(await granted(addCart(lastTwoApples))).toBe(id)
  expect(await addCart(lastTwoApples)).toMatchObject({ msg: '商品库存不足' })
  expect(await updateCartCount({ id, count: 3 })).toMatchObject({ msg: '商品库存不足' })
  expect((await validRows()).filter(({ sku }) => sku.id === 100302)).toMatchObject([{ count: 2 }])
})

test('several rows are deleted at once, and only from the own cart', async () => {
  // Row 811 belongs to member 10002, so the first member's call must pass over it.
  await deleteCart('801,803,811')
  expect((await validRows()).map(row => row.id)).toEqual([802])
  await backend.signIn(10002)
  expect(await validRows()).toMatchObject([{ id: 811 }])
})
