import { onScopeDispose } from 'vue'
import { onSignOut } from './on-sign-out'

/**
 * For a tap that is answered later: `const isHere = visit()` before asking, and `isHere()` afterwards. A visit ends
 * with its component, and when its member leaves, which also calls `forget`.
 */
export function useVisit(forget: () => void) {
  let current = 0

  function end() {
    current++
    forget()
  }

  onSignOut(end)
  onScopeDispose(end)

  return () => {
    const mine = current
    return () => mine === current
  }
}
