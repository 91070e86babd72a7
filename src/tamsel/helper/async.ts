export const sleep = (ms: number) => new Promise<void>(resolve => setTimeout(resolve, ms))

/** Whoever calls while the work is under way shares its result; the arguments of the first call count. */
export function singleFlight<Input extends unknown[], Result>(work: (...input: Input) => Promise<Result>) {
  let running: Promise<Result> | undefined
  return (...input: Input) => {
    running ??= work(...input).finally(() => {
      running = undefined
    })
    return running
  }
}

/** The promise's own outcome, or `late` once the time is up. */
export function within<Result, Late>(ms: number, promise: Promise<Result>, late: Late) {
  return new Promise<Result | Late>((resolve, reject) => {
    const timer = setTimeout(resolve, ms, late)
    promise.then(resolve, reject).finally(() => clearTimeout(timer))
  })
}

/**
 * Numbers loads, so that only the latest writes anything: `const isLatest = loads.begin()` before asking, and
 * `if (!isLatest()) return` after the answer. `cancel` outdates whatever is under way.
 */
export function latestOnly() {
  let latest = 0
  return {
    begin() {
      const mine = ++latest
      return () => mine === latest
    },
    cancel: () => void ++latest,
  }
}
