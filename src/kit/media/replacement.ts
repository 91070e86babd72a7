// Apart from the calls themselves, so that start-up can name a replacement without loading any of them.
import type { MediaCalls } from './types'

/** Given the kit's own calls to fall back on, it resolves the calls that take their place. */
type Replacement = (own: MediaCalls) => Promise<MediaCalls>

let replacement: Replacement | undefined

export const mediaReplacement = () => replacement

export function replaceMediaCalls(replace: Replacement) {
  replacement = replace
}
