import { textOf } from '@/tamsel/helper/text'
import type { UpdateDecision } from './decision'
import { demand, isSha256, MAIN_PACKAGE } from './manifest'

export type UpdateStatus =
  | 'available'
  | 'waiting'
  | 'downloading'
  | 'verifying'
  | 'installing'
  | 'restarting'
  | 'awaiting_system_install'
  | 'success'
  | 'failed'

/** One package to update. The app package has the key "app", because "main" is the app's own resource package. */
export interface UpdateItem extends Omit<UpdateDecision, 'packageType' | 'releaseNotes'> {
  packageType: 'APP' | UpdateDecision['packageType']
  releaseNotes: string
  mandatory: boolean
  status: UpdateStatus
  /** 0 to 90 while downloading, 99 while verifying and installing, 100 when done. */
  progress: number
  downloadedBytes: number
  totalBytes?: number
  errorMessage: string
  /** The app package's file, kept so that it need not be downloaded again. */
  downloadedPath?: string
}

const hasStatus =
  (...statuses: UpdateStatus[]) =>
  (item: UpdateItem) =>
    statuses.includes(item.status)

export const isQueued = hasStatus('available', 'waiting')
export const isBusy = hasStatus('downloading', 'verifying', 'installing', 'restarting')
export const isDone = hasStatus('success', 'awaiting_system_install')
export const isFailed = hasStatus('failed')
export const isAppItem = (item: UpdateItem) => item.packageType === 'APP'

/** Notes written on one line get a line for each "；". */
export function normalizeReleaseNotes(raw: unknown) {
  const notes = textOf(raw) || '优化应用稳定性和使用体验'
  return /[\r\n]/.test(notes) ? notes.replaceAll('\r\n', '\n') : notes.replace(/；\s*(?=\S)/g, '；\n')
}

export const toWgtUpdateItem = (decision: UpdateDecision): UpdateItem => ({
  ...decision,
  packageSize: Math.max(decision.packageSize || 0, 0),
  releaseNotes: textOf(decision.releaseNotes) || '优化资源与使用体验',
  mandatory: decision.updateMode === 'FORCE',
  status: 'available',
  progress: 0,
  downloadedBytes: 0,
  errorMessage: '',
})

/** The manifest may list an app version without a hash, but it is never installed without one. */
export function toAppUpdateItem(decision: UpdateDecision): UpdateItem {
  demand(isSha256(decision.packageSha256), 'APP SHA-256 格式错误')
  const item = toWgtUpdateItem(decision)
  return {
    ...item,
    packageKey: 'app',
    packageType: 'APP',
    packageName: 'Voltara App',
    packageSha256: decision.packageSha256.toLowerCase(),
    totalBytes: item.packageSize,
    releaseNotes: normalizeReleaseNotes(decision.releaseNotes),
  }
}

/** One kind at a time: the app's own resources first, then the app package, the modules last. */
export function selectUpdateItems(app: UpdateItem | undefined, resources: UpdateItem[]) {
  const alone = resources.find(item => item.packageKey === MAIN_PACKAGE) ?? app
  return alone ? [alone] : resources
}

/** The same for two items only when their files are. */
export const apkDownloadKey = ({ packageKey, targetVersionCode, packageSha256, downloadUrl }: UpdateItem) =>
  [packageKey, targetVersionCode, packageSha256.toLowerCase(), downloadUrl].join('|')

/** A new check keeps the finished download of the very same file. */
export function carryDownloadedPaths(items: UpdateItem[], earlier: UpdateItem[]) {
  return items.map(item => {
    const downloadedPath = earlier.find(old => apkDownloadKey(old) === apkDownloadKey(item))?.downloadedPath
    return downloadedPath ? { ...item, downloadedPath } : item
  })
}
