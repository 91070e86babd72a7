// Every entry of the browser's history carries the whole stack, so that any of them can be rebuilt after a reload.
import type { StackEntry } from './page'

interface Snapshot {
  /** Rises with every relaunch. Entries of an earlier epoch still lie ahead in the history, but are dead. */
  epoch: number
  stack: StackEntry[]
  /** A second entry for the only page. It is there while a popup is open, so that Back has a step to take in the app. */
  isSpare?: boolean
}

/** How long to wait for a move that the browser ignores because its history no longer reaches that far. */
const TRAVEL_LIMIT_MS = 1000

let epoch = 0
let stepOffSpare: Promise<void> | undefined
let onArrival: (() => void) | undefined

export const readSnapshot = (): Snapshot | undefined => (history.state?.stack ? history.state : undefined)
export const isDead = (snapshot: Snapshot) => snapshot.epoch !== epoch

export function writeSnapshot(how: 'pushState' | 'replaceState', stack: StackEntry[]) {
  history[how]({ epoch, stack } satisfies Snapshot, '', stack.at(-1)?.url)
}

export const isOnSpareEntry = () => readSnapshot()?.isSpare === true

export function addSpareEntry(stack: StackEntry[]) {
  history.pushState({ epoch, stack, isSpare: true } satisfies Snapshot, '')
}

export async function leaveSpareEntry() {
  if (!isOnSpareEntry()) return
  // Whoever asks meanwhile waits for the same step: a second one would leave the app.
  stepOffSpare ??= travel(-1)
  await stepOffSpare
  stepOffSpare = undefined
  // The browser has ignored the move: the entry becomes the page's own.
  if (isOnSpareEntry()) history.replaceState({ ...readSnapshot(), isSpare: false }, '')
}

export function startEpoch() {
  epoch++
}

/** `history.go` also counts the steps made inside frames; where the browser lists our own entries, those are skipped. */
function goByOwnEntries(steps: number) {
  const own: Navigation | undefined = window.navigation
  const target = own?.currentEntry && own.entries()[own.currentEntry.index + steps]
  if (target) own.traverseTo(target.key).committed?.catch(() => onArrival?.())
  else history.go(steps)
}

export function travel(steps: number) {
  return new Promise<void>(resolve => {
    if (steps === 0) return resolve()
    const timer = setTimeout(() => onArrival?.(), TRAVEL_LIMIT_MS)
    onArrival = () => {
      clearTimeout(timer)
      onArrival = undefined
      resolve()
    }
    goByOwnEntries(steps)
  })
}

/** Takes over the history. `onUserMove` hears of the moves that we did not make ourselves. */
export function followHistory(onUserMove: () => void) {
  history.scrollRestoration = 'manual'
  epoch = readSnapshot()?.epoch ?? 0
  addEventListener('popstate', () => (onArrival ?? onUserMove)())
}
