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

  /** Answers whether anybody was listening. */
  function emit(payload: Payload) {
    const hearers = [...listeners]
    for (const listener of hearers) {
      try {
        listener(payload)
      } catch (error) {
        console.error(`[Events] A listener of ${name} failed`, error)
      }
    }
    return hearers.length > 0
  }

  return { on, emit }
}
