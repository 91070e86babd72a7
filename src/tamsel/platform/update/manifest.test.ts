import { describe, expect, it } from 'vitest'
import { decidePackages, type Installation, isInRollout, rolloutBucket } from './decision'
import { validateUpdateManifest, validateUpdateVersion } from './manifest'

const identity = { appKey: 'ksv-elec', platform: 'android' }

const version = (fields = {}) => ({
  versionCode: 510,
  versionName: '3.0.6',
  updateMode: 'suggest',
  downloadUrl: 'HTTPS://img.example/a',
  packageSize: 100,
  packageSha256: 'aB'.repeat(32),
  minBaseVersionCode: 500,
  ...fields,
})
const wgt = (packageKey: string, ...versions: object[]) => ({ packageType: 'wgt', packageKey, versions })
const app = (...versions: object[]) => ({ packageType: 'APP', packageKey: 'main', versions })
const validate = (fields: object) =>
  validateUpdateManifest({ schemaVersion: 1, ...identity, packages: [], ...fields }, identity)

describe('a version', () => {
  it.each([
    [{ versionCode: 1.5 }, 'versionCode 格式错误'],
    [{ updateMode: 'SOON' }, '更新策略格式错误'],
    [{ downloadUrl: 'http://img.example/a', versionName: '' }, '更新包必须使用 HTTPS 地址'],
    [{ versionName: undefined }, '更新包缺少版本名称'],
    [{ packageSha256: 'a'.repeat(63) }, 'WGT SHA-256 格式错误'],
    [{ packageSize: 0 }, 'WGT 文件大小格式错误'],
    [{ minBaseVersionCode: undefined }, 'WGT 基座兼容范围错误'],
    [{ maxBaseVersionCode: 499 }, 'WGT 基座兼容范围错误'],
  ])('with %j is refused', (fields, fault) => {
    expect(() => validateUpdateVersion(version(fields), 'WGT')).toThrow(fault)
  })

  it('needs nothing but its code while it is not offered', () => {
    expect(validateUpdateVersion({ versionCode: '7', rollout: null, allowedUserIds: 'all' }, 'WGT')).toMatchObject({
      versionCode: 7,
      updateMode: 'NONE',
      rollout: 100,
      maxBaseVersionCode: null,
      allowedUserIds: [],
    })
  })

  it('of the app needs neither hash nor base range', () => {
    const raw = version({ packageSha256: '', minBaseVersionCode: 0, rollout: 250 })
    expect(validateUpdateVersion(raw, 'APP')).toMatchObject({ updateMode: 'SUGGEST', rollout: 100 })
  })
})

it.each([
  [{ schemaVersion: 2 }, 'COS 更新清单版本不受支持'],
  [{ appKey: 'other' }, 'COS 更新清单 appKey 不匹配'],
  [{ platform: 'ios' }, 'COS 更新清单平台不匹配'],
  [{ packages: null }, 'COS 更新清单缺少 packages'],
  [{ packages: [null] }, '更新包类型格式错误'],
  [{ packages: [wgt('Main', version())] }, '更新包 packageKey 格式错误'],
  [{ packages: [{ ...app(version()), packageKey: 'app' }] }, 'COS 更新清单 APP 整包配置重复或标识错误'],
  [{ packages: [app(version()), app(version())] }, 'COS 更新清单 APP 整包配置重复或标识错误'],
  [{ packages: [wgt('aigc', version()), wgt(' aigc ', version())] }, 'COS 更新清单存在重复包：aigc'],
  [{ packages: [wgt('aigc')] }, 'COS 更新清单缺少版本：aigc'],
  [{ packages: [wgt('aigc', version(), version())] }, '更新包版本号重复：aigc'],
  [{ runtimeConfig: { revision: 1, apiBaseUrls: ['http://api.example'] } }, 'API 域名必须使用 HTTPS'],
])('refuses faulty manifest %#', (fields, fault) => {
  expect(() => validate(fields)).toThrow(fault)
})

describe('the rollout', () => {
  it('buckets by FNV-1a', () => {
    expect([rolloutBucket('a'), rolloutBucket('foobar')]).toEqual([0xe40c292c % 100, 0xbf9cf968 % 100])
  })

  it('takes in an installation once it has passed its bucket', () => {
    const bucket = rolloutBucket('ksv-elec|android|main|phone-1')
    const isIn = (rollout: number, installId = 'phone-1') => isInRollout({ rollout }, identity, 'main', installId)
    expect([isIn(bucket), isIn(bucket + 1), isIn(99, ''), isIn(100, '')]).toEqual([false, true, false, true])
  })
})

describe('the decision', () => {
  const decide = (packages: object[], installation: Partial<Installation> = {}) =>
    decidePackages(validate({ packages }), {
      baseVersionCode: 509,
      installId: 'phone-1',
      installedPackages: [{ packageKey: 'main', currentVersionCode: 509 }],
      ...installation,
    })
  const newer = (fields: object) => version({ versionCode: 511, ...fields })

  it.each([
    ['the newest version', [version(), newer({})], [511]],
    ['nothing older when the newest is NONE', [version({ updateMode: 'FORCE' }), newer({ updateMode: 'NONE' })], []],
    [
      'the newest that fits the base',
      [version({ maxBaseVersionCode: 509 }), newer({ minBaseVersionCode: 510 })],
      [510],
    ],
    ['nothing made for older bases', [version({ maxBaseVersionCode: 508 })], []],
    ['nothing that is installed already', [version({ versionCode: 509 })], []],
    ['nothing outside the rollout', [version({ rollout: 0 })], []],
  ])('offers %s', (_, versions, codes) => {
    const { resources } = decide([wgt('main', ...versions), wgt('not-installed', version())])
    expect(resources.map(decision => decision.targetVersionCode)).toEqual(codes)
  })

  it.each([
    ['FORCE', true, 'FORCE'],
    ['NONE', false, 'NONE'],
    ['DISABLED', false, 'DISABLED'],
  ])('of the app follows its newest version: %s', (mode, hasUpdate, updateMode) => {
    const packages = [app(version({ updateMode: 'FORCE' }), newer({ updateMode: mode }))]
    expect(decide(packages).app).toMatchObject({ hasUpdate, updateMode, packageType: 1 })
  })

  it.each([
    [1001, true],
    ['1001', true],
    [1002, false],
    [undefined, false],
  ])('keeps a version for its listed users: %j', (userId, hasUpdate) => {
    expect(decide([app(version({ allowedUserIds: [' 1001', ''] }))], { userId }).app.hasUpdate).toBe(hasUpdate)
  })
})
