import type { ExpressOrderPayload } from '@/tamsel/api/express'
import seeds from '../../data/parcels.json' with { type: 'json' }

/** A bulky parcel is charged as if a cubic metre weighed this many kg. */
const KG_PER_CUBIC_METRE = 125
const QUICK_PICKUP_FEN = 200

function distanceRate({ senderProvince, senderCity, receiverProvince, receiverCity }: ExpressOrderPayload) {
  if (senderProvince !== receiverProvince) return 1.6
  return senderCity === receiverCity ? 1 : 1.2
}

/** What each courier asks for this shipment, the cheapest first. */
export function faresFor(shipment: ExpressOrderPayload) {
  const kg = Math.ceil(Math.max(Number(shipment.goodsWeight), Number(shipment.goodsVolume) * KG_PER_CUBIC_METRE))
  const pickupFen = shipment.serviceType === 'two_hour' ? QUICK_PICKUP_FEN : 0
  return seeds.couriers
    .map(({ code, name, firstKgFen, nextKgFen, selectable = true }) => ({
      code,
      name,
      selectable,
      fen: Math.round(((firstKgFen + (kg - 1) * nextKgFen) * distanceRate(shipment)) / 10) * 10 + pickupFen,
    }))
    .sort((one, other) => one.fen - other.fen)
}

export type Fare = ReturnType<typeof faresFor>[number]
