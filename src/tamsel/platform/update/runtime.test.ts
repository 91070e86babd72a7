import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import type { AppInfo } from '@/kit/host'
import { go } from '@/tamsel/router'
import { deferSuggestedUpdate, getPendingVersion, setPendingVersion } from './records'
import { runUpdates } from './run'
import { checkUpdate, checkUpdateOnPageShow } from './runtime'
import { getUpdateCenterState, hasPendingUpdate, setUpdateCenterState } from './state'

vi.mock('@/tamsel/router', async original => ({ ...(await original<object>()), go: vi.fn() }))
vi.mock('./run')

const MINUTE = 60_000
const backend = useStandIn()
const offer = (name: string, mode: string, fields?: object) => backend.control('offerUpdate', { name, mode, fields })
const statusOf = async (check: ReturnType<typeof checkUpdate>) => (await check).status

let phone: { os: string; versions: AppInfo; answer: unknown }

/** Whether the check has opened the update page. */
async function opensPage(silent: boolean) {
  vi.mocked(go).mockClear()
  await checkUpdate(silent, true)
  await vi.advanceTimersByTimeAsync(100)
  return vi.mocked(go).mock.calls.length > 0
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] })
  vi.mocked(runUpdates).mockClear()
  setUpdateCenterState({ items: [], running: false })
  phone = {
    os: 'android',
    versions: { appVersion: '3.0.5', appVersionCode: 509, resourceVersion: '3.0.5', resourceVersionCode: 509 },
    answer: { modules: [{ id: 'aigc', currentVersionCode: 120 }] },
  }
  vi.stubGlobal('VoltaraRuntime', {
    getDeviceInfo: () => ({ osName: phone.os }),
    getAppInfo: () => phone.versions,
    sendEvent: (_name: string, _payload: object, reply: (answer: unknown) => void) =>
      phone.answer && reply(phone.answer),
  })
})
afterEach(() => vi.useRealTimers())

it('has nothing to update in a plain browser', async () => {
  vi.stubGlobal('VoltaraRuntime', undefined)
  expect(await checkUpdate()).toEqual({ status: 'unsupported' })
})

describe('on iOS', () => {
  it.each([
    ['{"status":"update-found"}', { status: 'update-found' }],
    [{ status: 'failed' }, { status: 'failed', message: '原生更新检查失败，请稍后重试' }],
    [{ status: 'ok' }, { status: 'failed', message: '当前 iOS 底座不支持手动检查，请升级安装包' }],
    [undefined, { status: 'failed', message: '原生更新检查超时，请稍后重试' }],
  ])('asks the host, and only when the user has asked: %j', async (answer, result) => {
    Object.assign(phone, { os: 'ios', answer })
    expect(await checkUpdate(true)).toEqual({ status: 'skipped' })
    const check = checkUpdate()
    await vi.advanceTimersByTimeAsync(30_000)
    expect(await check).toEqual(result)
  })
})

describe('what is offered', () => {
  it('is the main package first, then the app, then the modules', async () => {
    const offered = async () => (await checkUpdate()).items?.map(item => item.packageKey)
    for (const name of ['main', 'module', 'app']) await offer(name, 'SUGGEST')
    expect(await offered()).toEqual(['main'])
    phone.versions.resourceVersionCode = 510
    expect(await offered()).toEqual(['app'])
    phone.versions.appVersionCode = 520
    expect(await offered()).toEqual(['aigc'])
    expect(hasPendingUpdate.value).toBe(true)
  })

  it('does not wait for a host that never lists its modules', async () => {
    await offer('app', 'SUGGEST')
    phone.answer = undefined
    const check = checkUpdate()
    await backend.settled()
    await vi.advanceTimersByTimeAsync(5000)
    expect((await check).items).toMatchObject([{ packageKey: 'app' }])
  })

  it.each([
    ['一；  二；', '一；\n二；'],
    ['一；二\r\n三', '一；二\n三'],
    ['', '优化应用稳定性和使用体验'],
  ])('has the app notes %j in lines', async (releaseNotes, lines) => {
    await offer('app', 'SUGGEST', { releaseNotes })
    expect((await checkUpdate()).items).toMatchObject([{ releaseNotes: lines }])
  })

  it('stays as it was when a check fails, and only a manual check says so', async () => {
    await offer('app', 'SUGGEST')
    await checkUpdate(true, true)
    await offer('app', 'FORCE', { packageSha256: '' })
    expect(await checkUpdate(true, true)).toEqual({ status: 'failed', message: 'APP SHA-256 格式错误' })
    expect(backend.toast()).toBeUndefined()

    phone.answer = { modules: [{ id: 'Bad_Key' }] }
    await checkUpdate()
    expect(backend.toast()).toBe('WGT packageKey 格式错误')
    await backend.setHostOnline('img.voltara.example', false)
    await checkUpdate()
    expect(backend.toast()).toBe('检查更新失败')
    expect(getUpdateCenterState().items).toMatchObject([{ packageKey: 'app', mandatory: false }])
  })
})

describe('the update page', () => {
  it('opens unasked only once for optional resources', async () => {
    await offer('module', 'SUGGEST')
    expect([await opensPage(true), await opensPage(true), await opensPage(false)]).toEqual([true, false, true])
  })

  it('stays shut while mandatory resources install in the background', async () => {
    await offer('module', 'FORCE')
    expect(await opensPage(true)).toBe(false)
    expect(runUpdates).toHaveBeenCalled()
  })

  it('leaves the user alone for a day with an app version that was put off', async () => {
    await offer('app', 'SUGGEST')
    expect(await opensPage(true)).toBe(true)
    deferSuggestedUpdate()
    expect([await opensPage(true), await opensPage(false)]).toEqual([false, true])
    vi.advanceTimersByTime(24 * 60 * MINUTE)
    expect(await opensPage(true)).toBe(true)
  })

  it('does so while storage is full, too', async () => {
    await offer('app', 'SUGGEST', { versionCode: 530 })
    await checkUpdate()
    const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('full', 'QuotaExceededError')
    })
    onTestFinished(() => full.mockRestore())
    deferSuggestedUpdate()
    full.mockRestore()
    expect(await opensPage(true)).toBe(false)
  })

  it.each([
    ['FORCE', 520],
    ['SUGGEST', 521],
  ])('does not hold %s %i back for that', async (mode, versionCode) => {
    await offer('app', 'SUGGEST')
    await checkUpdate()
    deferSuggestedUpdate()
    await offer('app', mode, { versionCode })
    expect(await opensPage(true)).toBe(true)
  })
})

describe('an installed main package', () => {
  beforeEach(async () => {
    await checkUpdate(true, true)
    setPendingVersion('main', 510)
  })

  it('waits for the restart, and is announced once', async () => {
    expect(await checkUpdate()).toEqual({ status: 'installed-pending', versionCode: 510 })
    Object.assign(phone.versions, { resourceVersion: '3.0.6', resourceVersionCode: 510 })
    expect(await statusOf(checkUpdate(true, true))).toBe('latest')
    expect([backend.toast(), getPendingVersion('main')]).toEqual(['已更新至 3.0.6', 0])
  })

  it('is forgotten when a new app has replaced it', async () => {
    phone.versions.appVersionCode = 520
    expect(await statusOf(checkUpdate(true, true))).toBe('latest')
    expect([backend.toast(), getPendingVersion('main')]).toEqual([undefined, 0])
  })
})

describe('checks that nobody asked for', () => {
  it('rest for 15 minutes unless a version has changed', async () => {
    const checkAfter = (minutes: number) => {
      vi.advanceTimersByTime(minutes * MINUTE)
      return statusOf(checkUpdate(true))
    }
    expect([await checkAfter(0), await checkAfter(10), await checkAfter(5)]).toEqual(['latest', 'skipped', 'latest'])
    phone.versions.appVersionCode++
    expect(await checkAfter(0)).toBe('latest')
  })

  it('follow a page show at most every 30 s, and never during a run', async () => {
    const showAt = (seconds: number) => statusOf(checkUpdateOnPageShow(seconds * 1000))
    expect(await Promise.all([showAt(100), showAt(101)])).toEqual(['latest', 'latest'])
    expect([await showAt(129), await showAt(130), await showAt(129)]).toEqual(['page-throttled', 'latest', 'latest'])
    setUpdateCenterState({ running: true })
    expect(await showAt(500)).toBe('update-running')
  })
})
