import { SPU_STATUS } from '@/tamsel/api/product/spu'
import type { CartItem } from '@/tamsel/api/trade/cart'

/** Why a row cannot be bought; nothing when it can. Its own SKU may be sold out while others of the goods are not. */
export function unavailableReason({ spu, sku }: CartItem) {
  if (spu.status !== SPU_STATUS.ON_SALE) return '该商品已下架'
  return spu.stock <= 0 || sku.stock <= 0 ? '该商品无库存' : undefined
}
