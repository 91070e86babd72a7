import { beforeEach, describe, expect, test, vi } from 'vitest'
import { API_HOSTS } from '#sandbox/backend/core/hosts'
import { useStandIn } from '#sandbox/testing'
import { getAppInfo, getDeviceInfo } from '@/kit/device'
import { messages } from '@/kit/messages/state'
import { login } from '@/tamsel/api/member/auth'
import { getActiveApiBase, refreshRuntimeDomains, restoreStoredLine } from '@/tamsel/platform/runtime-config'
import { useModalStore } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import { apiClient, getAccessToken, request, requestList, succeeds } from '.'
import { storeTokens } from './tokens'

const backend = useStandIn()
const [FIRST_HOST, SECOND_HOST] = API_HOSTS
const PUBLIC = '/product/spu/page'
const PRIVATE = '/member/user/get'
const REFRESH = '/member/auth/refresh-token'
const UNAUTHORISED = { code: 401, msg: '账号未登录', data: null }

beforeEach(restoreStoredLine)

test('a read carries its data as query, the token and the identity of the installation', async () => {
  await backend.signIn()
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
  await expect(apiClient.get(PRIVATE)).rejects.toBeUndefined()
  expect(useModalStore().auth).toBe('smsLogin')
  expect(await backend.calls()).toEqual([])
  expect(await apiClient.get(PUBLIC, {}, { noAuth: true })).toMatchObject({ code: 0 })
})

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
  expect(messages.loading.count).toBe(1)

  expect({ answer: await call }).toMatchObject({ answer })
  expect(backend.toast()).toBe(toast)
  expect(messages.loading.count).toBe(0)
})

test.each([
  ['/member/auth/social-login', 'fresh'],
  ['/member/social-user/bind', ''],
])('tokens in an answer of %s leave the stored token at "%s", whatever the code', async (url, stored) => {
  await backend.fail(url, { answer: { code: 9, data: { login: { accessToken: 'fresh', refreshToken: 'r' } } } })
  await request({ url, method: 'POST' })
  expect(getAccessToken()).toBe(stored)
})

test.each([
  [[null, { skus: [0, null, ''], name: null }], { code: 0, data: [{ skus: [0, ''], name: null }] }],
  [null, { code: 0, data: null }],
  [{ list: [] }, { code: 500, data: null }],
])('a list answered as %j reaches its caller as %j', async (data, expected) => {
  await backend.fail(PUBLIC, { answer: { code: 0, data } })
  expect(await requestList({ url: PUBLIC })).toMatchObject(expected)
})

test.each([null, {}, { accessToken: '' }])('a login answered with code 0 and %j has failed', async data => {
  await backend.fail('/member/auth/login', { answer: { code: 0, msg: '', data } })
  expect(await succeeds(login({ mobile: '13800138000', password: 'voltara123' }))).toBe(false)
  expect(backend.toast()).toBe('登录失败，请重试')
})

describe('an expired token', () => {
  beforeEach(() => backend.signIn())

  const refreshIsOut = () => vi.waitUntil(async () => (await backend.calls(REFRESH)).length, { interval: 1 })

  test('is refreshed once for ten calls, and the waiting ones go first', async () => {
    await backend.expireTokens()
    const turns = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9]
    const answers = await Promise.all(turns.map(turn => request({ url: PRIVATE, params: { turn } })))

    expect(answers).toMatchObject(turns.map(() => ({ code: 0 })))
    expect(await backend.calls(REFRESH)).toHaveLength(1)
    const replays = (await backend.calls(PRIVATE)).slice(turns.length)
    expect(replays.map(call => call.query.turn).join('')).toBe('1234567890')
    expect(backend.toast()).toBeUndefined()
    expect(messages.loading.count).toBe(0)
  })

  test('causes no second refresh when its 401 arrives after the first is over', async () => {
    await backend.expireTokens()
    await backend.fail(PRIVATE, { delayMs: 200 })
    const answers = await Promise.all([request({ url: PRIVATE }), request({ url: PRIVATE })])
    expect(answers).toMatchObject([{ code: 0 }, { code: 0 }])
    expect(await backend.calls(REFRESH)).toHaveLength(1)
  })

  test.each([
    ['the refresh is refused', () => backend.expireTokens(true)],
    ['the repeated calls are refused again', () => backend.fail(PRIVATE, { answer: UNAUTHORISED, times: 99 })],
  ])('ends the session when %s', async (_case, arrange) => {
    const sendEvent = vi.fn((_name, _payload, answer) => answer({ ok: true }))
    const [device, app] = [getDeviceInfo(), getAppInfo()]
    vi.stubGlobal('VoltaraRuntime', { getDeviceInfo: () => device, getAppInfo: () => app, sendEvent })
    await arrange()
    const outcomes = await Promise.allSettled([request({ url: PRIVATE }), request({ url: PRIVATE })])

    expect(outcomes).toMatchObject([{ reason: { code: 401 } }, { reason: { code: 401 } }])
    expect(await backend.calls(REFRESH)).toHaveLength(1)
    expect(useUserStore().isLogin).toBe(false)
    expect(sendEvent.mock.calls.map(([name]) => name)).toEqual(['auth.clearSession'])
    expect(useModalStore().auth).toBe('smsLogin')
    expect(messages.loading.count).toBe(0)
  })

  test('is not replaced by a refresh that is answered after a logout', async () => {
    await backend.expireTokens()
    await backend.fail(REFRESH, { delayMs: 300 })
    const call = request({ url: PRIVATE })
    await refreshIsOut()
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
    storeTokens(newer)

    expect(await call).toMatchObject({ data: { id: 10003 } })
    expect(getAccessToken()).toBe(newer.accessToken)
  })
})

describe('with the first API base down', () => {
  beforeEach(async () => {
    await refreshRuntimeDomains()
    await backend.setHostOnline(FIRST_HOST, false)
  })

  test('a read moves to the second, which stays active after a restart', async () => {
    expect(await request({ url: PUBLIC })).toMatchObject({ code: 0 })
    expect(backend.toast()).toBeUndefined()
    expect(messages.loading.count).toBe(0)
    restoreStoredLine()
    expect(getActiveApiBase()).toContain(SECOND_HOST)
  })

  test('a read tries each base once and then gives up', async () => {
    await backend.setHostOnline(SECOND_HOST, false)
    expect(await request({ url: PUBLIC })).toBe(false)
    expect((await backend.calls(PUBLIC)).map(call => call.host)).toEqual(API_HOSTS)
    expect(backend.toast()).toBe('网络请求出错')
  })

  test.each(['post', 'put', 'DELETE'] as const)('a write by %s is never sent twice', async method => {
    expect(await request({ url: '/trade/order/create', method })).toBe(false)
    expect(await backend.calls('/trade/order/create')).toHaveLength(1)
  })

  test('the next refresh of the domains finds the second by probing', async () => {
    await refreshRuntimeDomains()
    expect(getActiveApiBase()).toContain(SECOND_HOST)
  })
})
