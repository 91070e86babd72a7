import { expect, type Page } from '@playwright/test'

/** The stand-in's answer to an operation that it lacks. */
const NO_OPERATION = '"code":501'

/** Follows the page's requests: what went wrong with them, and when all but the ignored kinds have come to rest. */
export function watchRequests(page: Page, { ignored = ['media'] } = {}) {
  const faults: string[] = []
  const open = new Set<unknown>()
  let lastChange = 0
  function end(request: unknown) {
    if (open.delete(request)) lastChange = Date.now()
  }
  page.on('request', request => ignored.includes(request.resourceType()) || open.add(request))
  page.on('requestfinished', end)
  page.on('requestfailed', end)
  page.on('response', async response => {
    const request = response.request()
    const body = request.resourceType() === 'fetch' ? await response.text().catch(() => '') : ''
    const isMissing = response.status() === 404 || body.includes(NO_OPERATION)
    if (isMissing && request.method() !== 'HEAD') faults.push(response.url())
  })

  /** Waits until none has been open for so long, which covers the time from an answer to the call that it leads to. */
  async function atRest(quietMs: number) {
    const asked = Date.now()
    const isQuiet = () => open.size === 0 && Date.now() - Math.max(asked, lastChange) > quietMs
    await expect.poll(isQuiet, { intervals: [50] }).toBe(true)
  }

  return { faults, atRest }
}

/** Keeps files on their way until the function that it resolves is called. */
export async function holdUploads(page: Page) {
  let release = () => {}
  const held = new Promise<void>(resolve => (release = resolve))
  await page.route('**/*', route =>
    route.request().method() === 'PUT' ? held.then(() => route.continue()) : route.continue(),
  )
  return release
}
