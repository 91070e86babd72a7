import { fieldsOf, isRecord } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { validateRuntimeDomainConfig } from '../runtime-config/validate'

/** The app's own resource package, and in the manifest also the app package. */
export const MAIN_PACKAGE = 'main'

/** "APP" is the complete Android package, "WGT" a resource package: the app's own pages or one of the host's modules. */
const PACKAGE_TYPES = ['APP', 'WGT'] as const
const UPDATE_MODES = ['NONE', 'SUGGEST', 'FORCE', 'DISABLED'] as const

export type PackageType = (typeof PACKAGE_TYPES)[number]
export type UpdateMode = (typeof UPDATE_MODES)[number]

export interface UpdateVersion {
  versionCode: number
  versionName: string
  updateMode: UpdateMode
  downloadUrl: string
  /** Bytes. */
  packageSize: number
  packageSha256: string
  packageMd5: string
  /** The share of installations that get this version, in percent. */
  rollout: number
  /** The installed apps that a resource version fits, both ends included; null is no upper end. */
  minBaseVersionCode: number
  maxBaseVersionCode: number | null
  /** Empty for everybody. */
  allowedUserIds: string[]
  releaseNotes?: unknown
  publishTime?: unknown
}

export interface UpdatePackage {
  packageType: PackageType
  packageKey: string
  packageName: string
  /** Newest first. */
  versions: [UpdateVersion, ...UpdateVersion[]]
}

export interface ManifestIdentity {
  appKey: string
  platform: string
}

export interface UpdateManifest extends ManifestIdentity {
  packages: UpdatePackage[]
}

export const isActive = ({ updateMode }: UpdateVersion) => updateMode === 'SUGGEST' || updateMode === 'FORCE'
export const isHttps = (url: string) => /^https:\/\//i.test(url)
export const isSha256 = (text: string) => /^[0-9a-f]{64}$/i.test(text)

const isVersionCode = (code: number) => Number.isInteger(code) && code > 0
const oneOf = <Word>(words: readonly Word[], raw: unknown) => words.find(word => word === textOf(raw).toUpperCase())

export function demand(holds: unknown, fault: string): asserts holds {
  if (!holds) throw new Error(fault)
}

export function validatePackageKey(raw: unknown, fault = '更新包 packageKey 格式错误') {
  const key = textOf(raw)
  demand(/^[a-z][a-z0-9-]{0,63}$/.test(key), fault)
  return key
}

function validateResourceVersion(version: UpdateVersion) {
  const { packageSha256, packageSize, minBaseVersionCode: min, maxBaseVersionCode: max } = version
  demand(isSha256(packageSha256), 'WGT SHA-256 格式错误')
  demand(Number.isFinite(packageSize) && packageSize > 0, 'WGT 文件大小格式错误')
  demand(isVersionCode(min) && (max === null || (isVersionCode(max) && max >= min)), 'WGT 基座兼容范围错误')
}

/** Only a version that is offered has to be complete. */
export function validateUpdateVersion(raw: unknown, packageType: PackageType) {
  const fields = fieldsOf(raw)
  const versionCode = Number(fields.versionCode)
  demand(isVersionCode(versionCode), 'versionCode 格式错误')
  const updateMode = oneOf(UPDATE_MODES, fields.updateMode || 'NONE')
  demand(updateMode, '更新策略格式错误')

  const maxBase = fields.maxBaseVersionCode ?? null
  const version: UpdateVersion = {
    ...fields,
    versionCode,
    updateMode,
    versionName: textOf(fields.versionName),
    downloadUrl: textOf(fields.downloadUrl),
    packageSize: Number(fields.packageSize ?? 0),
    packageSha256: textOf(fields.packageSha256),
    packageMd5: textOf(fields.packageMd5),
    rollout: Math.min(Math.max(Number(fields.rollout ?? 100) || 0, 0), 100),
    minBaseVersionCode: Number(fields.minBaseVersionCode ?? 0),
    maxBaseVersionCode: maxBase === null ? null : Number(maxBase),
    allowedUserIds: Array.isArray(fields.allowedUserIds) ? fields.allowedUserIds.map(textOf).filter(Boolean) : [],
  }
  if (!isActive(version)) return version

  demand(isHttps(version.downloadUrl), '更新包必须使用 HTTPS 地址')
  demand(version.versionName, '更新包缺少版本名称')
  if (packageType === 'WGT') validateResourceVersion(version)
  return version
}

function validatePackage(raw: unknown, earlier: UpdatePackage[]): UpdatePackage {
  const fields = fieldsOf(raw)
  const packageType = oneOf(PACKAGE_TYPES, fields.packageType)
  demand(packageType, '更新包类型格式错误')
  const packageKey = validatePackageKey(fields.packageKey)
  const isNew = !earlier.some(other => other.packageType === packageType && other.packageKey === packageKey)
  if (packageType === 'APP') demand(packageKey === MAIN_PACKAGE && isNew, 'COS 更新清单 APP 整包配置重复或标识错误')
  demand(isNew, `COS 更新清单存在重复包：${packageKey}`)

  const versions = (Array.isArray(fields.versions) ? fields.versions : [])
    .map(version => validateUpdateVersion(version, packageType))
    .sort((a, b) => b.versionCode - a.versionCode)
  const [newest, ...older] = versions
  demand(newest, `COS 更新清单缺少版本：${packageKey}`)
  const codes = new Set(versions.map(version => version.versionCode))
  demand(codes.size === versions.length, `更新包版本号重复：${packageKey}`)

  const packageName = textOf(fields.packageName) || packageKey
  return { ...fields, packageType, packageKey, packageName, versions: [newest, ...older] }
}

/** One fault anywhere makes the whole manifest invalid. */
export function validateUpdateManifest(raw: unknown, { appKey, platform }: ManifestIdentity): UpdateManifest {
  demand(isRecord(raw), 'COS 更新清单格式错误')
  demand(Number(raw.schemaVersion) === 1, 'COS 更新清单版本不受支持')
  demand(raw.appKey === appKey, 'COS 更新清单 appKey 不匹配')
  demand(raw.platform === platform, 'COS 更新清单平台不匹配')
  demand(Array.isArray(raw.packages), 'COS 更新清单缺少 packages')

  const packages: UpdatePackage[] = []
  for (const entry of raw.packages) packages.push(validatePackage(entry, packages))
  if (raw.runtimeConfig) validateRuntimeDomainConfig(raw.runtimeConfig)
  return { ...raw, appKey, platform, packages }
}
