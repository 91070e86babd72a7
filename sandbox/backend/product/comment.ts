/*
 * Serves pages of a goods item's comments, filtered by stars and sorted with the latest first.
 */
import type { GoodsComment } from '@/tamsel/api/product/comment'
import commentSeeds from '../../data/comments.json' with { type: 'json' }
import { defineArea, pageOf } from '../core/area'
import { seeded } from '../core/seed'
import { worldState } from '../core/world'

export const comments = worldState(world => seeded<GoodsComment[]>(world, commentSeeds))

/** The stars that each filter lets through: all, good, neutral, bad. */
const STARS_BY_TYPE = [[1, 2, 3, 4, 5], [4, 5], [3], [1, 2]]

export default defineArea({
  operations: {
    'GET /product/comment/page'({ world, query }) {
      // A missing type means 0, all stars. A type outside the table gives no stars and so an empty
      // page.
      const stars = STARS_BY_TYPE[Number(query.type ?? 0)] ?? []
      // `filter` makes a new array, so sorting leaves the stored order alone.
      const newestFirst = comments(world)
        .filter(({ spuId, scores }) => spuId === Number(query.spuId) && stars.includes(scores))
        .sort((one, other) => other.createTime - one.createTime)
      return pageOf(newestFirst, query)
    },
  },
})
