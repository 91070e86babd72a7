import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { downloadFile } from './download'
import { putBytes } from './upload'

/** A browser's timeout counts from the start, also when it is set later. */
class Line extends EventTarget {
  static current: Line
  upload = new EventTarget()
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

const VIDEO = { url: 'https://storage.example/a' }

test.each([
  ['an upload', () => putBytes(new Blob(['video']), VIDEO), () => Line.current.upload],
  ['a download', () => downloadFile(VIDEO), () => Line.current],
])('%s may take long while its bytes move, and ends a minute after the last of them', async (_, start, bytes) => {
  const ended = vi.fn()
  start().catch(({ reason }) => ended(reason))
  for (let moved = 1; moved <= 20; moved++) {
    await vi.advanceTimersByTimeAsync(50_000)
    bytes().dispatchEvent(new Event('progress'))
  }
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(ended).toHaveBeenCalledWith('timeout')
})
