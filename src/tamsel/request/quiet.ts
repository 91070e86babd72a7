// What a page reads again by itself stays in the background: no mask comes over the page, and no toast for a failure.
import type { RequestConfig } from './types'

let isQuiet = false

/** More steps than an answer takes through the promises around its call. */
const STEPS = 100

/** Lasts until the answer has been heard, and no longer: a timer would let the user's next tap come before it. */
async function endTone() {
  for (let step = 0; step < STEPS; step++) await undefined
  isQuiet = false
}

/** What starts now is quiet, and so is whatever goes on with its answers. */
export function quietly<Result>(start: () => Result) {
  isQuiet = true
  try {
    return start()
  } finally {
    isQuiet = false
  }
}

/** Whoever has waited for the answer goes on in the tone of the call, until the browser turns to the next event. */
export function inItsTone<Outcome>(config: RequestConfig, send: (config: RequestConfig) => Promise<Outcome>) {
  const wasQuiet = isQuiet
  const custom = wasQuiet ? { ...config.custom, showLoading: false, showError: false } : config.custom
  return send({ ...config, custom }).finally(() => {
    isQuiet = wasQuiet
    if (wasQuiet) void endTone()
  })
}
