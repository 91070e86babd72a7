import { readonly, ref } from 'vue'
import { moveUnderWay } from '@/kit/pages'

/**
 * An action that ignores taps while it is open, and until the page that it leads to is seen:
 * `const { run: save, busy } = useAction(saveAddress)`.
 * With `isFinal` it stays closed for good after such a result, as an order that has been placed must.
 */
export function useAction<Input extends unknown[], Result>(
  action: (...input: Input) => Promise<Result>,
  { isFinal }: { isFinal?: (result: Result) => boolean } = {},
) {
  const busy = ref(false)

  async function run(...input: Input) {
    if (busy.value) return undefined
    busy.value = true
    let staysClosed = false
    try {
      const result = await action(...input)
      staysClosed = isFinal?.(result) ?? false
      return result
    } finally {
      await moveUnderWay()
      busy.value = staysClosed
    }
  }

  return { run, busy: readonly(busy) }
}
