// What a page hands to the one that it opens, when that has no place in an address. It belongs to that one visit: back
// and forward find it again, and the next page that is opened over what remains ends it. It is never stored, so it may
// be private; after a reload the page has only its address to go by.
import type { StackEntry } from './page'

const handovers = new Map<string, unknown>()

/** Comes with each new stack. Whatever was handed to a page outside it is let go of. */
export function handOver(stack: StackEntry[], handover?: unknown) {
  for (const id of handovers.keys()) if (!stack.some(entry => entry.id === id)) handovers.delete(id)
  const opened = stack.at(-1)
  if (opened) handovers.set(opened.id, handover)
}

export const handoverTo = ({ id }: StackEntry) => handovers.get(id)

/** For when the member leaves to whom it all belongs. */
export const forgetHandovers = () => handovers.clear()
