// Synchronous key-value storage that keeps types. Every call throws when the browser's storage is full or blocked.

const PREFIX = 'voltara:'

/** The stored value, or the empty text when there is none. */
export function getStorage<Value = unknown>(key: string): Value | '' {
  const json = localStorage.getItem(PREFIX + key)
  if (json === null) return ''
  try {
    return JSON.parse(json)
  } catch {
    return ''
  }
}

/** Whether `true` is stored. For start-up, which must go on when storage is blocked: the one read that never throws. */
export function isFlagStored(key: string) {
  try {
    return getStorage(key) === true
  } catch {
    return false
  }
}

export function setStorage(key: string, value: unknown) {
  if (value === undefined) removeStorage(key)
  else localStorage.setItem(PREFIX + key, JSON.stringify(value))
}

export function removeStorage(key: string) {
  localStorage.removeItem(PREFIX + key)
}

/** The stored keys, and the room they take in kB. */
export function getStorageInfo() {
  const entries = Object.entries<string>(localStorage).filter(([key]) => key.startsWith(PREFIX))
  const characters = entries.reduce((sum, [key, json]) => sum + key.length + json.length, 0)
  return { keys: entries.map(([key]) => key.slice(PREFIX.length)), currentSize: Math.ceil((characters * 2) / 1024) }
}

/** The same storage for libraries that bring their own JSON. */
export const jsonStorage = {
  getItem: (key: string) => localStorage.getItem(PREFIX + key),
  setItem: (key: string, json: string) => localStorage.setItem(PREFIX + key, json),
}
