import { expect, onTestFinished, test, vi } from 'vitest'
import { typeInto } from '#sandbox/hands'
import { inPage, loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { connectSocket } from '@/kit/socket'
import { getAccessToken } from '@/tamsel/request'
import { useChatSocket } from './use-chat-socket'

vi.mock('@/kit/socket')

const backend = useStandIn()
const open = await loadPages(backend, '/pages/chat/index')

test('the next member is connected by their own token, and the former one no longer', async () => {
  await backend.signIn()
  const close = vi.fn()
  vi.mocked(connectSocket).mockReturnValue({ send() {}, close })
  inPage(() => useChatSocket({ onConnected() {}, onMessage() {} }))
  await backend.signIn(10002)
  await backend.settled()
  expect(close).toHaveBeenCalled()
  expect(connectSocket).toHaveBeenLastCalledWith(expect.stringContaining(getAccessToken()), expect.anything())
})

test('a connection that stops answering without closing counts as down, and is made anew', async () => {
  await backend.signIn()
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  let isLineAlive = true
  vi.mocked(connectSocket).mockImplementation((_, { onOpen, onText }) => {
    setTimeout(onOpen)
    return { send: () => void (isLineAlive && onText('pong')), close() {} }
  })
  const onConnected = vi.fn()
  const { options } = inPage(() => useChatSocket({ onConnected, onMessage() {} })).result

  vi.advanceTimersByTime(120_000)
  expect(onConnected.mock.calls).toEqual([[false]])

  isLineAlive = false
  vi.advanceTimersByTime(60_000)
  expect(options).toEqual({ isConnected: false, isReconnecting: true })

  vi.advanceTimersByTime(2000)
  expect(onConnected).toHaveBeenLastCalledWith(true)
})

test.each([
  ['a server that takes every connection only to drop it is asked ever more rarely', 10, 7],
  ['a line that drops now and then is made anew at once each time', 10_000, 6],
])('%s', async (_, lifeMs, connections) => {
  await backend.signIn()
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  vi.mocked(connectSocket)
    .mockClear()
    .mockImplementation((_, { onOpen, onText, onClose }) => {
      setTimeout(onOpen)
      setTimeout(onText, 5, '{"type":"welcome"}')
      setTimeout(onClose, lifeMs)
      return { send() {}, close() {} }
    })
  inPage(() => useChatSocket({ onConnected() {}, onMessage() {} }))
  vi.advanceTimersByTime(60_000)
  expect(vi.mocked(connectSocket)).toHaveBeenCalledTimes(connections)
})

test('what is sent before the first connection stands is shown once it does', async () => {
  await backend.signIn()
  let connect = () => {}
  vi.mocked(connectSocket).mockImplementation((_, { onOpen }) => {
    connect = onOpen
    return { send() {}, close() {} }
  })
  const { root, tap, text } = await open('/pages/chat/index')
  await typeInto(root, '请输入你要咨询的问题', '在吗？')
  await tap('发送')
  await backend.settled()
  connect()
  await backend.settled()
  expect(text()).toContain('在吗？')
})
