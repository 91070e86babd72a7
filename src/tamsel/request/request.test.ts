import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { watch } from 'vue'
import { API_HOSTS } from '#sandbox/backend/core/hosts'
import { useStandIn } from '#sandbox/testing'
import { getAppInfo, getDeviceInfo } from '@/kit/device'
import { messages } from '@/kit/messages/state'
import { setStorage } from '@/kit/storage'
import { createInboundOrder } from '@/tamsel/api/energy/store-manager'
import { login } from '@/tamsel/api/member/auth'
import { getActiveApiBase, refreshRuntimeDomains, restoreStoredLine } from '@/tamsel/platform/runtime-config'
import { useModalStore } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import { apiClient, getAccessToken, isSuccess, request, requestList, succeeds } from '.'
import { storeTokens } from './tokens'

const backend = useStandIn()
const [FIRST_HOST, SECOND_HOST] = API_HOSTS
const PUBLIC = '/product/spu/page'
const PRIVATE = '/member/user/get'
const ORDER = '/trade/order/create'
const RESTOCK = '/energy/store-manager/inbound-order/create'
const REFRESH = '/member/auth/refresh-token'
const UNAUTHORISED = { code: 401, msg: '账号未登录', data: null }

/**
 * Carries a request number, which sets it apart from a POST to `ORDER`: the tests below expect
 * this one to be sent again after a crash or on a dead base, and the other to be sent once.
 */
const restock = () => createInboundOrder({ requestNo: 'r-1', specVersionId: 7101, quantity: 1 })

/**
 * Resolves as soon as the backend has recorded a refresh; a count of 0 is falsy, so the polling
 * goes on. Tests use it to act while the refresh is under way, and delay or silence its answer to
 * keep that gap open.
 */
const refreshIsOut = () => vi.waitUntil(async () => (await backend.calls(REFRESH)).length, { interval: 1 })

// Tests further down move the active base, so each test starts by reading the stored line again.
beforeEach(restoreStoredLine)

test('a read carries its data as query, the token and the identity of the installation', async () => {
  await backend.signIn()
  // The expected query is put together from three places: the address itself, `data` and `params`.
  // `transmit` merges the last two for a read, and `data` would win over `params` on the same key.
  // The null `status` has to drop out, the keyword has to survive encoding with its `&`, space and
  // `+`, and the missing first slash of the path is supplied when it is joined to the base.
  await request({
    url: 'product/spu/page?pageNo=1',
    data: { keyword: 'a&b +茶', status: null },
    params: { pageSize: 2 },
  })

  const [call] = await backend.calls(PUBLIC)
  expect(call?.query).toEqual({ pageNo: '1', pageSize: '2', keyword: 'a&b +茶' })
  expect(call?.headers).toMatchObject({
    authorization: `Bearer ${getAccessToken()}`,
    'tenant-id': '1',
    'x-app-install-id': expect.stringMatching(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-a[\da-f]{3}-[\da-f]{12}$/),
  })
})

test('a call that needs login opens the popup and is not sent', async () => {
  // The rejection carries no value, so a caller can tell a login that is wanted from a refusal,
  // which rejects with code 401.
  await expect(apiClient.get(PRIVATE)).rejects.toBeUndefined()
  expect(useModalStore().auth).toBe('smsLogin')
  expect(await backend.calls()).toEqual([])
  expect(await apiClient.get(PUBLIC, {}, { noAuth: true })).toMatchObject({ code: 0 })
})

// A row without `toast` expects that none is shown. What decides the answer is whether an envelope
// came back below HTTP 400: code 7 then reaches the caller as `{ code: 7 }`, while the HTML page,
// the lost connection and the failing statuses become `false`. The last row is the exception,
// where the caller has asked to get HTTP 429 as an envelope and no toast is shown.
test.each([
  { fault: { answer: { code: 7, msg: '库存不足' } }, custom: {}, answer: { code: 7 }, toast: '库存不足' },
  { fault: { answer: { code: 7, msg: '' } }, custom: {}, answer: { code: 7 }, toast: '服务器开小差啦,请稍后再试~' },
  { fault: { answer: { code: 7, msg: '库存不足' } }, custom: { showError: false }, answer: { code: 7 } },
  { fault: { answer: { code: 1011007003, msg: '不能绑定自己' } }, custom: {}, answer: { code: 1011007003 } },
  {
    fault: { answer: { code: 0 } },
    custom: { showSuccess: true, successMsg: '好了' },
    answer: { code: 0 },
    toast: '好了',
  },
  { fault: { answer: '<html>请登录无线网络</html>' }, custom: {}, answer: false, toast: '网络请求出错' },
  { fault: { status: 0 }, custom: {}, answer: false, toast: '网络请求出错' },
  { fault: { status: 502 }, custom: {}, answer: false, toast: '网络错误' },
  { fault: { status: 401 }, custom: {}, answer: false, toast: '请先登录' },
  { fault: { status: 500, answer: { msg: '维护中' } }, custom: {}, answer: false, toast: '维护中' },
  { fault: { status: 429 }, custom: {}, answer: false, toast: '请求频繁, 请稍后再访问' },
  {
    fault: { status: 429 },
    custom: { returnRateLimitError: true },
    answer: { code: 429, msg: '请求频繁，请稍后再试' },
  },
])('$fault with $custom', async ({ fault, custom, answer, toast }) => {
  await backend.fail('/any/write', fault)
  const call = request({ url: '/any/write', method: 'POST', custom })
  // Checked before the answer is awaited: the mask has to be up by the time `request` hands back
  // its promise.
  expect(messages.loading.count).toBe(1)

  // The answer is wrapped in an object because `toMatchObject` doesn't take a bare `false`.
  expect({ answer: await call }).toMatchObject({ answer })
  expect(backend.toast()).toBe(toast)
  expect(messages.loading.count).toBe(0)
})

// `captureTokens` goes by the address and not by the code: tokens under `data.login` are kept for
// a path below `/member/auth/` even though the code is 9, and ignored for the other path.
test.each([
  ['/member/auth/social-login', 'fresh'],
  ['/member/social-user/bind', ''],
])('tokens in an answer of %s leave the stored token at "%s", whatever the code', async (url, stored) => {
  await backend.fail(url, { answer: { code: 9, data: { login: { accessToken: 'fresh', refreshToken: 'r' } } } })
  await request({ url, method: 'POST' })
  expect(getAccessToken()).toBe(stored)
})

// Null rows are removed at every depth, null fields stay: of two rows the null one goes, and
// `skus` shrinks from three entries to two, keeping the 0. Null data passes as it is, but a record
// in place of the list turns a code 0 into a 500, so the caller doesn't take it for a list.
test.each([
  [[null, { skus: [0, null, ''], name: null }], { code: 0, data: [{ skus: [0, ''], name: null }] }],
  [null, { code: 0, data: null }],
  [{ list: [] }, { code: 500, data: null }],
])('a list answered as %j reaches its caller as %j', async (data, expected) => {
  await backend.fail(PUBLIC, { answer: { code: 0, data } })
  expect(await requestList({ url: PUBLIC })).toMatchObject(expected)
})

// None of these holds an access token, so `tokensIn` finds nothing and the call counts as failed
// in spite of its code 0. The toast is the text of `FAILED_LOGIN`.
test.each([null, {}, { accessToken: '' }])('a login answered with code 0 and %j has failed', async data => {
  await backend.fail('/member/auth/login', { answer: { code: 0, msg: '', data } })
  expect(await succeeds(login({ mobile: '13800138000', password: 'voltara123' }))).toBe(false)
  expect(backend.toast()).toBe('登录失败，请重试')
})

test('a slip of our own code fails its call and leaves a trace; a login that is wanted does not', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  // Registered before the first expectation, so the console is restored even if one of them fails.
  onTestFinished(() => log.mockRestore())
  const slip = new TypeError('Cannot read properties of null')
  expect(await succeeds(Promise.reject(slip))).toBe(false)
  expect(await succeeds(apiClient.get(PRIVATE))).toBe(false)
  // One entry for two failed calls: the login that was wanted rejects without a reason and must
  // not be logged.
  expect(log.mock.calls).toEqual([['[Request]', slip]])
})

describe('an expired token', () => {
  beforeEach(() => backend.signIn())

  test('is refreshed once for ten calls, and the waiting ones go first', async () => {
    await backend.expireTokens()
    const turns = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9]
    const answers = await Promise.all(turns.map(turn => request({ url: PRIVATE, params: { turn } })))

    expect(answers).toMatchObject(turns.map(() => ({ code: 0 })))
    expect(await backend.calls(REFRESH)).toHaveLength(1)
    // The first ten recorded calls are the refused ones; what follows are the repeats.
    const replays = (await backend.calls(PRIVATE)).slice(turns.length)
    // Turn 0 begins the renewal and waits for the promise that `finally` returns, which settles
    // after the one that turns 1 to 9 have joined. So they are repeated first and turn 0 comes
    // last.
    expect(replays.map(call => call.query.turn).join('')).toBe('1234567890')
    expect(backend.toast()).toBeUndefined()
    expect(messages.loading.count).toBe(0)
  })

  test('causes no second refresh when its 401 arrives after the first is over', async () => {
    await backend.expireTokens()
    // Holds back one of the two refusals until the other call has renewed the token.
    // `sendWithToken` then finds a newer token in storage and repeats the call without joining a
    // renewal.
    await backend.fail(PRIVATE, { delayMs: 200 })
    const answers = await Promise.all([request({ url: PRIVATE }), request({ url: PRIVATE })])
    expect(answers).toMatchObject([{ code: 0 }, { code: 0 }])
    expect(await backend.calls(REFRESH)).toHaveLength(1)
  })

  /** The host answers every event with this. */
  function host(answer: object) {
    const sendEvent = vi.fn((_name, _payload, reply) => reply(answer))
    // Read before the stub replaces the runtime, so the stub reports the same device and app as
    // before.
    const [device, app] = [getDeviceInfo(), getAppInfo()]
    vi.stubGlobal('VoltaraRuntime', { getDeviceInfo: () => device, getAppInfo: () => app, sendEvent })
    return sendEvent
  }

  // The session ends only where the backend has clearly refused the refresh token. A lost answer,
  // an overrun or crashed server, or a success without tokens says nothing about the session, so
  // the member stays signed in and only the call fails.
  test.each([
    ['no answer', 'stays', { status: 0 }],
    ['an answer that is lost', 'stays', { drop: true }],
    ['HTTP 502', 'stays', { status: 502 }],
    ['HTTP 429', 'stays', { status: 429 }],
    ['HTTP 408 with its code', 'stays', { status: 408, answer: { code: 408 } }],
    ['an overrun gateway that has codes of its own', 'stays', { status: 503, answer: { code: 10001 } }],
    ['a crash', 'stays', { answer: { code: 500, msg: '系统异常' } }],
    ['a success without tokens', 'stays', { answer: { code: 0, data: null } }],
    ['the code of a locked account', 'ends', { answer: { code: 1004003001, msg: '登录失败，账号被禁用' } }],
    ['HTTP 401', 'ends', { status: 401 }],
    ['HTTP 403 with its code', 'ends', { status: 403, answer: { code: 403 } }],
    ['HTTP 403 without a code', 'ends', { status: 403 }],
    ['HTTP 400 without a code', 'ends', { status: 400 }],
  ])('meets %s at its refresh, and the session %s', async (_case, session, fault) => {
    await backend.expireTokens()
    await backend.fail(REFRESH, fault)
    const token = getAccessToken()
    // A read and a write wait for the same refresh, and both have to fare alike. `allSettled` is
    // needed because they resolve to `false` in one case and reject in the other.
    const outcomes = await Promise.allSettled([request({ url: PRIVATE }), request({ url: ORDER, method: 'POST' })])

    const stays = session === 'stays'
    expect(outcomes).toMatchObject(Array(2).fill(stays ? { value: false } : { reason: { code: 401 } }))
    // A session that stays keeps its old token, so a later call can try the refresh again.
    expect(getAccessToken()).toBe(stays ? token : '')
    expect(useUserStore().isLogin).toBe(stays)
    expect(backend.toast()).toBe(stays ? '网络请求出错' : undefined)
  })

  test.each([
    ['a newer session', 10001, { id: 10001 }, { code: 0, data: { id: 10001 } }],
    ["another member's session", 10003, { id: 10003 }, undefined],
    ["another member's session without their name", 10003, {}, undefined],
  ])('is refused for good, while the host holds %s', async (_case, memberId, userInfo, answer) => {
    // Loads the member first: `askHost` compares the id of the host's session with the known one,
    // and 10001 has to be known for that.
    await useUserStore().getInfo()
    await backend.expireTokens(true)
    // Opens the session at the backend only; its tokens reach the app through the host, or not at
    // all. Without an id in `userInfo` the owner can't be matched, so the third row is turned down
    // like the second.
    const { accessToken, refreshToken } = await backend.openSession(memberId)
    host({ ok: true, data: { token: accessToken, refreshToken, userInfo } })

    const [outcome] = await Promise.allSettled([request({ url: PRIVATE })])
    expect(outcome).toMatchObject(answer ? { value: answer } : { reason: { code: 401 } })
    expect(getAccessToken()).toBe(answer ? accessToken : '')
  })

  test.each([
    [
      'who signs in here',
      async () => {
        useUserStore().logout()
        await backend.signIn(10003)
      },
    ],
    [
      'whom another tab has just signed in',
      async () => {
        // Writes straight to storage, past the user store, as another tab would. `sendWithToken`
        // has to catch up with storage before it compares members.
        setStorage('member-id', 10003)
        storeTokens(await backend.openSession(10003))
      },
    ],
  ])('never sends a call again for another member %s', async (_case, changeMember) => {
    await useUserStore().getInfo()
    await backend.expireTokens()
    await backend.fail(REFRESH, { delayMs: 300 })
    const call = request({ url: ORDER, method: 'POST' })
    await refreshIsOut()
    await changeMember()

    await expect(call).rejects.toMatchObject({ code: 401 })
    // The call began for member 10001 and finds 10003 when the renewal is over. There is a new
    // token to try, but the order belongs to someone else, so the first refusal stands as the
    // answer.
    expect(await backend.calls(ORDER)).toHaveLength(1)
    // The refusal must not end the new member's session: `expireSession` sees that another token
    // is stored by now and leaves it alone.
    expect(useUserStore().isLogin).toBe(true)
  })

  // The host is asked for its session only after the backend has refused the refresh. In the
  // second row the refresh is granted and the repeats are refused, so there is nothing to ask for.
  // Two calls fail, yet the session is cleared once, because the second finds neither a login nor
  // a token left to end.
  test.each([
    ['the refresh is refused', () => backend.expireTokens(true), ['auth.getSession', 'auth.clearSession']],
    [
      'the repeated calls are refused again',
      () => backend.fail(PRIVATE, { answer: UNAUTHORISED, times: 99 }),
      ['auth.clearSession'],
    ],
  ])('ends the session when %s', async (_case, arrange, events) => {
    const sendEvent = host({ ok: true })
    await arrange()
    const outcomes = await Promise.allSettled([request({ url: PRIVATE }), request({ url: PRIVATE })])

    expect(outcomes).toMatchObject([{ reason: { code: 401 } }, { reason: { code: 401 } }])
    expect(await backend.calls(REFRESH)).toHaveLength(1)
    expect(useUserStore().isLogin).toBe(false)
    expect(sendEvent.mock.calls.map(([name]) => name)).toEqual(events)
    expect(useModalStore().auth).toBe('smsLogin')
    expect(messages.loading.count).toBe(0)
  })

  test('is not replaced by a refresh that is answered after a logout', async () => {
    await backend.expireTokens()
    await backend.fail(REFRESH, { delayMs: 300 })
    const call = request({ url: PRIVATE })
    await refreshIsOut()
    // The refused token is no longer the stored one when the answer arrives, so `renew` throws the
    // new tokens away. Keeping them would sign the member in again.
    useUserStore().logout()

    await expect(call).rejects.toMatchObject({ code: 401 })
    expect(getAccessToken()).toBe('')
  })

  test.each([
    ['granted', false],
    ['refused', true],
  ])('leaves alone the tokens that were stored while its refresh was being %s', async (_case, isRefused) => {
    await backend.expireTokens(isRefused)
    const newer = await backend.openSession(10003)
    await backend.fail(REFRESH, { delayMs: 300 })
    const call = request({ url: PRIVATE })
    await refreshIsOut()
    // Only the tokens are replaced here, not the stored member id, so the call is repeated with
    // the newer token and answered for its owner, 10003. Neither a granted nor a refused refresh
    // may touch what was stored meanwhile.
    storeTokens(newer)

    expect(await call).toMatchObject({ data: { id: 10003 } })
    expect(getAccessToken()).toBe(newer.accessToken)
  })
})

// Each row ends with the answer, the toast and the number of calls. Too many requests or a refusal
// is final after one call. A crash leaves open whether the work was done, so the write goes out a
// second time and succeeds without a toast.
test.each([
  ['HTTP 429', { status: 429 }, [false, '请求频繁, 请稍后再访问', 1]],
  ['an HTTP status of refusal', { status: 403, answer: { msg: '暂不可用' } }, [{ code: 403 }, '暂不可用', 1]],
  ['a crash', { status: 500 }, [{ code: 0 }, undefined, 2]],
])('a numbered write that meets %s', async (_case, fault, [answer, toast, calls]) => {
  await backend.signIn()
  await backend.fail(RESTOCK, fault)
  expect([await restock(), backend.toast(), (await backend.calls(RESTOCK)).length]).toMatchObject([
    answer,
    toast,
    calls,
  ])
})

describe('with the first API base down', () => {
  beforeEach(async () => {
    // Has to come before the host goes offline: a refresh afterwards would probe and move to the
    // second base by itself, as the last test of this block shows.
    await refreshRuntimeDomains()
    await backend.setHostOnline(FIRST_HOST, false)
  })

  test('a read moves to the second, which stays active after a restart', async () => {
    expect(await request({ url: PUBLIC })).toMatchObject({ code: 0 })
    expect(backend.toast()).toBeUndefined()
    expect(messages.loading.count).toBe(0)
    // Plays the restart: the active base is read from storage again, so the move must have been
    // stored.
    restoreStoredLine()
    expect(getActiveApiBase()).toContain(SECOND_HOST)
  })

  test('a read tries each base once and then gives up', async () => {
    await backend.setHostOnline(SECOND_HOST, false)
    expect(await request({ url: PUBLIC })).toBe(false)
    expect((await backend.calls(PUBLIC)).map(call => call.host)).toEqual(API_HOSTS)
    expect(backend.toast()).toBe('网络请求出错')
  })

  // The mixed case of the methods is part of the test: `post` and `DELETE` both have to count as
  // writes.
  test.each(['post', 'put', 'DELETE'] as const)(
    'a write by %s is never sent twice, but the next goes to the second',
    async method => {
      expect(await request({ url: ORDER, method })).toBe(false)
      expect(await backend.calls(ORDER)).toHaveLength(1)
      // Polled because the move may come after the failed write has already been answered.
      await vi.waitFor(() => expect(getActiveApiBase()).toContain(SECOND_HOST))
    },
  )

  test('a numbered write goes to the second at once, silently and under one mask', async () => {
    await backend.signIn()
    const masks = new Set<number>()
    // The synchronous flush records each change at once instead of batching them. A second mask on
    // top of the first would add a 2 to the set.
    const stop = watch(
      () => messages.loading.count,
      count => masks.add(count),
      { flush: 'sync' },
    )
    const answer = await restock()
    stop()
    expect([isSuccess(answer), backend.toast(), [...masks]]).toEqual([true, undefined, [1, 0]])
    expect((await backend.calls(RESTOCK)).map(({ host }) => host)).toEqual(API_HOSTS)
  })

  test('the next refresh of the domains finds the second by probing', async () => {
    await refreshRuntimeDomains()
    expect(getActiveApiBase()).toContain(SECOND_HOST)
  })
})

describe('with the first API base silent', () => {
  beforeEach(async () => {
    await refreshRuntimeDomains()
    await backend.silenceHost(FIRST_HOST)
    // Timers are faked last, so the arranging above still runs on real ones, and only these two
    // functions are replaced.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  })
  afterEach(() => void vi.useRealTimers())

  const callsBy = async (path: string) => (await backend.calls(path)).map(({ host }) => host)

  test('reads move to the second within five seconds, without a word, and a write waits under its shield', async () => {
    const reads = Promise.all([request({ url: PUBLIC }), request({ url: PUBLIC })])
    const write = request({ url: ORDER, method: 'POST' })
    await vi.advanceTimersByTimeAsync(4900)

    expect(await reads).toMatchObject([{ code: 0 }, { code: 0 }])
    expect(await callsBy(PUBLIC)).toEqual([FIRST_HOST, FIRST_HOST, SECOND_HOST, SECOND_HOST])
    // The one mask left is that of the write: both reads are over, but an order can't be sent
    // elsewhere while its outcome is open.
    expect([backend.toast(), messages.loading.count]).toEqual([undefined, 1])

    await vi.advanceTimersByTimeAsync(60_000)
    expect(await write).toBe(false)
    expect(await callsBy(ORDER)).toEqual([FIRST_HOST])
    expect(messages.loading.count).toBe(0)
  })

  test('a numbered write moves along with the reads, and is given up within 42 seconds where all are silent', async () => {
    await backend.signIn()
    const moving = restock()
    await vi.advanceTimersByTimeAsync(4900)
    expect([isSuccess(await moving), await callsBy(RESTOCK)]).toEqual([true, API_HOSTS])

    await backend.silenceHost(SECOND_HOST)
    const lost = restock()
    // A backend that is only slow is not asked twice.
    await vi.advanceTimersByTimeAsync(19_000)
    // Two of the three calls belong to `moving`, so `lost` has been sent once in 19 seconds.
    expect(await callsBy(RESTOCK)).toHaveLength(3)
    // 19 and 22.5 seconds make 41.5, just inside the promised 42. The five calls are the two of
    // `moving` and three of `lost`.
    await vi.advanceTimersByTimeAsync(22_500)
    expect([await lost, backend.toast(), messages.loading.count]).toEqual([false, '请求超时', 0])
    expect(await callsBy(RESTOCK)).toHaveLength(5)
  })

  test('a refresh that meets the silence holds up a refused read no longer than any other', async () => {
    await backend.setHostOnline(FIRST_HOST, true)
    await backend.signIn()
    await backend.expireTokens()
    // Leaves time to silence the base while the read is under way, so the read is still refused
    // there and it is the refresh that meets the silence.
    await backend.fail(PRIVATE, { delayMs: 100 })
    const read = request({ url: PRIVATE })
    await backend.silenceHost(FIRST_HOST)
    await refreshIsOut()
    await vi.advanceTimersByTimeAsync(4900)

    expect(await callsBy(REFRESH)).toEqual([FIRST_HOST, SECOND_HOST])
    expect(await read).toMatchObject({ data: { id: 10001 } })
    expect(backend.toast()).toBeUndefined()
  })

  test('a read that has failed over takes the others along once it is answered', async () => {
    await backend.setHostOnline(FIRST_HOST, true)
    await backend.fail(PUBLIC, { delayMs: 3000 })
    await backend.fail('/product/category/list', { status: 502 })
    const waiting = request({ url: PUBLIC })
    // The other read fails on the first base and is answered by the second. That proves the second
    // alive, and `waiting` moves there instead of sitting out its delay.
    expect(await request({ url: '/product/category/list' })).toMatchObject({ code: 0 })
    expect(await waiting).toMatchObject({ code: 0 })
    expect(await callsBy(PUBLIC)).toEqual([FIRST_HOST, SECOND_HOST])
  })

  test('a read stays where it waits while the other base is dead, and tries each once', async () => {
    await backend.setHostOnline(SECOND_HOST, false)
    const read = request({ url: PUBLIC })
    // One second short of the full minute the read has not moved, as there is no living base to
    // move to. At 60 seconds it gives up on the first, tries the second once and fails.
    await vi.advanceTimersByTimeAsync(59_000)
    expect(await callsBy(PUBLIC)).toEqual([FIRST_HOST])
    await vi.advanceTimersByTimeAsync(1000)
    expect(await read).toBe(false)
    expect(await callsBy(PUBLIC)).toEqual([FIRST_HOST, SECOND_HOST])
  })
})
