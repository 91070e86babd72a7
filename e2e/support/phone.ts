import type { Page } from '@playwright/test'
import { MEMORY_PREFIX } from '../../sandbox/phone/memory'
import type { Reaction } from '../../sandbox/phone/script'
import { readStorage, writeStorage } from './storage'

/** Steers the simulated phone. `set` and `script` work before the app's first start too, and outlive a reload. */
export function phoneDriver(page: Page) {
  const set = (name: string, value: unknown) => writeStorage(page, MEMORY_PREFIX + name, value)
  const leaveApp = () => page.evaluate(() => window.simulatedPhone.leaveApp())
  const enterApp = () => page.evaluate(() => window.simulatedPhone.enterApp())

  return {
    set,
    get: (name: string) => readStorage(page, MEMORY_PREFIX + name),
    /** Changes how a call or host event is answered; `null` brings the usual behaviour back. */
    script: (call: string, reaction: Reaction | null) => set(`script:${call}`, reaction),
    /** What the app has passed to this call or host event since it started. */
    calls: (name: string) =>
      page.evaluate(
        name => window.simulatedPhone.calls.filter(call => call.name === name).map(call => call.input),
        name,
      ),
    tellApp: (name: string, payload?: unknown) =>
      page.evaluate(([name, payload]) => window.simulatedPhone.tellApp(name, payload), [name, payload] as const),
    pressBackKey: () => page.evaluate(() => window.simulatedPhone.pressBackKey()),
    leaveApp,
    enterApp,
    async leaveAndReturn() {
      await leaveApp()
      await enterApp()
    },
  }
}
