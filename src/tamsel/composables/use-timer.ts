import { onScopeDispose } from 'vue'

/** One timer that ends with its component. Starting it again replaces what was waiting. */
export function useTimer() {
  let handle: ReturnType<typeof setTimeout> | undefined
  let isDisposed = false

  const stop = () => clearTimeout(handle)

  function after(ms: number, callback: () => void) {
    stop()
    // An answer that arrives after the page has gone must not start its poll again.
    if (!isDisposed) handle = setTimeout(callback, ms)
  }

  function every(ms: number, callback: () => void) {
    after(ms, () => {
      every(ms, callback)
      callback()
    })
  }

  onScopeDispose(() => {
    isDisposed = true
    stop()
  })

  return { after, every, stop }
}
