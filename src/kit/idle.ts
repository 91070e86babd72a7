import { isOnline } from './device'

const LOOK_EVERY_MS = 300
/** A page that polls, or whose picture hangs, never falls quiet. */
const MOST_LOOKS = 16

const isOnItsWay = (picture: HTMLImageElement) => !picture.complete && picture.loading !== 'lazy'

/** Resolves when the line has fallen quiet: for fetching what may be wanted next without delaying what is wanted now. */
export async function whenIdle() {
  let hasArrived = false
  const arrivals = new PerformanceObserver(() => {
    hasArrived = true
  })
  arrivals.observe({ entryTypes: ['resource'] })
  for (let looks = 0; looks < MOST_LOOKS; looks++) {
    hasArrived = false
    await new Promise(resolve => setTimeout(resolve, LOOK_EVERY_MS))
    if (!hasArrived && ![...document.images].some(isOnItsWay)) break
  }
  arrivals.disconnect()
}

/** Not without a line, and not for a user who has asked the phone to save data. */
export function mayFetchAhead() {
  const { connection } = navigator as { connection?: { saveData?: boolean } }
  return isOnline() && !connection?.saveData
}
