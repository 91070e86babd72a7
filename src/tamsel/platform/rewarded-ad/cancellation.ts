export interface CancellationToken {
  isCancelled(): boolean
  /** Runs the callback on cancellation, at once when that has happened. The returned function unsubscribes. */
  subscribe(callback: () => void): () => void
}

export function createCancellationToken(): CancellationToken & { cancel(): void } {
  const callbacks = new Set<() => void>()
  let isCancelled = false
  return {
    isCancelled: () => isCancelled,
    subscribe(callback) {
      if (isCancelled) callback()
      else callbacks.add(callback)
      return () => void callbacks.delete(callback)
    },
    cancel() {
      isCancelled = true
      for (const callback of callbacks) callback()
      callbacks.clear()
    },
  }
}
