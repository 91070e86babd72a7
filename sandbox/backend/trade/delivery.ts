/*
 * Lists the pick-up stores, the nearest first when a position is given, and finds one by id for
 * this area and for checkout.
 */
import pickupStores from '../../data/pickup-stores.json' with { type: 'json' }
import { defineArea, findById, refuse } from '../core/area'

interface Position {
  latitude: number
  longitude: number
}

const EARTH_RADIUS_KM = 6371

const radians = (degrees: number) => (degrees * Math.PI) / 180
const haversine = (degrees: number) => Math.sin(radians(degrees) / 2) ** 2

/**
 * The haversine formula for distance on a sphere; the cosines shrink a difference in longitude
 * away from the equator. One degree of latitude on the same meridian gives 111.19 km.
 */
function kilometresBetween(one: Position, other: Position) {
  const narrowing = Math.cos(radians(one.latitude)) * Math.cos(radians(other.latitude))
  const arc = haversine(one.latitude - other.latitude) + narrowing * haversine(one.longitude - other.longitude)
  return Number((2 * EARTH_RADIUS_KM * Math.asin(Math.sqrt(arc))).toFixed(2))
}

export const pickupStoreOf = (id: unknown) => findById(pickupStores, id) ?? refuse(1011006000, '自提门店不存在')

export default defineArea({
  operations: {
    'GET /trade/delivery/pick-up-store/get': ({ query }) => pickupStoreOf(query.id),

    'GET /trade/delivery/pick-up-store/list'({ query }) {
      const here = { latitude: Number(query.latitude), longitude: Number(query.longitude) }
      // Missing coordinates become NaN and count as absent, like 0, 0. The stores then come back
      // in file order, without a distance.
      if (!here.latitude && !here.longitude) return pickupStores
      return pickupStores
        .map(store => ({ ...store, distance: kilometresBetween(here, store) }))
        .sort((one, other) => one.distance - other.distance)
    },
  },
})
