import { once } from 'node:events'
import { type AddressInfo, createServer } from 'node:net'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { localAddress } from './address'
import { openUrl } from './device'
import { readFile } from './files'
import { hideLoading, showLoading, showToast, whileLoading } from './messages'
import { messages } from './messages/state'
import { httpRequest } from './network'
import { parseQuery } from './pages'
import { createPage } from './pages/page'
import { livePages } from './pages/stack'
import { connectSocket } from './socket'
import { getStorage, getStorageInfo, setStorage } from './storage'

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['https://img.voltara.example/a.png?x=1', `${location.origin}/__hosts/img.voltara.example/a.png?x=1`],
  ['wss://api.voltara.example/infra/ws', `ws://${location.host}/__hosts/api.voltara.example/infra/ws`],
  ['https://img.voltara.example.evil.test/a.png', 'https://img.voltara.example.evil.test/a.png'],
  ['https://evil.test/https://img.voltara.example/', 'https://evil.test/https://img.voltara.example/'],
])('%s is loaded from %s', (url, local) => expect(localAddress(url)).toBe(local))

test.each([
  'javascript:alert(1)',
  ' Java\nScript:alert(1)',
  'data:text/html,x',
  'file:///etc',
  'intent://x',
  'no scheme',
])('%j is not opened', url =>
  expect(openUrl(url)).rejects.toMatchObject({ errMsg: 'openUrl:fail address not allowed' }),
)

test('a query is decoded once, and a broken escape spoils only itself', () => {
  expect(parseQuery('a=1+2&b=%2541&c=%zz&d=x=y&e')).toEqual({ a: '1+2', b: '%41', c: '%zz', d: 'x=y', e: '' })
})

test("storage keeps types, and lists only the app's own keys", () => {
  localStorage.setItem('foreign', '1')
  setStorage('flag', false)
  setStorage('code', '007')
  expect(['flag', 'code', 'missing'].map(getStorage)).toEqual([false, '007', ''])
  expect(getStorageInfo().keys).toEqual(['flag', 'code'])
})

test('the loading indicator is counted, and hiding it spares the toast', () => {
  showLoading()
  showLoading()
  showToast('好了')
  hideLoading()
  expect(messages.loading.count).toBe(1)
  hideLoading()
  hideLoading()
  expect([messages.loading.count, messages.toast?.title]).toEqual([0, '好了'])
})

test('the indicator of a read ends once: with its page, or with the work', async () => {
  const page = createPage({ id: 'a', url: '/a' }, { title: '', backgroundColor: '' }, {})
  livePages.push(Object.assign(page, { isTop: true }))
  showLoading()
  let finish = () => {}
  const work = new Promise<void>(resolve => (finish = resolve))
  const [read, write] = [true, false].map(endsWithPage => whileLoading('', () => work, { endsWithPage }))
  expect(messages.loading.count).toBe(3)
  livePages.pop()
  expect(messages.loading.count).toBe(2)
  finish()
  await Promise.all([read, write])
  expect(messages.loading.count).toBe(1)
  hideLoading()
})

test('a file of a host whose own scheme knows no status is read', async () => {
  vi.stubGlobal('fetch', async () => Response.error())
  expect(await readFile('phone://pictures/a.png')).toHaveProperty('size')
  vi.stubGlobal('fetch', async () => new Response('', { status: 404 }))
  await expect(readFile('phone://pictures/a.png')).rejects.toMatchObject({ reason: 'file not found' })
})

test('a request without an answer times out', async () => {
  const hang = (_url: string, { signal }: RequestInit) =>
    new Promise((_, reject) => signal?.addEventListener('abort', reject))
  vi.stubGlobal('fetch', hang)
  await expect(httpRequest({ url: 'https://a.test', timeout: 5 })).rejects.toMatchObject({
    errMsg: 'request:fail timeout',
  })
})

test('a socket whose handshake is never answered is given up after a minute', async () => {
  const silentServer = createServer().listen(0)
  await once(silentServer, 'listening')
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => {
    vi.useRealTimers()
    silentServer.close()
  })
  const { port } = silentServer.address() as AddressInfo
  const ended = new Promise<void>(onClose => {
    connectSocket(`ws://localhost:${port}`, { onOpen() {}, onText() {}, onClose })
  })
  await once(silentServer, 'connection')
  vi.advanceTimersByTime(60_000)
  await ended
})
