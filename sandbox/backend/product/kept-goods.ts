/*
 * Keeps each member's favourites and footprints in two separate lists with the same rules, and
 * serves both. Favourites change through the operations here; footprints are added elsewhere,
 * through the exported `footprintsOf`, and are only read and deleted here.
 */
import type { BrowseHistoryRecord } from '@/tamsel/api/product/history'
import { type Member, memberSeed, memberState } from '../core/accounts'
import { type Call, defineArea, pageOf, refuse } from '../core/area'
import { nextId, type World } from '../core/world'
import { findSpu, type Goods } from './catalogue'

/** A member's favourites or footprints: every goods item at most once, the latest first. */
class KeptGoods {
  private rows: { id: number; spu: Goods }[] = []

  constructor(private readonly world: World) {}

  has(spuId: unknown) {
    return this.rows.some(({ spu }) => spu.id === Number(spuId))
  }

  add(spuId: unknown) {
    // The lookup comes before the removal, so refusing an unknown id leaves the list as it was.
    // Adding an item again moves it to the front under a new row id.
    const row = { id: nextId(this.world), spu: findSpu(this.world, spuId) ?? refuse(1008005000, '商品不存在') }
    this.remove([spuId])
    this.rows.unshift(row)
    return row.id
  }

  /**
   * Ids may come as strings or numbers, hence the conversion. Ids that are not in the list are
   * passed over.
   */
  remove(spuIds: readonly unknown[]) {
    this.rows = this.rows.filter(({ spu }) => !spuIds.map(Number).includes(spu.id))
  }

  clear() {
    this.rows = []
  }

  records(): BrowseHistoryRecord[] {
    // Rows hold the goods item itself, so name and price are read at the time of asking, not as
    // they were when it was added.
    return this.rows.map(({ id, spu }) => {
      const { picUrl, price, introduction } = spu
      return { id, spuId: spu.id, spuName: spu.name, picUrl, price, introduction }
    })
  }
}

const seededFrom = (list: 'favorites' | 'history') => (world: World, member: Member) => {
  const kept = new KeptGoods(world)
  // `add` puts each item in front, so the seed is walked backwards to keep its order: for [A, B],
  // B goes in first and A ends up on top.
  for (const spuId of memberSeed(world, member, list).reverse()) kept.add(spuId)
  return kept
}

const favoritesOf = memberState(seededFrom('favorites'))
export const footprintsOf = memberState(seededFrom('history'))

export default defineArea({
  operations: {
    'GET /product/favorite/page': ({ world, member, query }) => pageOf(favoritesOf(world, member).records(), query),

    'GET /product/favorite/exits': ({ world, member, query }) => favoritesOf(world, member).has(query.spuId),

    'POST /product/favorite/create': ({ world, member, body }: Call<{ spuId: number }>) =>
      favoritesOf(world, member).add(body.spuId),

    'DELETE /product/favorite/delete'({ world, member, body }: Call<{ spuId: number }>) {
      favoritesOf(world, member).remove([body.spuId])
      return true
    },

    'GET /product/browse-history/page': ({ world, member, query }) =>
      pageOf(footprintsOf(world, member).records(), query),

    'DELETE /product/browse-history/delete'({ world, member, body }: Call<{ spuIds: number[] }>) {
      footprintsOf(world, member).remove(body.spuIds)
      return true
    },

    'DELETE /product/browse-history/clean'({ world, member }) {
      footprintsOf(world, member).clear()
      return true
    },
  },
})
