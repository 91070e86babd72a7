import { onScopeDispose } from 'vue'

/** An app-wide event, typed where it is declared: `const SELECT_ADDRESS = defineEvent<Address>('SELECT_ADDRESS')`. */
export function defineEvent<Payload = void>(name: string) {
  const listeners = new Set<(payload: Payload) => void>()

  /** Listens until the returned function is called or the calling component goes. */
  function on(listener: (payload: Payload) => void) {
    const off = () => void listeners.delete(listener)
    listeners.add(listener)
    onScopeDispose(off, true)
    return off
  }

  function emit(payload: Payload) {
    for (const listener of [...listeners]) {
      try {
        listener(payload)
      } catch (error) {
        console.error(`[Events] A listener of ${name} failed`, error)
      }
    }
  }

  return { on, emit }
}
