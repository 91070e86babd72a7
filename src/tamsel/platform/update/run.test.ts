import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { openUrl } from '@/kit/device'
import { downloadFile } from '@/kit/download'
import { KitError } from '@/kit/error'
import { removeFile } from '@/kit/files'
import { downloadPackage, installResourcePackage } from '@/kit/host/installer'
import type { UpdateItem } from './items'
import { getPendingVersion, setPendingVersion } from './records'
import { runUpdates } from './run'
import { checkUpdate } from './runtime'
import { getUpdateCenterState, restoreUpdateCenterState, setUpdateCenterState, subscribeUpdateCenter } from './state'

vi.mock('@/kit/download')
vi.mock('@/kit/host/installer')
vi.mock('@/kit/files', async original => ({ ...(await original<object>()), removeFile: vi.fn(async () => {}) }))
vi.mock('@/kit/device', async original => ({ ...(await original<object>()), openUrl: vi.fn() }))

const SHA = 'ab'.repeat(32)
const MEASURED = { ok: true, actualSize: 200, actualSha256: SHA }

const item = (packageKey: string, fields: Partial<UpdateItem> = {}) =>
  ({
    packageKey,
    packageType: packageKey === 'app' ? 'APP' : 2,
    status: 'available',
    progress: 0,
    targetVersionCode: 510,
    downloadUrl: `https://img.example/${packageKey}`,
    packageSize: 200,
    packageSha256: SHA.toUpperCase(),
    ...fields,
  }) as UpdateItem

let bridge: Record<string, unknown>
const measures = (result: unknown) => Object.assign(bridge, { pollFileVerification: () => ({ ready: true, result }) })

async function run(...items: UpdateItem[]) {
  if (items.length > 0) setUpdateCenterState({ items, running: false, mandatory: true })
  const done = runUpdates()
  await vi.advanceTimersByTimeAsync(200_000)
  await done
  return getUpdateCenterState()
}

const backend = useStandIn()

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] })
  vi.resetAllMocks()
  bridge = { verifyApk() {}, startFileVerification: () => ({ ok: true }), installVerifiedApk: () => ({ ok: true }) }
  measures(MEASURED)
  vi.stubGlobal('MrwDirectBridge', bridge)
  vi.stubGlobal('VoltaraRuntime', {
    getDeviceInfo: () => ({ osName: 'android' }),
    getAppInfo: () => ({ appVersionCode: 509, resourceVersionCode: 509 }),
    sendEvent: (_name: string, { packageKey }: UpdateItem, reply: (answer: object) => void) =>
      setTimeout(reply, 1000, { ok: packageKey !== 'refused' }),
  })
  vi.mocked(downloadFile).mockImplementation(async ({ onProgress }) => {
    for (const downloadedBytes of [100, 200]) onProgress?.({ downloadedBytes, totalBytes: 200 })
    return { statusCode: 200, tempFilePath: '/tmp/package' }
  })
  vi.mocked(downloadPackage).mockImplementation(async ({ path }) => ({ statusCode: 206, path }))
  vi.mocked(installResourcePackage).mockResolvedValue({ ok: true })
})
afterEach(() => vi.useRealTimers())

it.each([
  [5, true, 'downloading'],
  [11, false, 'failed'],
])('restores a run of %i minutes ago', (minutes, running, status) => {
  const items = [item('aigc', { status: 'downloading' }), item('game', { status: 'success' })]
  expect(restoreUpdateCenterState({ items, running: true, updatedAt: 0 }, minutes * 60_000)).toMatchObject({
    running,
    items: [{ status }, { status: 'success' }],
  })
})

it.each([
  ['main', 'success'],
  ['app', 'awaiting_system_install'],
])('fetches the %s package only for a host that can verify it, however late', async (key, status) => {
  vi.stubGlobal('MrwDirectBridge', undefined)
  const errorMessage = '当前 App 不支持内存安全校验，请更新原生 App 后重试'
  expect((await run(item(key))).items).toMatchObject([{ status: 'failed', errorMessage }])
  expect(downloadFile).not.toHaveBeenCalled()
  expect(downloadPackage).not.toHaveBeenCalled()

  setTimeout(() => vi.stubGlobal('MrwDirectBridge', bridge), 4000)
  expect((await run()).items).toMatchObject([{ status }])
})

describe('a resource package', () => {
  it('goes through its stages and then waits for a restart', async () => {
    const stages = new Set<string>()
    setUpdateCenterState({ items: [item('main')], mandatory: true })
    const stop = subscribeUpdateCenter(({ items: [main] }) => stages.add(`${main?.status} ${main?.progress}`))
    expect(await run()).toMatchObject({ running: false, finished: true, mandatory: false })
    stop()
    expect([...stages].join(', ')).toBe(
      'available 0, downloading 0, downloading 45, downloading 90, verifying 99, installing 99, success 100',
    )
    expect(getPendingVersion('main')).toBe(510)
    expect(await runUpdates('main')).toBe(false)
  })

  it('is not fetched again while it waits', async () => {
    setPendingVersion('aigc', 510)
    expect((await run(item('aigc'))).items).toMatchObject([{ status: 'success', progress: 100 }])
    expect(downloadFile).not.toHaveBeenCalled()
  })

  it.each([
    ['更新包大小校验失败', () => measures({ ...MEASURED, actualSize: 199 })],
    ['更新包完整性校验失败', () => measures({ ...MEASURED, actualSha256: 'c'.repeat(64) })],
    ['安装包校验结果格式错误', () => measures({ ...MEASURED, actualSize: 0 })],
    ['安装包校验结果格式错误', () => measures({ ...MEASURED, actualSha256: SHA.slice(1) })],
    ['安装包校验结果格式错误', () => measures('{')],
    ['安装包完整性校验失败', () => measures({ ok: false })],
    ['更新包校验超时，请重试', () => Object.assign(bridge, { pollFileVerification: () => ({ ready: false }) })],
    ['无法启动更新包校验', () => Object.assign(bridge, { startFileVerification: () => '' })],
    ['资源包安装超时，请重试', () => vi.mocked(installResourcePackage).mockReturnValue(new Promise(() => {}))],
  ])('fails with "%s", and its file goes', async (errorMessage, arrange) => {
    arrange()
    expect((await run(item('main'))).items).toMatchObject([{ status: 'failed', errorMessage }])
    expect(removeFile).toHaveBeenCalledWith('/tmp/package')
    expect(getPendingVersion('main')).toBe(0)
  })

  it('says in plain words that its download failed', async () => {
    vi.mocked(downloadFile)
      .mockResolvedValueOnce({ statusCode: 404, tempFilePath: undefined })
      .mockRejectedValueOnce(new KitError('downloadFile', 'timeout'))
    const { items } = await run(item('a'), item('b'), item('c', { downloadUrl: 'http://img.example/c' }))
    expect(items.map(item => item.errorMessage)).toEqual([
      'WGT 下载失败',
      '更新失败，请重试',
      'WGT 下载地址必须使用 HTTPS',
    ])
  })

  it('waits its turn, and is not held up by one that fails', async () => {
    setUpdateCenterState({ items: [item('refused'), item('aigc')], mandatory: true })
    void runUpdates()
    await vi.advanceTimersByTimeAsync(500)
    expect(getUpdateCenterState().items).toMatchObject([{ status: 'installing' }, { status: 'verifying' }])
    expect(await run()).toMatchObject({
      finished: true,
      mandatory: true,
      items: [{ errorMessage: '子资源包安装失败' }, { status: 'success' }],
    })
  })

  it('is not started twice when a check resets the state in the middle of its run', async () => {
    setUpdateCenterState({ items: [item('aigc')] })
    void runUpdates()
    expect((await run(item('aigc'))).items).toMatchObject([{ status: 'success' }])
    expect(downloadFile).toHaveBeenCalledOnce()
  })
})

describe('a mandatory package that fails in the background', () => {
  const publish = (fields?: object) => backend.control('offerUpdate', { name: 'main', mode: 'FORCE', fields })

  /** How often the package has been fetched once another page has shown. */
  async function fetches() {
    const check = checkUpdate(true, true)
    await backend.settled()
    await vi.advanceTimersByTimeAsync(5000)
    await check
    return vi.mocked(downloadFile).mock.calls.length
  }

  it('is fetched twice, and then only when asked for or when its file is another one', async () => {
    await publish()
    expect([await fetches(), await fetches(), await fetches()]).toEqual([1, 2, 2])
    await run()
    expect(await fetches()).toBe(3)
    await publish({ packageSha256: SHA })
    expect([await fetches(), await fetches(), await fetches()]).toEqual([4, 5, 5])
  })
})

describe('the app package', () => {
  it('is never handed over with a wrong hash, and is then downloaded anew', async () => {
    measures({ ...MEASURED, actualSha256: 'c'.repeat(64) })
    expect((await run(item('app'))).items).toMatchObject([{ errorMessage: '更新包完整性校验失败' }])
    measures(MEASURED)
    expect((await run()).items).toMatchObject([{ status: 'awaiting_system_install', progress: 100 }])
    expect(downloadPackage).toHaveBeenCalledTimes(2)
  })

  it.each([
    [() => ({ code: 'AUTHORIZATION_REQUIRED' }), '请允许Voltara安装未知应用，返回后点击重试', []],
    [
      () => ({ code: 'URI_MAPPING_FAILED' }),
      '已转到系统浏览器下载，请下载完成后安装；也可复制下载链接',
      ['https://img.example/app'],
    ],
    [() => '', '无法打开系统安装确认', []],
    [undefined, '当前 App 不支持安全安装，请下载安装最新完整包', []],
  ])('keeps its verified file when the hand-over fails: %#', async (installVerifiedApk, errorMessage, opened) => {
    Object.assign(bridge, { installVerifiedApk })
    expect((await run(item('app'))).items).toMatchObject([{ status: 'failed', errorMessage }])
    expect(vi.mocked(openUrl).mock.calls.flat()).toEqual(opened)
    bridge.installVerifiedApk = () => ({ ok: true })
    expect((await run()).items).toMatchObject([{ status: 'awaiting_system_install', errorMessage: '' }])
    expect(downloadPackage).toHaveBeenCalledOnce()
  })

  it.each([
    [404, '安装包下载失败（404）'],
    [0, '安装包下载失败（网络异常）'],
  ])('names a failed download: %i', async (statusCode, errorMessage) => {
    vi.mocked(downloadPackage).mockResolvedValue({ statusCode })
    expect((await run(item('app'))).items).toMatchObject([{ errorMessage }])
  })
})
