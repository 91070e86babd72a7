import { isAppItem, isBusy, isDone, isFailed, isQueued, type UpdateItem } from '@/tamsel/platform/update/items'
import { MAIN_PACKAGE } from '@/tamsel/platform/update/manifest'
import type { UpdateCenterState } from '@/tamsel/platform/update/state'

const KB = 1024
const MB = 1024 * KB

const UPDATE_STATUS_TEXT: Partial<Record<UpdateItem['status'], string>> = {
  downloading: '下载中',
  verifying: '校验中',
  installing: '安装中',
  awaiting_system_install: '等待系统安装确认',
  success: '已完成',
  failed: '更新失败',
}

export const statusText = (item: UpdateItem) => UPDATE_STATUS_TEXT[item.status] ?? '等待更新'

export function formatPackageSize(bytes = 0) {
  if (!bytes) return '大小未知'
  return bytes < MB ? `${(bytes / KB).toFixed(1)} KB` : `${(bytes / MB).toFixed(1)} MB`
}

/** Nothing downloaded yet is a size that is known. */
export function progressText(item: UpdateItem) {
  if (!item.totalBytes) return statusText(item)
  const downloaded = item.downloadedBytes ? formatPackageSize(item.downloadedBytes) : '0 KB'
  return `${downloaded} / ${formatPackageSize(item.totalBytes)}`
}

const mandatoryMain = (items: UpdateItem[]) => items.find(item => item.packageKey === MAIN_PACKAGE && item.mandatory)

function heading(items: UpdateItem[]) {
  return items.some(isAppItem)
    ? { badge: 'APP UPDATE', title: '应用更新', subtitle: '正在 App 内安全下载，完成后将打开系统安装确认' }
    : {
        badge: 'RESOURCE UPDATE',
        title: '资源更新',
        subtitle: `本次共 ${items.length} 个资源包，可同时下载并分别安装`,
      }
}

export function updateView({ items, running, mandatory, needsRestart }: UpdateCenterState) {
  const isAllDone = items.length > 0 && items.every(isDone)

  function primaryLabel() {
    if (running) return `正在更新 ${items.filter(isBusy).length} 个资源`
    if (items.some(isFailed)) return '重试失败资源'
    return isAllDone ? '更新完成' : '全部更新'
  }

  return {
    ...heading(items),
    progress: Math.round(items.reduce((sum, item) => sum + item.progress, 0) / (items.length || 1)),
    isAllDone,
    canClose: !running && !needsRestart && !items.some(item => isAppItem(item) && item.mandatory),
    canDefer: !running && !isAllDone && !mandatory,
    /** A mandatory main package needs no button: it starts by itself. */
    hasPrimary: isAllDone || !mandatoryMain(items),
    primaryLabel: primaryLabel(),
  }
}

/**
 * In how many ms a mandatory main package starts by itself; nothing when it doesn't. Without a connection a try costs
 * nothing, but each package `wasted` was on the user's own data, and makes the pause four times as long, up to 192 s.
 */
export function mainPackageDelay({ items, running }: UpdateCenterState, wasted = 0) {
  const main = mandatoryMain(items)
  if (!main || running) return undefined
  if (isFailed(main)) return 3000 * 4 ** Math.min(wasted, 3)
  return isQueued(main) ? 300 : undefined
}

/** Why the back key is refused, if it is. */
export function backRefusal({ running, mandatory }: UpdateCenterState) {
  if (running) return '资源更新中，请稍候'
  return mandatory ? '本次更新完成后才能继续使用' : undefined
}
