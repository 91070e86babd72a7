import { ref, shallowRef, watch } from 'vue'
import { onHide } from '@/kit/pages'
import type { QuantumActionKind } from '@/tamsel/api/energy/quantum'
import { readBurnAmount } from './burn'
import { type QuantumDialog, quantumDialogOf } from './dialogs'
import type { QuantumComputer } from './use-quantum-computer'

/** The confirmation that every action passes. It closes whatever the result: a toast or the notice bar tells that. */
export function useQuantumDialog({ snapshot, now, owner, busy, blocked, execute }: QuantumComputer) {
  const dialog = shallowRef<QuantumDialog>()
  const dialogError = ref('')
  const burnAmount = ref('')

  function dismiss() {
    dialog.value = undefined
  }

  function openQuantumDialog(kind: QuantumActionKind) {
    if (blocked.value || !snapshot.value) return
    dialogError.value = ''
    burnAmount.value = ''
    dialog.value = quantumDialogOf(kind, snapshot.value, now.value)
  }

  function closeQuantumDialog() {
    if (!busy.value) dismiss()
  }

  /** A burn is checked against the newest balance, not that of the moment when the dialog opened. */
  function bodyOf({ kind, data }: QuantumDialog) {
    if (kind !== 'burn' || !snapshot.value) return data
    const { amount, error = '' } = readBurnAmount(burnAmount.value, snapshot.value)
    dialogError.value = error
    return amount ? { amount } : undefined
  }

  async function confirmQuantumDialog() {
    const confirmed = dialog.value
    if (!confirmed || blocked.value || confirmed.unavailableReason) return
    const body = bodyOf(confirmed)
    if (!body) return
    await execute(confirmed.kind, body)
    if (dialog.value === confirmed) dismiss()
  }

  watch(owner, dismiss)
  onHide(dismiss)

  return { dialog, dialogError, burnAmount, openQuantumDialog, closeQuantumDialog, confirmQuantumDialog }
}
