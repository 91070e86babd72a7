// What the simulated phone remembers lies in the browser's storage, beside the app's own keys: it outlives a restart
// of the app as a real host's state does, and a test can prepare it before the app's first start.

export const MEMORY_PREFIX = 'phone:'

export function recall<Value>(name: string, usual: Value): Value {
  const json = localStorage.getItem(MEMORY_PREFIX + name)
  return json === null ? usual : JSON.parse(json)
}

/** Without a value the phone forgets, and is its usual self again. */
export function remember(name: string, value?: unknown) {
  if (value === undefined) localStorage.removeItem(MEMORY_PREFIX + name)
  else localStorage.setItem(MEMORY_PREFIX + name, JSON.stringify(value))
}
