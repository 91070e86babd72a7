import { chinaTimeText, readTime } from '@/tamsel/helper/date'
import { errorText } from '@/tamsel/helper/error'
import { demand, isSha256, validateUpdateManifest } from '@/tamsel/platform/update/manifest'
import { fetchUpdateManifest, UPDATE_APP_KEY, UPDATE_PLATFORM } from '@/tamsel/platform/update/manifest-file'
import { hasCredentials, parseAddress } from './address'

export interface AndroidApkInfo {
  versionCode: number
  versionName: string
  downloadUrl: string
  packageSize: number
  packageSizeLabel: string
  packageSha256: string
  publishTime: number
  publishTimeLabel: string
}

export const apkFailureText = (error: unknown) => errorText(error, 'Android 安装包暂不可用')

export function formatApkSize(bytes: unknown) {
  const size = Number(bytes)
  demand(Number.isFinite(size) && size > 0, 'Android 安装包大小无效')
  return `${(size / 1024 / 1024).toFixed(2)} MB`
}

/** 0 → "1970-01-01 08:00" */
export function formatApkPublishTime(value: unknown) {
  const time = readTime(value)
  demand(!Number.isNaN(time), 'Android 安装包更新时间无效')
  return chinaTimeText(time).slice(0, 16)
}

/** The newest app package, whoever the updater would offer it to. */
export async function fetchAndroidApkInfo(options?: { cacheMaxAgeMs: number }): Promise<AndroidApkInfo> {
  const identity = { appKey: UPDATE_APP_KEY, platform: UPDATE_PLATFORM }
  const { packages } = validateUpdateManifest(await fetchUpdateManifest(options), identity)
  const version = packages.find(({ packageType }) => packageType === 'APP')?.versions[0]
  const address = parseAddress(version?.downloadUrl)
  demand(version && address, 'Android APK 下载地址无效')
  demand(address.protocol === 'https:' && !hasCredentials(address), 'Android APK 下载地址必须使用安全 HTTPS')
  demand(/\.apk$/i.test(address.pathname), 'Android 安装包尚未发布为标准 APK')
  demand(isSha256(version.packageSha256), 'Android 安装包 SHA-256 无效')
  demand(version.versionName.trim(), 'Android 安装包版本信息无效')
  return {
    versionCode: version.versionCode,
    versionName: version.versionName.trim(),
    downloadUrl: address.href,
    packageSize: version.packageSize,
    packageSizeLabel: formatApkSize(version.packageSize),
    packageSha256: version.packageSha256.toLowerCase(),
    publishTime: readTime(version.publishTime),
    publishTimeLabel: formatApkPublishTime(version.publishTime),
  }
}
