import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { useCartStore } from '@/tamsel/stores/cart'
import { checkoutCart, hasDeliveryConflict } from './checkout'

const backend = useStandIn()

test.each([
  ['1', false],
  ['1 2', true],
  ['12 23 13', false],
  ['1 12 2', true],
])('goods with the delivery types %s conflict: %s', (types, conflicts) => {
  const goods = types.split(' ').map(digits => ({ deliveryTypes: [...digits].map(Number) }))
  expect(hasDeliveryConflict(goods)).toBe(conflicts)
})

test('nothing selected is refused', async () => {
  expect(await checkoutCart([])).toEqual({ refusal: '请先选择商品' })
})

test.each([{ status: 0 }, { answer: { code: 0, data: [] } }, { answer: { code: 0, data: null } }])(
  'goods that cannot be read are refused: %j',
  async fault => {
    await backend.signIn()
    const cart = useCartStore()
    await cart.getList()
    await backend.fail('/product/spu/list-by-ids', { ...fault, times: 9 })
    expect(await checkoutCart(cart.list.slice(0, 1))).toEqual({ refusal: '未找到商品信息' })
  },
)
