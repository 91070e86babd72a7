import { reactive } from 'vue'
import { blankWork, type ShipmentDraft } from './draft'
import { buildExpressOrderPayload } from './payload'
import { hasBegun, serviceTypeOf } from './pickup'
import { isFixed, isPaid, isReady, resetShipmentQuote, type Shipment } from './shipment'

export interface ParcelSendingState extends ShipmentDraft {
  /** The page talks to the backend about one thing at a time, and nothing is edited meanwhile. */
  busy: boolean
  /** The highest number handed out in a `clientId`. */
  shipmentCounter: number
  activeSheet: '' | 'coupon' | 'checkout' | 'agreement'
  parcelSheetClientId: string
  couponSheetClientId: string
  proofSheetClientId: string
}

function startingWith(work: ShipmentDraft): Omit<ParcelSendingState, 'busy'> {
  const numbers = work.shipments.map(({ clientId }) => Number(/^shipment-(\d+)$/.exec(clientId)?.[1] ?? 0))
  const sheets = { activeSheet: '', parcelSheetClientId: '', couponSheetClientId: '', proofSheetClientId: '' } as const
  return { ...work, ...sheets, shipmentCounter: Math.max(1, ...numbers) }
}

export const createSendingState = (): ParcelSendingState => reactive({ ...startingWith(blankWork()), busy: false })

/** Puts other work in place of the page's, and closes the sheets. */
export function takeUpWork(state: ParcelSendingState, work = blankWork()) {
  Object.assign(state, startingWith(work))
}

export const hasAnyFixed = ({ shipments }: ShipmentDraft) => shipments.some(isFixed)

export const areAllPaid = ({ shipments }: ShipmentDraft) => shipments.every(isPaid)

export const areAllReady = ({ shipments }: ShipmentDraft) => shipments.every(isReady)

/** For what is still to be ordered, a slot that has begun is as good as none. */
export const wantsPickupTime = ({ shipments, selectedTime }: ShipmentDraft, now: number) =>
  shipments.some(shipment => !isFixed(shipment)) && (!selectedTime || hasBegun(selectedTime, now))

export const findShipment = ({ shipments }: ShipmentDraft, clientId: string) =>
  shipments.find(shipment => shipment.clientId === clientId)

export const orderPayloadOf = ({ sender, pickupMode, selectedTime }: ShipmentDraft, shipment: Shipment) =>
  buildExpressOrderPayload({ sender, shipment, serviceType: serviceTypeOf(pickupMode), pickupTime: selectedTime })

/**
 * For a quote that the backend refuses to price or to order, perhaps because it has expired: only a new one helps. Those
 * of the other recipients are as old. They stay in sight, and are renewed with it.
 */
export function dropQuote(state: ParcelSendingState, shipment: Shipment, reason: string) {
  if (shipment.quote?.preOrderToken) for (const { quote } of state.shipments) if (quote) quote.preOrderToken = undefined
  resetShipmentQuote(shipment)
  shipment.error = reason
  state.activeSheet = ''
}

/** Does nothing while other work is under way. */
export async function whileBusy(state: ParcelSendingState, work: () => Promise<unknown>) {
  if (state.busy) return
  state.busy = true
  try {
    await work()
  } finally {
    state.busy = false
  }
}
