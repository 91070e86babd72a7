/** One tab of the app at a time does the work. Where the browser has no locks, it is just done. */
export async function inOneTab<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  // A browser that blocks storage refuses locks too; its tabs then share nothing to quarrel over.
  const hasLocks = await navigator.locks?.query().catch(() => undefined)
  return hasLocks ? navigator.locks.request(`voltara:${name}`, work) : work()
}
