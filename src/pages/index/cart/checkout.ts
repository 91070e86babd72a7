import { type GoodsSpu, getSpuListByIds } from '@/tamsel/api/product/spu'
import type { CartItem } from '@/tamsel/api/trade/cart'
import type { OrderConfirmPayload } from '@/tamsel/api/trade/order'
import { dataOf } from '@/tamsel/request'

type Deliverable = Pick<GoodsSpu, 'deliveryTypes'>

const shareDelivery = (one: Deliverable, other: Deliverable) =>
  one.deliveryTypes?.some(type => other.deliveryTypes?.includes(type))

/** Goods are compared in pairs: {1, 2}, {2, 3} and {1, 3} pass, though no type is common to all three. */
export const hasDeliveryConflict = (goods: readonly Deliverable[]) =>
  goods.some((one, index) => goods.slice(index + 1).some(other => !shareDelivery(one, other)))

/** What the confirm page needs to order these rows, or why they cannot be ordered together. */
export async function checkoutCart(
  rows: readonly CartItem[],
): Promise<{ payload: OrderConfirmPayload } | { refusal: string }> {
  if (rows.length === 0) return { refusal: '请先选择商品' }
  const items = rows.map(({ id, count, sku, spu }) => ({
    skuId: sku.id,
    count,
    cartId: id,
    categoryId: spu.categoryId,
  }))

  const goods = await dataOf(getSpuListByIds(rows.map(({ spu }) => spu.id)))
  if (!goods?.length) return { refusal: '未找到商品信息' }
  if (hasDeliveryConflict(goods)) return { refusal: '选中商品支持的配送方式冲突，不允许提交' }
  return { payload: { items } }
}
