import { computed, shallowRef, watch } from 'vue'
import { usePage } from '@/kit/pages'
import type { PayRoute } from '@/tamsel/platform/pay/routes'
import { redirect } from '@/tamsel/router'

/**
 * Replaces the cashier, once. An answer may come after the user has gone elsewhere, and must not replace that page:
 * the move waits until the cashier is uppermost again, and ends with it.
 */
export function useExit() {
  const page = usePage()
  const route = shallowRef<PayRoute>()

  watch(
    () => page.isTop && route.value,
    due => due && redirect(due.path, due.params),
  )

  function leave(to: PayRoute) {
    route.value ??= to
  }

  return { leave, isLeaving: computed(() => route.value !== undefined) }
}
