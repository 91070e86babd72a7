// Whatever is read while a write is under way may still answer what was before it: the order that has just been closed,
// unpaid.
import { currentTone } from './quiet'

let ended = 0

/** Also one that got no answer, for it may have been carried out. */
export const noteWrite = () => void ++ended

/** Reads once more when a write has ended meanwhile. Not in a loop: what it reads may itself be asked for by a POST. */
export async function readPastWrites<Data>(read: () => Promise<Data>) {
  const alike = currentTone()
  const before = ended
  const data = await read()
  return ended === before ? data : alike(read)
}
