import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { UPDATE_MANIFEST_URL } from '../update/manifest-file'
import {
  apiBaseCandidates,
  getActiveWebsocketUrl,
  nextApiBaseCandidate,
  probeApiBases,
  refreshRuntimeDomains,
  restoreStoredLine,
} from '.'
import { validateRuntimeDomainConfig } from './validate'

const backend = useStandIn()
/**
 * A configuration that passes, so that a test names just the field it is about; fields come last
 * and win. The revision is a string on purpose: it has to come out as the number 3.
 */
const validate = (fields: object) =>
  validateRuntimeDomainConfig({ revision: '3', apiBaseUrls: ['https://a.test/app-api'], ...fields })

beforeEach(restoreStoredLine)

test('addresses are normalised and made unique', () => {
  // The first two differ in spaces, the case of the scheme and trailing slashes. They become the
  // same string, and one is left. The host keeps its capitals and the last address its port 443,
  // both of which the browser's URL would change.
  const apiBaseUrls = [' HTTPS://Api.Test:8443/app-api///', 'https://Api.Test:8443/app-api', 'https://[::1]:443']
  expect(validate({ apiBaseUrls })).toEqual({
    revision: 3,
    apiBaseUrls: ['https://Api.Test:8443/app-api', 'https://[::1]:443'],
    websocketUrls: [],
    h5BaseUrl: '',
    connectTimeoutMs: 2500,
  })
})

// Each row breaks one field. Six equal addresses are still too many, since the list is counted
// before duplicates go.
test.each([
  [{ revision: 1.5 }, '运行时域名配置 revision 格式错误'],
  [{ apiBaseUrls: [] }, 'API 域名不能为空'],
  [{ apiBaseUrls: Array(6).fill('https://a.test') }, 'API 域名最多配置 5 个'],
  [{ apiBaseUrls: ['https://me@a.test'] }, 'API 域名不能包含凭据'],
  [{ apiBaseUrls: ['https://a.test:70000'] }, 'API 域名格式错误'],
  [{ apiBaseUrls: ['https://a_b.test'] }, 'API 域名缺少域名'],
  [{ apiBaseUrls: ['https://a.test?x'] }, 'API 域名不能包含查询参数'],
  [{ apiBaseUrls: ['http://a.test'] }, 'API 域名必须使用 HTTPS'],
  [{ websocketUrls: ['https://a.test'] }, 'WebSocket 域名必须使用 WSS'],
  [{ websocketUrls: '' }, 'WebSocket 域名必须是数组'],
  [{ h5BaseUrl: 'https://a.test#x' }, 'H5 域名不能包含片段'],
])('%j is refused: %s', (fields, message) => {
  expect(() => validate(fields)).toThrow(message)
})

// Values are rounded, then held between 500 and 10000. Zero and text count as not given, so they
// yield 2500 and not the lower bound.
test.each([
  [100, 500],
  [20_000, 10_000],
  [1234.6, 1235],
  [0, 2500],
  ['soon', 2500],
])('a connect time-out of %s becomes %i', (connectTimeoutMs, expected) => {
  expect(validate({ connectTimeoutMs }).connectTimeoutMs).toBe(expected)
})

// The search goes on behind the current base and wraps round: after B, with C tried too, comes A.
// An unknown base starts it at the front, and null means that nothing is left.
test.each([
  ['B', ['B'], 'C'],
  ['B', ['B', 'C'], 'A'],
  ['B', ['A', 'C'], null],
  ['X', ['A'], 'B'],
])('after %s, with %j tried, comes %s', (current, tried, next) => {
  expect(nextApiBaseCandidate(['A', 'B', 'C'], current, tried)).toBe(next)
})

test("without a configuration the socket lies on the API's host, without its path", () => {
  expect(getActiveWebsocketUrl()).toBe('wss://api.voltara.example/infra/ws')
})

test.each([
  [{ appKey: 'other' }, 'COS 运行时配置身份不匹配'],
  [{ runtimeConfig: { revision: 2, apiBaseUrls: ['http://evil.test'] } }, 'API 域名必须使用 HTTPS'],
])('a manifest with %j leaves the verified line in force', async (fields, message) => {
  // Puts a good configuration in force first; otherwise the comparison below could not tell a kept
  // line from a blank one.
  await refreshRuntimeDomains()
  const verified = apiBaseCandidates()
  const answer = { schemaVersion: 1, appKey: 'ksv-elec', platform: 'android', ...fields }
  await backend.fail(new URL(UPDATE_MANIFEST_URL).pathname, { answer })

  // The first row fails at the identity check, the second in validation. Both come before
  // applyConfig, the step that changes the line.
  await expect(refreshRuntimeDomains()).rejects.toThrow(message)
  expect(apiBaseCandidates()).toEqual(verified)
})

test('hosts that become known while the built-in one keeps silent are tried at once', async () => {
  await backend.silenceHost('api.voltara.example')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  // The order matters: this look notes its candidates before the refresh brings new ones, so it
  // has to ask for the list again once the first host has timed out.
  const look = probeApiBases()
  const refresh = refreshRuntimeDomains()
  // The clock may move only when the new hosts are in the line, or the second round would find
  // nothing untried.
  await vi.waitUntil(() => apiBaseCandidates().length > 1)
  // The pending probe took its limit before the configuration arrived, so the default of 2500 ms
  // applies.
  await vi.advanceTimersByTimeAsync(2500)
  expect(await look).toBe('https://api2.voltara.example/app-api')
  await refresh
})

test('a build that is pinned to one backend stays there, whatever the manifest offers', async () => {
  const pinned = 'https://api2.voltara.example/app-api'
  vi.stubEnv('VITE_API_BASE_OVERRIDE', pinned)
  onTestFinished(() => void vi.unstubAllEnvs())
  // Modules already loaded keep the override they started with. After the reset the import below
  // builds a fresh instance with a line of its own, so this test must go through runtime and not
  // the functions imported above.
  vi.resetModules()
  const runtime = await import('.')

  expect(runtime.getActiveApiBase()).toBe(pinned)
  await runtime.refreshRuntimeDomains()
  expect(runtime.apiBaseCandidates()).toEqual([pinned])
})
