/*
 * Builds the request body from a sender, one shipment and a pickup time, checking each on the way.
 * Parties come first, then the parcel, the time and the service type, and the first gap throws a
 * message meant for the user. Callers can therefore build a body just to learn what is missing.
 * The shipment's quote, offer and coupon are optional, so the same function serves before and
 * after quoting.
 */
import { type ExpressOrderPayload, PICKUP_TIME_TYPE } from '@/tamsel/api/express'
import { textOf } from '@/tamsel/helper/text'
import { cubicMetresOf, normalizeParcel } from './parcel'
import { partyAddressText, SHIPMENT_ADDRESS_FIELDS, type ShipmentParty } from './party'
import { hasBegun, type PickupTimeOption } from './pickup'
import type { Shipment } from './shipment'

const PARCEL_PRODUCT_ID = 106
const ROLE_NAMES = { sender: '寄件人', receiver: '收件人' }

/**
 * Picks the keys of the payload that begin with the role, so the computed names below are typed as
 * the real fields.
 */
type PartyFields<Role extends string> = Record<Extract<keyof ExpressOrderPayload, `${Role}${string}`>, string>

/** `name` goes out as `senderName` or `receiverName`, and so on. */
export function toPartyFields<Role extends keyof typeof ROLE_NAMES>(party: ShipmentParty | null, role: Role) {
  // A field of blanks counts as missing, as the text is trimmed before the test.
  if (!party || SHIPMENT_ADDRESS_FIELDS.some(field => !textOf(party[field])))
    throw new Error(`请先选择完整的${ROLE_NAMES[role]}地址`)
  const named = (field: string) => role + field.charAt(0).toUpperCase() + field.slice(1)
  return Object.fromEntries([
    ...SHIPMENT_ADDRESS_FIELDS.map(field => [named(field), textOf(party[field])]),
    [named('fullAddress'), partyAddressText(party)],
  ]) as PartyFields<Role>
}

function toTimeFields(option: Partial<PickupTimeOption> | null) {
  // An absent type has to become NaN: `Number('')` is 0, which would pass the checks below as a
  // real type.
  const timeType = textOf(option?.timeType) ? Number(option?.timeType) : Number.NaN
  // Times left over from an earlier appointment are blanked, so they cannot contradict the type.
  if (timeType === PICKUP_TIME_TYPE.AS_SOON_AS_POSSIBLE) return { timeType, appointStartTime: '', appointEndTime: '' }
  const [appointStartTime, appointEndTime] = [option?.appointStartTime, option?.appointEndTime].map(textOf)
  const isComplete = Number.isInteger(timeType) && timeType >= 0 && appointStartTime && appointEndTime
  // An appointment that was valid when it was picked fails here once its start has passed, so a
  // page left open, or a restored draft, makes the user choose again.
  if (!isComplete || hasBegun({ appointStartTime }, Date.now())) throw new Error('请先选择完整的期望上门时间')
  return { timeType, appointStartTime, appointEndTime }
}

interface PayloadSources {
  sender: ShipmentParty | null
  shipment: Shipment
  /** The pickup mode's; the chosen offer's own outweighs it. */
  serviceType?: string
  pickupTime: Partial<PickupTimeOption> | null
}

/** The one body of quote, coupon quote and order. It throws the first thing that the user has yet to fill in. */
export function buildExpressOrderPayload({
  sender,
  shipment,
  pickupTime,
  ...mode
}: PayloadSources): ExpressOrderPayload {
  const { address, quote, selectedService: offer, couponId } = shipment
  const parties = { ...toPartyFields(sender, 'sender'), ...toPartyFields(address, 'receiver') }
  const parcel = normalizeParcel(shipment.parcel)
  const time = toTimeFields(pickupTime)
  // `||` rather than `??`, so that an offer with an empty service type falls back to the pickup
  // mode's.
  const serviceType = textOf(offer?.serviceType || mode.serviceType)
  if (!serviceType) throw new Error('请先选择寄件方式')

  // The order of the spreads matters: `goodsVolume` must follow the parcel to replace "30*20*10"
  // with "0.006" cubic metres. Fields of a missing quote or offer stay undefined.
  return {
    ...parties,
    ...parcel,
    goodsVolume: cubicMetresOf(parcel),
    productId: PARCEL_PRODUCT_ID,
    preOrderToken: quote?.preOrderToken,
    serviceType,
    itemCode: offer?.itemCode,
    itemId: offer?.itemId,
    itemVersion: offer?.itemVersion,
    designatedProviderId: offer?.designatedProviderId || offer?.providerCode,
    ...time,
    couponUserIds: couponId === null ? [] : [couponId],
  }
}
