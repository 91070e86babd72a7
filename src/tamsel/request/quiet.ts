// What a page reads again by itself stays in the background: no mask comes over the page, no toast tells of a failure,
// and nobody is asked to sign in for it.

let isQuiet = false

function inTone<Result>(quiet: boolean, start: () => Result) {
  const outer = isQuiet
  isQuiet = quiet
  try {
    return start()
  } finally {
    isQuiet = outer
  }
}

/** Whether what starts now has been asked for by nobody. */
export const startsQuietly = () => isQuiet

/** The calls that `start` makes at once stay in the background. What it awaits first goes on with `currentTone`. */
export const quietly = <Result>(start: () => Result) => inTone(true, start)

/**
 * For work of several steps, which may be done quietly or not. Taken before the first `await`, it makes the later calls
 * in the tone of the first:
 *
 *     const alike = currentTone()
 *     const order = await unwrap(getOrder(id))
 *     const payment = await alike(() => unwrap(getPayOrder(order.payOrderId)))
 */
export function currentTone() {
  const quiet = isQuiet
  return <Result>(start: () => Result) => inTone(quiet, start)
}
