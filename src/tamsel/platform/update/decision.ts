import { textOf } from '@/tamsel/helper/text'
import type { Id } from '@/tamsel/request'
import {
  isActive,
  type ManifestIdentity,
  type UpdateManifest,
  type UpdatePackage,
  type UpdateVersion,
  validatePackageKey,
} from './manifest'

const PACKAGE_TYPE_CODES = { APP: 1, WGT: 2 } as const

export interface UpdateDecision extends Omit<UpdateVersion, 'versionCode' | 'versionName' | 'allowedUserIds'> {
  hasUpdate: boolean
  appKey: string
  packageType: 1 | 2
  packageKey: string
  packageName: string
  targetVersionCode: number
  targetVersionName: string
}

export interface InstalledPackage {
  packageKey: string
  currentVersionCode: number
}

/** Who asks: a version can be kept for some users and for a share of the installations. */
interface Audience {
  installId: string
  userId?: Id
}

export interface Installation extends Audience {
  /** The version of the installed Android package. */
  baseVersionCode: number
  installedPackages: InstalledPackage[]
}

const NO_APP_UPDATE = { hasUpdate: false, updateMode: 'NONE' } as const

/** 0 to 99, by the 32-bit FNV-1a hash of the text's UTF-16 code units. */
export function rolloutBucket(text: string) {
  let hash = 2166136261
  for (let index = 0; index < text.length; index++) hash = Math.imul(hash ^ text.charCodeAt(index), 16777619)
  return (hash >>> 0) % 100
}

/** An installation keeps its bucket from check to check, so raising the rollout only ever adds installations. */
export function isInRollout(
  { rollout }: Pick<UpdateVersion, 'rollout'>,
  { appKey, platform }: ManifestIdentity,
  packageKey: string,
  installId: string,
) {
  if (rollout >= 100) return true
  return installId !== '' && rolloutBucket([appKey, platform, packageKey, installId].join('|')) < rollout
}

export function decideUpdate(
  manifest: ManifestIdentity,
  { packageType, packageKey, packageName }: UpdatePackage,
  version: UpdateVersion,
  installedVersionCode: number,
  { installId, userId }: Audience,
): UpdateDecision {
  const { versionCode, versionName, allowedUserIds, updateMode, ...file } = version
  const isOpen =
    (allowedUserIds.length === 0 || allowedUserIds.includes(textOf(userId))) &&
    isInRollout(version, manifest, packageKey, installId)
  const hasUpdate = versionCode > installedVersionCode && isActive(version) && isOpen
  return {
    ...file,
    hasUpdate,
    updateMode: hasUpdate || updateMode === 'DISABLED' ? updateMode : 'NONE',
    appKey: manifest.appKey,
    packageType: PACKAGE_TYPE_CODES[packageType],
    packageKey,
    packageName,
    targetVersionCode: versionCode,
    targetVersionName: versionName,
  }
}

/** The newest version that fits decides alone: when it offers nothing, no older one steps in. */
export function decidePackages(manifest: UpdateManifest, installation: Installation) {
  const { baseVersionCode: base, installedPackages } = installation
  const installed = new Map(installedPackages.map(one => [validatePackageKey(one.packageKey), one.currentVersionCode]))
  const fitsBase = ({ minBaseVersionCode: min, maxBaseVersionCode: max }: UpdateVersion) =>
    min <= base && base <= (max ?? base)

  function decideResource(entry: UpdatePackage) {
    const current = installed.get(entry.packageKey)
    const version = entry.versions.find(fitsBase)
    return version && current !== undefined ? [decideUpdate(manifest, entry, version, current, installation)] : []
  }

  const app = manifest.packages.find(entry => entry.packageType === 'APP')
  return {
    app: app ? decideUpdate(manifest, app, app.versions[0], base, installation) : NO_APP_UPDATE,
    resources: manifest.packages
      .filter(entry => entry.packageType === 'WGT')
      .flatMap(decideResource)
      .filter(decision => decision.hasUpdate),
  }
}
