import { randomUUID } from 'node:crypto'
import { test as base, expect } from '@playwright/test'
import { backendControls } from '../../sandbox/backend/core/client'
import { appDriver } from './app'
import { phoneDriver } from './phone'

interface Fixtures {
  app: ReturnType<typeof appDriver>
  backend: ReturnType<typeof backendControls>
  phone: ReturnType<typeof phoneDriver>
}

/** Every test has a backend world of its own, and fails when the app throws: into the void, or into a page's boundary. */
export const test = base.extend<Fixtures>({
  extraHTTPHeaders: ({ extraHTTPHeaders }, use) => use({ ...extraHTTPHeaders, 'x-world': randomUUID() }),

  backend: ({ context }, use) =>
    use(
      backendControls(async (path, data) => {
        const response = await context.request.post(path, { data, maxRetries: 2 })
        return { status: response.status(), text: await response.text() }
      }),
    ),

  phone: ({ page }, use) => use(phoneDriver(page)),

  async app({ page, backend }, use) {
    const app = appDriver(page, backend)
    await use(app)
    expect(app.takeUncaught()).toEqual([])
  },
})

export { expect }
