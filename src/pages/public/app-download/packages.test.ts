import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { apkFailureText, fetchAndroidApkInfo } from './android'
import { apkObstacle } from './browser'
import { fetchIosManifest } from './ios'

const backend = useStandIn()

async function apkWith(fields: object) {
  await backend.control('offerUpdate', { name: 'app', mode: 'NONE', fields })
  return fetchAndroidApkInfo({ cacheMaxAgeMs: 0 }).catch(apkFailureText)
}

test('the package is told in megabytes and in Shanghai’s time', async () => {
  const fields = { packageSize: 50 * 1024 * 1024, publishTime: '2024-01-01T00:00:00Z', packageSha256: 'AB'.repeat(32) }
  expect(await apkWith({ ...fields, downloadUrl: 'https://a.test/v.APK?sign=1' })).toMatchObject({
    packageSizeLabel: '50.00 MB',
    publishTimeLabel: '2024-01-01 08:00',
    packageSha256: 'ab'.repeat(32),
  })
})

test.each([
  [{ downloadUrl: 'v.apk' }, 'Android APK 下载地址无效'],
  [{ downloadUrl: 'http://a.test/v.apk' }, 'Android APK 下载地址必须使用安全 HTTPS'],
  [{ downloadUrl: 'https://me:secret@a.test/v.apk' }, 'Android APK 下载地址必须使用安全 HTTPS'],
  [{ downloadUrl: 'https://a.test/get?file=v.apk' }, 'Android 安装包尚未发布为标准 APK'],
  [{ packageSha256: '' }, 'Android 安装包 SHA-256 无效'],
  [{ packageSize: 0, publishTime: 'soon' }, 'Android 安装包大小无效'],
  [{ publishTime: null }, 'Android 安装包更新时间无效'],
])('a package with %j says %s', async (fields, text) => expect(await apkWith(fields)).toBe(text))

test.each([
  [{}, '12'],
  [{ bundleId: 'another.app' }, 'iOS 安装包暂不可用'],
  [{ installManifestUrl: 'https://img.voltara.example.evil.test/a.plist' }, 'iOS 安装入口无效'],
])('the newest iOS version with %j reads %s', async (fields, text) => {
  const sound = {
    bundleId: 'example.voltara.app',
    packageSize: 1,
    installManifestUrl: 'https://img.voltara.example/a.plist',
  }
  const versions = ['9', '12'].map(code => ({ ...sound, versionCode: code, versionName: code, ...fields }))
  const answer = {
    platform: 'ios',
    appKey: 'ksv-elec',
    packages: [{ packageType: 'APP', packageKey: 'main', versions }],
  }
  await backend.fail('/app-updates/ksv-elec/ios/manifest.json', { answer })
  expect(
    await fetchIosManifest().then(
      ({ versionName }) => versionName,
      ({ message }) => message,
    ),
  ).toBe(text)
})

test.each([
  ['iPhone MicroMessenger/8', { guide: true }],
  ['Linux; Android 14', undefined],
  ['iPad', { text: expect.stringContaining('iOS') }],
  ['', { text: expect.stringContaining('手机浏览器') }],
])('the browser %j meets %j', (agent, obstacle) => expect(apkObstacle(agent)).toEqual(obstacle))
