// Who sends what to whom, and when it is fetched. Every change resets the quotes that depend on it.
import { computed } from 'vue'
import { usePickers } from '@/biz/address/pickers'
import type { Address } from '@/tamsel/api/member/address'
import { useClock } from '@/tamsel/composables/use-clock'
import { errorText } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import type { ParcelInfo } from './parcel'
import { addressBookEntryToParty, type ShipmentParty } from './party'
import { buildPickupTimeOptions, type PickupMode, pickupTimeText } from './pickup'
import { createShipment, isFixed, isPaid, resetShipmentQuote, type Shipment } from './shipment'
import { findShipment, hasAnyFixed, type ParcelSendingState, wantsPickupTime } from './state'

const HOUR_MS = 3_600_000

/** One incomplete entry spoils the whole answer. */
function partiesOf(entries: Address[]) {
  try {
    return entries.map(addressBookEntryToParty)
  } catch (error) {
    toast(errorText(error, '请在地址簿中补全省市区'))
    return []
  }
}

export function useEditing(state: ParcelSendingState) {
  const { pickAddress, pickAddresses } = usePickers()
  const now = useClock()

  /** What all shipments share cannot change once one of them is ordered. */
  const isFrozen = computed(() => state.busy || hasAnyFixed(state))

  /** Slots come and go with the hour. */
  const hour = computed(() => now.value - (now.value % HOUR_MS))
  const pickupTimes = computed(() => buildPickupTimeOptions(hour.value, state.pickupMode))
  const isTimeWanted = computed(() => wantsPickupTime(state, hour.value))
  const isPickupFrozen = computed(() => state.busy || (hasAnyFixed(state) && !isTimeWanted.value))
  const chosenTimeText = computed(() =>
    state.selectedTime && !isTimeWanted.value ? pickupTimeText(state.selectedTime, hour.value) : '',
  )

  const isRemovable = (shipment: Shipment) => state.shipments.length > 1 && (!isFixed(shipment) || isPaid(shipment))

  function changeShared(change: Partial<ParcelSendingState>) {
    Object.assign(state, change)
    state.shipments.forEach(resetShipmentQuote)
  }

  function changeShipment(clientId: string, change: Partial<Shipment>) {
    const shipment = findShipment(state, clientId)
    if (shipment && !isFixed(shipment)) resetShipmentQuote(Object.assign(shipment, change))
  }

  function addRecipient(address: ShipmentParty) {
    const vacant = state.shipments.find(shipment => !shipment.address && !isFixed(shipment))
    if (vacant) changeShipment(vacant.clientId, { address })
    else state.shipments.push(createShipment(`shipment-${++state.shipmentCounter}`, address))
  }

  const pickParty = (take: (party: ShipmentParty) => void) =>
    pickAddress(({ addressInfo }) => partiesOf([addressInfo]).forEach(take))

  /** For "sender", for a recipient's `clientId`, or "add" for several new recipients. */
  function chooseShipmentAddress(target: string) {
    const recipient = findShipment(state, target)
    if (state.busy || (recipient && isFixed(recipient))) return
    if (target === 'add') pickAddresses(({ addressList }) => partiesOf(addressList ?? []).forEach(addRecipient))
    else if (target !== 'sender') pickParty(address => changeShipment(target, { address }))
    else if (!isFrozen.value) pickParty(sender => changeShared({ sender }))
  }

  function removeShipment(shipment: Shipment) {
    if (state.busy || !isRemovable(shipment)) return
    state.shipments = state.shipments.filter(({ clientId }) => clientId !== shipment.clientId)
  }

  function openParcelSheet(shipment: Shipment) {
    if (!state.busy && !isFixed(shipment)) state.parcelSheetClientId = shipment.clientId
  }

  function applyParcel(parcel: ParcelInfo) {
    changeShipment(state.parcelSheetClientId, { parcel })
    state.parcelSheetClientId = ''
  }

  function choosePickupMode(pickupMode: PickupMode) {
    if (!isFrozen.value && pickupMode !== state.pickupMode) changeShared({ pickupMode, selectedTime: null })
  }

  function selectPickupTime(index: number) {
    if (!isPickupFrozen.value) changeShared({ selectedTime: pickupTimes.value[index] ?? null })
  }

  const parties = { chooseShipmentAddress, isRemovable, removeShipment }
  const pickup = { isFrozen, pickupTimes, chosenTimeText, isPickupFrozen, choosePickupMode, selectPickupTime }
  return { ...parties, ...pickup, openParcelSheet, applyParcel }
}
