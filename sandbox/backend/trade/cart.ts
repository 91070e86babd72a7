/*
 * Keeps each member's cart and offers the checks that checkout shares with it. A row stores just
 * the SKU's id, the count and the selection; goods, price and stock are looked up whenever the
 * cart is listed, so the list follows the catalogue. Adding and changing a count go through
 * checkBuyable before anything is written.
 */
import type { Cart, CartItem } from '@/tamsel/api/trade/cart'
import type { Id } from '@/tamsel/request'
import { type Member, memberSeed, memberState } from '../core/accounts'
import { type Call, defineArea, findById, listOf, refuse } from '../core/area'
import { nextId, type World } from '../core/world'
import { findSku, type GoodsLine, isOnSale } from '../product/catalogue'

interface CartRow {
  id: number
  skuId: number
  count: number
  selected: boolean
}

const ON_SALE = 1

/**
 * The rows sit inside an object so that removeCartRows can put a new array in their place. Read
 * them through carts each time, as an array held from before a removal is out of date.
 */
const carts = memberState((world, member) => ({ rows: memberSeed<CartRow>(world, member, 'cart') }))

export const goodsLineOf = (world: World, skuId: Id) => findSku(world, skuId) ?? refuse(1008006000, '商品规格不存在')

/**
 * The count is tested first, so zero, negative, fractional and NaN counts are refused before the
 * stock comparison, which they could pass.
 */
export function checkBuyable({ spu, sku }: GoodsLine, count: number) {
  if (!Number.isInteger(count) || count < 1) refuse(400, '购买数量不正确')
  if (!isOnSale(spu)) refuse(1008005003, '商品已下架')
  if (count > sku.stock) refuse(1008006004, '商品库存不足')
}

/**
 * Searches the member's own rows alone, so the id of a row in another cart is refused like an
 * unknown one.
 */
export const cartRowOf = (world: World, member: Member, id: Id) =>
  findById(carts(world, member).rows, id) ?? refuse(1011002000, '购物车中已没有该商品')

/**
 * Ids may arrive as text, hence the conversion. An id that matches no row is passed over without
 * an error.
 */
export function removeCartRows(world: World, member: Member, ids: Id[]) {
  const cart = carts(world, member)
  cart.rows = cart.rows.filter(row => !ids.some(id => Number(id) === row.id))
}

function cartItem(world: World, { skuId, ...row }: CartRow): CartItem {
  const { spu, sku } = goodsLineOf(world, skuId)
  const { id, name, picUrl, status, stock, categoryId } = spu
  return {
    ...row,
    spu: { id, name, picUrl, status, stock, categoryId },
    sku: { id: sku.id, picUrl: sku.picUrl, price: sku.price, stock: sku.stock, properties: sku.properties },
  }
}

/**
 * The SKU's stock decides, not that of the goods as a whole. The row's count isn't compared: 5
 * wanted with 3 in stock still lists as valid, and checkBuyable refuses it at checkout.
 */
const isValid = ({ spu, sku }: CartItem) => spu.status === ON_SALE && sku.stock > 0

export default defineArea({
  operations: {
    'GET /trade/cart/list'({ world, member }): Cart {
      const items = carts(world, member).rows.map(row => cartItem(world, row))
      return { validList: items.filter(isValid), invalidList: items.filter(item => !isValid(item)) }
    },

    'POST /trade/cart/add'({ world, member, body }: Call<{ skuId: Id; count: number }>) {
      const line = goodsLineOf(world, body.skuId)
      const { rows } = carts(world, member)
      const held = rows.find(({ skuId }) => skuId === line.sku.id)
      const count = body.count + (held?.count ?? 0)
      // The added count is checked by itself as well as in the total. With 3 held, adding -1 would
      // make 2 and pass the second check alone.
      checkBuyable(line, body.count)
      checkBuyable(line, count)
      // A repeated SKU keeps its row, id and place in the list, but is selected again even if the
      // member had deselected it.
      if (held) return Object.assign(held, { count, selected: true }).id
      const id = nextId(world)
      rows.unshift({ id, skuId: line.sku.id, count, selected: true })
      return id
    },

    'PUT /trade/cart/update-count'({ world, member, body }: Call<{ id: Id; count: number }>) {
      const row = cartRowOf(world, member, body.id)
      checkBuyable(goodsLineOf(world, row.skuId), body.count)
      row.count = body.count
      return true
    },

    'PUT /trade/cart/update-selected'({ world, member, body }: Call<{ ids: Id[]; selected: boolean }>) {
      const { rows } = carts(world, member)
      // Ids that aren't in the cart are skipped, and the rest are still changed.
      for (const row of body.ids.flatMap(id => findById(rows, id) ?? [])) row.selected = body.selected
      return true
    },

    'DELETE /trade/cart/delete'({ world, member, query }) {
      removeCartRows(world, member, listOf(query.ids))
      return true
    },
  },
})
