import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { hostObject, hostRuntime } from '@/kit/host'
import { callDirectBridge } from './bridge'
import { callHost } from './call'
import { invokeHostBridge } from './invoke'
import { callRealnameEvent } from './realname'

const phone = useSimulatedPhone()
const requestId = 'request-0001'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** The outcome, an error included, and how long it took. */
async function timed(call: Promise<unknown>) {
  const start = Date.now()
  const ended = call.catch(error => error).then(outcome => ({ outcome, ms: Date.now() - start }))
  await vi.runAllTimersAsync()
  return ended
}

describe('callHost', () => {
  it.each([
    [{ answer: '{"ok":true,"n":1}' }, { ok: true, n: 1 }],
    [{ answer: true }, { ok: true }],
    [{ answer: '{broken' }, null],
    [{ throws: 'crashed' }, null],
  ])('reads %j as %j', async (reaction, result) => {
    phone.script('module.list', reaction)
    expect(await callHost('listWgtModules')).toEqual(result)
  })

  it('takes the bridge when the host has no events', async () => {
    vi.stubGlobal('VoltaraRuntime', { ...hostRuntime(), sendEvent: undefined })
    expect(await callHost('clearSession')).toEqual({ ok: true })
    expect(phone.calls('invoke')).toEqual([['auth.clearSession', '{}']])
  })

  it('takes the bridge when that is all the host has', async () => {
    vi.stubGlobal('VoltaraRuntime', undefined)
    expect(await callHost('clearSession')).toEqual({ ok: true })
  })

  it('leaves other operations to the legacy plugin', async () => {
    expect(await callHost('echo')).toBeNull()
    vi.stubGlobal('MrwHost', {
      echo: (payload: object, answer: (text: string) => void) => answer(JSON.stringify(payload)),
    })
    expect(await callHost('echo', { ok: true })).toEqual({ ok: true })
    expect(await callHost('echo')).toBeNull()
  })
})

describe('the Android bridge', () => {
  it.each([
    ['in a plain browser', () => phone.set('platform', 'H5'), 0],
    ['on iOS', () => phone.set('os', 'ios'), 0],
    ['on an Android host without the class', () => vi.stubGlobal('MrwDirectBridge', undefined), 5000],
  ])('is no answer %s', async (_where, prepare, ms) => {
    prepare()
    expect(await timed(callDirectBridge('poll', requestId))).toEqual({ outcome: null, ms })
  })

  it('is used as soon as it is attached', async () => {
    const bridge = hostObject('MrwDirectBridge')
    vi.stubGlobal('MrwDirectBridge', undefined)
    setTimeout(() => vi.stubGlobal('MrwDirectBridge', bridge), 120)
    expect(await timed(callDirectBridge('poll', requestId))).toMatchObject({ outcome: { found: false }, ms: 150 })
  })

  it.each([
    [{ answer: { ready: true, result: { rewarded: true } } }, { rewarded: true }, 1],
    [{ answer: { found: false } }, { rewarded: false, code: 'BRIDGE_UNAVAILABLE', requestId }, 1],
    [{ answer: { found: true } }, { rewarded: false, code: 'TIMEOUT', requestId }, 480],
    [{ throws: 'gone' }, null, 1],
  ])('polls an accepted rewarded video: %j', async (reaction, outcome, polls) => {
    phone.script('invoke', { answer: { code: 'ACCEPTED' } })
    phone.script('poll', reaction)
    expect(await timed(invokeHostBridge('ad.rewarded.show', { requestId }))).toMatchObject({ outcome })
    expect(phone.calls('poll')).toHaveLength(polls)
  })
})

describe('callRealnameEvent', () => {
  const EVENT = 'realname.metaInfo'
  const ask = (event = EVENT) => timed(callRealnameEvent(event, { requestId }))

  it('refuses other events and short ids before any host call', async () => {
    await expect(callRealnameEvent('auth.getSession', { requestId })).rejects.toMatchObject({
      code: 'NATIVE_EVENT_NOT_ALLOWED',
    })
    await expect(callRealnameEvent(EVENT, { requestId: ' elevenchars ' })).rejects.toMatchObject({
      code: 'INVALID_REQUEST',
    })
    expect([...phone.calls(EVENT), ...phone.calls('auth.getSession')]).toEqual([])
  })

  it('shares a running call, and starts afresh after it', async () => {
    phone.script(EVENT, { answer: { success: true }, delayMs: 100, twice: true })
    await timed(Promise.all([requestId, ` ${requestId} `].map(id => callRealnameEvent(EVENT, { requestId: id }))))
    expect(phone.calls(EVENT)).toEqual([{ requestId }])
    await ask()
    expect(phone.calls(EVENT)).toHaveLength(2)
  })

  it.each([
    ['DIRECT_REQUIRED', null, 0],
    ['an answer that comes too late', { answer: { success: false }, delayMs: 2100 }, 2000],
    ['a sender that throws', { throws: 'crashed' }, 0],
  ])('goes on through the bridge after %s', async (_what, reaction, ms) => {
    phone.script(EVENT, reaction)
    expect(await ask()).toEqual({ outcome: { success: true, metaInfo: expect.any(String) }, ms })
  })

  it.each([
    [EVENT, { success: false, code: 'SDK_START_FAILED', message: ' 启动失败 ' }, 'SDK_START_FAILED', '启动失败'],
    [EVENT, { success: false, code: 'oops' }, 'NATIVE_REQUEST_FAILED', '认证组件处理失败，请重试'],
    [EVENT, { success: 'true' }, 'NATIVE_RESULT_INVALID', '认证组件返回异常，请重试'],
    ['invoke', '{broken', 'NATIVE_BRIDGE_UNAVAILABLE', '原生认证不可用，请更新 App'],
    ['pollRealname', { found: false }, 'NATIVE_BRIDGE_UNAVAILABLE', '原生认证结果通道不可用'],
    ['pollRealname', { found: true }, 'NATIVE_BRIDGE_TIMEOUT', '认证组件响应超时，请重试'],
  ])('fails when %s answers %j', async (call, answer, code, message) => {
    phone.script(call, { answer })
    expect((await ask()).outcome).toMatchObject({ name: 'NativeBridgeError', nativeBridge: true, code, message })
  })

  it.each([
    [EVENT, 30_000],
    ['realname.verify', 600_000],
  ])('gives %s %i ms on iOS', async (event, ms) => {
    phone.set('os', 'ios')
    phone.script(event, { silent: true })
    expect(await ask(event)).toMatchObject({ outcome: { code: 'NATIVE_BRIDGE_TIMEOUT' }, ms })
  })
})
