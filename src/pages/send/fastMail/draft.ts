// The page's work as it is stored. Quotes go stale, so only what has been ordered keeps a price.
import { fieldsOf } from '@/tamsel/helper/record'
import { normalizeParcel } from './parcel'
import { SHIPMENT_ADDRESS_FIELDS, type ShipmentParty } from './party'
import type { PickupMode, PickupTimeOption } from './pickup'
import { createShipment, definedFields, SHIPMENT_ORDER_FIELDS, type Shipment, shipmentPriceFen } from './shipment'

/**
 * A draft with any other version is ignored on reading, so raising this number discards the drafts
 * that are already stored.
 */
const DRAFT_VERSION = 1
/**
 * 'multi' is left out, so work saved in that mode comes back as 'fast'.
 */
const KEPT_MODES: PickupMode[] = ['fast', 'normal', 'large']
const TIME_FIELDS = ['timeType', 'appointStartTime', 'appointEndTime', 'displayText'] as const

export interface ShipmentDraft {
  sender: ShipmentParty | null
  /** Never empty. */
  shipments: Shipment[]
  pickupMode: PickupMode
  selectedTime: PickupTimeOption | null
  agreed: boolean
}

export const blankWork = (): ShipmentDraft => ({
  sender: null,
  shipments: [createShipment('shipment-1')],
  pickupMode: 'fast',
  selectedTime: null,
  agreed: false,
})

const storedParty = (party: ShipmentParty | null) => (party ? definedFields(party, SHIPMENT_ADDRESS_FIELDS) : null)

/**
 * Starts from a blank shipment and copies in what is to be kept, so a field added to `Shipment` is
 * not stored until it is named here. Without an order that means the id, the address and the
 * parcel.
 */
function storedShipment(shipment: Shipment): Shipment {
  const { clientId, address, parcel, order, couponId, couponQuote } = shipment
  const entered = { ...createShipment(clientId, storedParty(address)), parcel: parcel ? normalizeParcel(parcel) : null }
  if (!order) return entered

  const ordered = { ...entered, order: definedFields(order, SHIPMENT_ORDER_FIELDS), couponId: couponId ?? null }
  // Worked out from the full shipment, because the chosen offer, which may hold the price, is not
  // stored.
  const cashPrice = shipmentPriceFen(shipment)
  if (cashPrice === null) return ordered
  const couponPrice = couponQuote?.couponPrice ?? 0
  // The quote has to be there, since `shipmentPriceFen` returns null without one. It takes yuan
  // and the coupon quote takes fen: 1999 is kept as 19.99 and as 1999. On reading, `cashPrice`
  // wins, so a second pass gives 1999 again.
  return { ...ordered, quote: { agentDeductedAmount: cashPrice / 100 }, couponQuote: { cashPrice, couponPrice } }
}

/** Throws for a parcel that is not valid. */
export const serializeShipmentDraft = ({ sender, shipments, pickupMode, selectedTime, agreed }: ShipmentDraft) => ({
  version: DRAFT_VERSION,
  sender: storedParty(sender),
  pickupMode: KEPT_MODES.includes(pickupMode) ? pickupMode : 'fast',
  selectedTime: selectedTime ? definedFields(selectedTime, TIME_FIELDS) : null,
  agreed: agreed === true,
  shipments: shipments.map(storedShipment),
})

/** The work in a stored draft; nothing for one that fails its checks. */
export function readShipmentDraft(stored: unknown): ShipmentDraft | undefined {
  const { version, shipments } = fieldsOf(stored)
  if (version !== DRAFT_VERSION || !Array.isArray(shipments) || shipments.length === 0) return undefined
  const ids = shipments.map(shipment => fieldsOf(shipment).clientId)
  // Shipments are told apart by `clientId`, so a missing, empty or repeated one spoils the draft:
  // two ids 'a' make a set of size 1, which is less than 2.
  if (!ids.every(id => typeof id === 'string' && id) || new Set(ids).size < ids.length) return undefined
  try {
    // The serializer also does the reading: it drops unknown fields and normalizes the rest. It
    // throws for a parcel that weighs '0', and the catch then gives up the whole draft, not just
    // that recipient.
    const { version: _, ...work } = serializeShipmentDraft(stored as ShipmentDraft)
    return work
  } catch {
    return undefined
  }
}
