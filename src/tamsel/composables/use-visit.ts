import { onScopeDispose } from 'vue'
import { onMemberChange } from './on-member-change'

/**
 * For a tap that is answered later: `const isHere = visit()` before asking, and `isHere()` afterwards. A visit ends
 * with its component, and with a change of member, which also calls `forget`.
 */
export function useVisit(forget: () => void) {
  let current = 0

  function end() {
    current++
    forget()
  }

  onMemberChange(end)
  onScopeDispose(end)

  return () => {
    const mine = current
    return () => mine === current
  }
}
