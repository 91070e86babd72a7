/*
 * Serves the seeded stores: the list gives only each entry's `store`, while a single lookup
 * returns the whole entry or refuses.
 */
import stores from '../../data/stores.json' with { type: 'json' }
import { defineArea, refuse } from '../core/area'

export const findStorefront = (id: unknown) => stores.find(({ store }) => store.id === Number(id))

export default defineArea({
  operations: {
    'GET /product/store/list': () => stores.map(({ store }) => store),
    'GET /product/store/get': ({ query }) => findStorefront(query.id) ?? refuse(1008009000, '店铺不存在'),
  },
})
