import { computed, watch } from 'vue'
import { onHide, onUnload } from '@/kit/pages'
import { peekStorage, setStorage } from '@/kit/storage'
import { onSignIn } from '@/tamsel/composables/on-member-change'
import { getTenantId } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { readShipmentDraft, serializeShipmentDraft } from './draft'
import { areAllPaid, type ParcelSendingState, takeUpWork } from './state'

/**
 * Keeps the page's work across visits and payments, for each member. After a payment a second parcel page opens over
 * the first. Only the page that has seen what is stored may write: the older one would bring back a paid recipient
 * as unordered, so it takes up the stored draft instead when it shows again.
 */
export function useShipmentDraft(state: ParcelSendingState) {
  const user = useUserStore()
  /** The draft that this page has last read or written. */
  let seen = { key: '', json: '' }

  const shipmentDraftKey = computed(() => {
    const { memberId } = user
    return memberId
      ? `express-shipment-draft:v1:${encodeURIComponent(getTenantId())}:${encodeURIComponent(memberId)}`
      : ''
  })

  function stored() {
    const key = shipmentDraftKey.value
    const draft = key && peekStorage(key)
    return { key, draft, json: draft ? JSON.stringify(draft) : '' }
  }

  function isUpToDate() {
    const { key, json } = stored()
    return key === seen.key && json === seen.json
  }

  function restoreShipmentDraft() {
    // After a lapse it stays on screen, but a restart brings it back only once its member is there to see it.
    const isLapsed = !!shipmentDraftKey.value && !user.isLogin
    if (isLapsed || isUpToDate()) return
    const { draft, ...now } = stored()
    seen = now
    takeUpWork(state, readShipmentDraft(draft))
  }

  /** Whether the draft was written, or removed because nothing is left to do. */
  function saveShipmentDraft() {
    if (!seen.key || !isUpToDate()) return false
    const isUntouched = !state.sender && state.shipments.every(({ address }) => !address)
    try {
      setStorage(seen.key, isUntouched || areAllPaid(state) ? undefined : serializeShipmentDraft(state))
      seen = stored()
      return true
    } catch (error) {
      console.warn('[Parcels] The draft was not saved', error)
      return false
    }
  }

  watch(shipmentDraftKey, restoreShipmentDraft)
  onSignIn(restoreShipmentDraft)
  onHide(saveShipmentDraft)
  onUnload(saveShipmentDraft)

  return { shipmentDraftKey, restoreShipmentDraft, saveShipmentDraft }
}

export type ShipmentDraftKeeper = ReturnType<typeof useShipmentDraft>
