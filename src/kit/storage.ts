// Synchronous key-value storage that keeps types. Every call throws when the browser's storage is full or blocked.

const PREFIX = 'voltara:'

/** Drops what can be had again. */
let makeRoom: (() => void) | undefined

/** A write that finds the storage full lets `drop` make room, and tries once more. */
export function onStorageFull(drop: () => void) {
  makeRoom = drop
}

function write(key: string, json: string) {
  try {
    localStorage.setItem(PREFIX + key, json)
  } catch (error) {
    const drop = makeRoom
    if (!drop) throw error
    // What it writes itself must not call it again.
    makeRoom = undefined
    try {
      drop()
    } finally {
      makeRoom = drop
    }
    localStorage.setItem(PREFIX + key, json)
  }
}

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

/** For what must go on when storage is blocked: this read then finds nothing, and never throws. */
export function peekStorage<Value = unknown>(key: string): Value | '' {
  try {
    return getStorage<Value>(key)
  } catch {
    return ''
  }
}

export const isFlagStored = (key: string) => peekStorage(key) === true

export function setStorage(key: string, value: unknown) {
  if (value === undefined) removeStorage(key)
  else write(key, JSON.stringify(value))
}

/** For a value that the app can do without after a restart: a failure is logged, not thrown. */
export function offerStorage(key: string, value: unknown) {
  try {
    setStorage(key, value)
  } catch (error) {
    console.warn(`[Storage] "${key}" could not be stored`, error)
  }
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

/** Hears whatever another tab of the browser stores or removes. A tab that is asleep hears it late. */
export const onStorageChange = (follow: () => void) => addEventListener('storage', follow)

/** The same storage for libraries that bring their own JSON. */
export const jsonStorage = {
  getItem: (key: string) => localStorage.getItem(PREFIX + key),
  setItem: write,
}

/** For what belongs to this tab alone: it outlasts a reload, and ends with the tab. */
export const tabStorage = {
  getItem: (key: string) => sessionStorage.getItem(PREFIX + key),
  setItem: (key: string, json: string) => sessionStorage.setItem(PREFIX + key, json),
}

export function clearTabStorage() {
  try {
    for (const key of Object.keys(sessionStorage)) if (key.startsWith(PREFIX)) sessionStorage.removeItem(key)
  } catch {
    // Where it is blocked, it is empty.
  }
}
