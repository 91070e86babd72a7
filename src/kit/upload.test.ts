import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { putBytes } from './upload'

/** A browser's timeout counts from the start, also when it is set later. */
class Line {
  static current: Line
  upload: { onprogress?(event: object): void } = {}
  ontimeout?: () => void
  private readonly openedAt = Date.now()
  private clock: ReturnType<typeof setTimeout> | undefined

  set timeout(ms: number) {
    clearTimeout(this.clock)
    this.clock = setTimeout(() => this.ontimeout?.(), this.openedAt + ms - Date.now())
  }

  open() {}
  send() {
    Line.current = this
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('XMLHttpRequest', Line)
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('an upload may take long while its bytes move, and ends a minute after the last of them', async () => {
  const ended = vi.fn()
  putBytes(new Blob(['video']), { url: 'https://storage.example/a' }).catch(({ reason }) => ended(reason))
  for (let loaded = 1; loaded <= 20; loaded++) {
    await vi.advanceTimersByTimeAsync(50_000)
    Line.current.upload.onprogress?.({ loaded, total: 100 })
  }
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(ended).toHaveBeenCalledWith('timeout')
})
