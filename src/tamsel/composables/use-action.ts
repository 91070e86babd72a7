import { readonly, ref } from 'vue'
import { moveUnderWay } from '@/kit/pages'

/** A quick answer comes between the two halves of a double tap. */
const DOUBLE_TAP_MS = 1000

/**
 * An action that ignores taps while it is open, and until the page that it leads to is seen:
 * `const { run: save, busy } = useAction(saveAddress)`.
 * With `isFinal` it stays closed for good after such a result, as an order that has been placed must.
 * With `isDone` it takes no tap for a second after such a result. That is for a form which stays open: the second half of
 * a double tap would send it again, or agree to what the first has just brought.
 */
export function useAction<Input extends unknown[], Result>(
  action: (...input: Input) => Promise<Result>,
  { isFinal, isDone }: { isFinal?: (result: Result) => boolean; isDone?: (result: Result) => boolean } = {},
) {
  const busy = ref(false)
  let doneAt = -Infinity

  async function run(...input: Input) {
    if (busy.value || performance.now() - doneAt < DOUBLE_TAP_MS) return undefined
    busy.value = true
    let staysClosed = false
    try {
      const result = await action(...input)
      staysClosed = isFinal?.(result) ?? false
      if (isDone?.(result)) doneAt = performance.now()
      return result
    } finally {
      await moveUnderWay()
      busy.value = staysClosed
    }
  }

  return { run, busy: readonly(busy) }
}
