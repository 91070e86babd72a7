// For unit tests that talk to the host: importing this puts the simulated Android phone around the app.
import { beforeEach } from 'vitest'
import './index'
import { remember } from './memory'
import { calls, type Reaction } from './script'

/** Gives every test of the file a phone that remembers nothing. Its sheets need a browser: script those calls. */
export function useSimulatedPhone() {
  beforeEach(() => {
    localStorage.clear()
    calls.length = 0
  })

  return {
    set: remember,
    script: (call: string, reaction: Reaction | null) => remember(`script:${call}`, reaction),
    /** What the app has passed to this call or host event. */
    calls: (name: string) => calls.filter(call => call.name === name).map(call => call.input),
  }
}
