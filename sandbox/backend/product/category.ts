/*
 * Serves the seeded categories as they are, whole or picked by the ids asked for.
 */
import categories from '../../data/categories.json' with { type: 'json' }
import { defineArea, findByIds } from '../core/area'

export default defineArea({
  operations: {
    'GET /product/category/list': () => categories,
    'GET /product/category/list-by-ids': ({ query }) => findByIds(categories, query.ids),
  },
})
