import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { hostRuntime } from '@/kit/host'
import { newUuidV4 } from '@/tamsel/helper/id'
import { parseWebviewCommunication } from '../webview-entry'
import type { SyncSession } from './module'
import { attachSwipeDrawer } from './swipe-drawer'
import { openWebviewCommunication } from './webview'

const phone = useSimulatedPhone()
const ENTRY = { entryCode: 'GAME', sceneCode: 'HOME' }
const CONFIG = { installId: 'a', apiBaseUrl: 'https://a', websocketUrl: 'wss://a', tenantId: 1 }
const OPEN = 'webview.openCommunicating'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('reads an entry from the query only in communication mode', () => {
  expect(parseWebviewCommunication(ENTRY)).toBeNull()
  expect(parseWebviewCommunication({ communication: '1', ...ENTRY })).toEqual(ENTRY)
  expect(() => parseWebviewCommunication({ communication: '1', ...ENTRY, sceneCode: 'home' })).toThrow(
    '网页通信入口配置无效',
  )
})

describe('openWebviewCommunication', () => {
  const handedOver: SyncSession = async () => ({ ok: true })

  async function open(syncSession = handedOver, isActive = () => true) {
    const opening = openWebviewCommunication(ENTRY, syncSession, isActive, CONFIG)
    await vi.runAllTimersAsync()
    return opening
  }

  it.each([
    ['host.configure', { answer: true }, { ok: true }],
    [
      'host.configure',
      { answer: { code: 'oops' } },
      { stage: 'CONFIG', message: '网页通信配置同步失败（NO_ACK），请重试' },
    ],
    ['host.configure', { silent: true }, { code: 'CONFIG_SYNC_FAILED', nativeCode: 'TIMEOUT' }],
    [OPEN, { answer: { ok: false, code: 'ENTRY_LOOKUP_FAILED' } }, { code: 'ENTRY_LOOKUP_FAILED' }],
    [OPEN, { answer: '' }, { code: 'EMPTY_RESPONSE' }],
    [OPEN, { throws: 'crashed' }, { code: 'OPEN_FAILED', stage: 'OPEN' }],
  ])('%s with %j', async (event, reaction, result) => {
    phone.script(OPEN, { answer: { ok: true } })
    phone.script(event, reaction)
    expect(await open()).toMatchObject(result)
    expect(phone.calls('webview.cancelOpen')).toEqual([])
  })

  it('needs a configuration and a confirmed session', async () => {
    expect(await openWebviewCommunication(ENTRY, handedOver, () => true, null)).toMatchObject({
      nativeCode: 'HOST_NOT_CONFIGURED',
    })
    expect(await open(async () => null)).toMatchObject({ code: 'SESSION_SYNC_FAILED', nativeCode: 'NO_ACK' })
    expect(phone.calls(OPEN)).toEqual([])
  })

  it.each([
    ['stays', 60_000, { code: 'TIMEOUT', nativeCode: 'SESSION_TIMEOUT' }, 1],
    ['is left', 1000, { code: 'CANCELLED' }, 0],
  ])('opens nothing after a late hand-over when the page %s', async (_page, activeMs, result, cancels) => {
    const leftAt = Date.now() + activeMs
    const late: SyncSession = () => new Promise(resolve => setTimeout(resolve, 26_000, { ok: true }))
    expect(await open(late, () => Date.now() < leftAt)).toMatchObject(result)
    expect(phone.calls('webview.cancelOpen')).toHaveLength(cancels)
    expect(phone.calls(OPEN)).toEqual([])
  })
})

describe('attachSwipeDrawer', () => {
  const pageId = newUuidV4()
  const READY = { type: 'ready' }
  const SWIPE = { type: 'swipe', eventId: newUuidV4(), direction: 'left' }

  it.each([
    ['one swipe after ready', [SWIPE, READY, READY, 5000, SWIPE, SWIPE], ['host', 'own', 'detached', 'left']],
    ['no ready in time', [3000, READY, SWIPE], ['detached']],
    ['closed by the host', [READY, { type: 'closed' }, SWIPE], ['host', 'own', 'detached']],
    [
      'strange swipes',
      [READY, { ...SWIPE, pageId: 'x' }, { ...SWIPE, eventId: '1' }, { ...SWIPE, direction: 'up' }],
      ['host'],
    ],
  ])('%s', (_story, steps, expected) => {
    const heard: string[] = []
    let answer = (_result: object) => {}
    vi.stubGlobal('VoltaraRuntime', {
      ...hostRuntime(),
      sendEvent(_name: string, { active }: { active: boolean }, reply: typeof answer) {
        if (active) answer = reply
        else heard.push('detached')
      },
    })
    attachSwipeDrawer({
      pageId,
      isActive: () => true,
      setNativeGesture: isHosts => heard.push(isHosts ? 'host' : 'own'),
      navigateBack: direction => heard.push(direction),
    })
    for (const step of steps) {
      if (typeof step === 'number') vi.advanceTimersByTime(step)
      else answer({ ok: true, pageId, ...step })
    }
    expect(heard).toEqual(expected)
  })
})
