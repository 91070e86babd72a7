import { computed, getCurrentScope, reactive, ref } from 'vue'
import { usePaymentProof } from '@/biz/personal-qr/use-payment-proof'
import { onShow } from '@/kit/pages'
import { getExpressConfig } from '@/tamsel/api/express'
import { NO_LOADING } from '@/tamsel/api/options'
import { useLoad } from '@/tamsel/composables/use-load'
import { toast } from '@/tamsel/helper/toast'
import { unwrap } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { createQuoting } from './quoting'
import type { Shipment } from './shipment'
import { areAllPaid, areAllReady, createSendingState, takeUpWork } from './state'
import { useEditing } from './use-editing'
import { NOT_AGREED, useOrdering } from './use-ordering'
import { useShipmentDraft } from './use-shipment-draft'
import { computeDeductionTip } from './wording'

const loadExpressConfig = () => unwrap(getExpressConfig(NO_LOADING))

export function useParcelSending(onQuoted?: () => void) {
  const scope = getCurrentScope()
  const user = useUserStore()
  const state = createSendingState()
  const draft = useShipmentDraft(state)
  const editing = useEditing(state)
  const quoting = createQuoting(state, onQuoted)
  const ordering = useOrdering(state, draft)
  const proof = usePaymentProof(ordering.refreshShipmentOrders)
  const isReadingProof = ref(false)
  const config = useLoad(loadExpressConfig, { member: true, refusal: 'failed' })

  const deductionTip = computed(() => computeDeductionTip(config.data?.computeComboMaxRate))

  function startOver() {
    takeUpWork(state)
    draft.saveShipmentDraft()
  }

  /** The main button: it quotes until all are ready, orders until all are paid, and then starts over. */
  async function submitShipments() {
    if (state.busy) return
    if (areAllPaid(state)) return startOver()
    if (!areAllReady(state)) return quoting.quoteShipments()
    if (!state.agreed) return toast(NOT_AGREED)
    const [first, second] = state.shipments
    if (first && !second) return ordering.placeShipmentOrder(first)
    state.activeSheet = 'checkout'
  }

  async function openShipmentProof({ clientId, order }: Shipment) {
    state.proofSheetClientId = clientId
    isReadingProof.value = true
    await proof.read(order?.payOrderId)
    if (state.proofSheetClientId === clientId) isReadingProof.value = false
  }

  function closeSheet() {
    if (!state.busy) state.activeSheet = ''
  }

  onShow(async () => {
    // The draft is named by the member's id, which arrives a moment after the session.
    if (user.isLogin && !user.memberId) await user.getInfo()
    if (!scope?.active) return
    draft.restoreShipmentDraft()
    await ordering.refreshShipmentOrders()
  })

  const own = { state, proof, deductionTip, submitShipments, openShipmentProof, isReadingProof, closeSheet }
  return reactive({ ...editing, ...quoting, ...ordering, ...own })
}

export type ParcelSending = ReturnType<typeof useParcelSending>
