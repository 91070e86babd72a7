import { afterEach, expect, test, vi } from 'vitest'
import { httpRequest } from './network'
import { streamRequest } from './stream'

afterEach(() => vi.unstubAllGlobals())

/** A server that says one word and falls silent. */
const stalling = async (_: string, { signal }: RequestInit) =>
  new Response(
    new ReadableStream({
      start(stream) {
        stream.enqueue(new TextEncoder().encode('你好'))
        signal?.addEventListener('abort', () => stream.error(signal.reason))
      },
    }),
  )

test('a stream that falls silent times out, after what it has said', async () => {
  vi.stubGlobal('fetch', stalling)
  const heard: string[] = []
  const request = streamRequest({ url: '/stream', timeout: 20, onText: text => heard.push(text) })
  await expect(request).rejects.toMatchObject({ reason: 'timeout' })
  expect(heard).toEqual(['你好'])
})

test('a plain request has one deadline for head and body', async () => {
  vi.stubGlobal('fetch', stalling)
  await expect(httpRequest({ url: '/record', timeout: 20 })).rejects.toMatchObject({ reason: 'timeout' })
})

test('a stream that its caller ends is no lost connection', async () => {
  vi.stubGlobal('fetch', stalling)
  const stop = new AbortController()
  const request = streamRequest({ url: '/stream', signal: stop.signal, onText: () => stop.abort() })
  await expect(request).rejects.toMatchObject({ reason: 'abort' })
})
