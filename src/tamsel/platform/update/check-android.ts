import { getAppInfo } from '@/kit/device'
import type { AppInfo } from '@/kit/host'
import { showToast } from '@/kit/messages'
import { currentPage, fetchPage, reportFailedMove } from '@/kit/pages'
import { isRecord } from '@/tamsel/helper/record'
import { toast } from '@/tamsel/helper/toast'
import { go } from '@/tamsel/router'
import { useUserStore } from '@/tamsel/stores/user'
import { getInstallId } from '../device'
import { quickCall } from '../native-host/call'
import type { UpdateCheckResult } from './check-result'
import { decidePackages, type InstalledPackage } from './decision'
import {
  apkDownloadKey,
  carryDownloadedPaths,
  isAppItem,
  isFailed,
  selectUpdateItems,
  toAppUpdateItem,
  toWgtUpdateItem,
  type UpdateItem,
} from './items'
import { MAIN_PACKAGE, validatePackageKey, validateUpdateManifest } from './manifest'
import { fetchUncheckedManifest, fetchUpdateManifest, UPDATE_APP_KEY, UPDATE_PLATFORM } from './manifest-file'
import { dropPendingVersion, getLastCheck, getPendingVersion, isDeferred, setLastCheck } from './records'
import { runUpdates } from './run'
import { getUpdateCenterState, setUpdateCenterState } from './state'

const UPDATE_PAGE = '/pages/update/index'
const THROTTLE_MS = 15 * 60_000
const BACKGROUND_RUN_DELAY_MS = 100
/** Each can cost the whole download, on the user's own data. */
const UNASKED_TRIES = 2
const AT_REST = { running: false, finished: true, mandatory: false, needsRestart: false }

let optionalUpdatePrompted = false
/** The files that were tried in vain since the app's start, each as often as it was. */
const failedUnasked: string[] = []
/** The main package that was installed before this start. If it doesn't run by now, it never will. */
let installedBefore: number | undefined

/** The version of the main package that still waits for a restart, or 0. One that runs by now is announced. */
function settlePendingVersion({ appVersionCode, resourceVersion, resourceVersionCode }: AppInfo) {
  const pending = getPendingVersion(MAIN_PACKAGE)
  installedBefore ??= pending
  if (!pending) return 0
  const isRunning = pending === resourceVersionCode
  // A new app package brings its own resources: what was installed for the old one will never start.
  const hasNewBase = (getLastCheck()?.baseVersionCode ?? appVersionCode) !== appVersionCode
  if (isRunning) showToast(`已更新至 ${resourceVersion || resourceVersionCode}`, { duration: 2600, icon: 'success' })
  if (isRunning || hasNewBase) dropPendingVersion(MAIN_PACKAGE)
  return pending > resourceVersionCode && pending !== installedBefore && !hasNewBase ? pending : 0
}

function wasCheckedLately({ appVersionCode, resourceVersionCode }: AppInfo) {
  const last = getLastCheck()
  if (last?.baseVersionCode !== appVersionCode || last.currentWgtVersionCode !== resourceVersionCode) return false
  const age = Date.now() - last.checkedAt
  return age >= 0 && age < THROTTLE_MS
}

async function installedPackages({ resourceVersionCode }: AppInfo) {
  const modules = (await quickCall('listWgtModules'))?.modules
  const packages: InstalledPackage[] = [{ packageKey: MAIN_PACKAGE, currentVersionCode: resourceVersionCode }]
  for (const module of Array.isArray(modules) ? modules.filter(isRecord) : []) {
    const packageKey = validatePackageKey(module.packageKey || module.id, 'WGT packageKey 格式错误')
    const code = Number(module.currentVersionCode)
    if (packages.some(listed => listed.packageKey === packageKey)) continue
    packages.push({ packageKey, currentVersionCode: Number.isInteger(code) && code > 0 ? code : 0 })
  }
  return packages
}

async function findUpdates(versions: AppInfo, isRoutine: boolean) {
  const identity = { appKey: UPDATE_APP_KEY, platform: UPDATE_PLATFORM }
  const manifest = validateUpdateManifest(
    await (isRoutine ? fetchUpdateManifest() : fetchUncheckedManifest()),
    identity,
  )
  const { app, resources } = decidePackages(manifest, {
    baseVersionCode: versions.appVersionCode,
    installedPackages: await installedPackages(versions),
    installId: getInstallId(),
    userId: useUserStore().userInfo.id,
  })
  // A main package that was installed in vain would only be installed in vain again.
  const inVain = getPendingVersion(MAIN_PACKAGE)
  const due = resources.filter(one => one.packageKey !== MAIN_PACKAGE || one.targetVersionCode !== inVain)
  const items = selectUpdateItems(app.hasUpdate ? toAppUpdateItem(app) : undefined, due.map(toWgtUpdateItem))
  return carryDownloadedPaths(items, getUpdateCenterState().items)
}

/** Its code comes first: the back key would leave its frame, also when the update is mandatory. */
function openUpdatePage() {
  fetchPage(UPDATE_PAGE).then(() => {
    if (currentPage()?.path !== UPDATE_PAGE) go(UPDATE_PAGE)
  }, reportFailedMove)
}

const mayRunUnasked = (item: UpdateItem) =>
  failedUnasked.filter(file => file === apkDownloadKey(item)).length < UNASKED_TRIES

async function runUnasked() {
  const { items } = getUpdateCenterState()
  const due = items.filter(mayRunUnasked).map(item => item.packageKey)
  if (due.length > 0 && (await runUpdates(...due)))
    failedUnasked.push(...getUpdateCenterState().items.filter(isFailed).map(apkDownloadKey))
}

/** Nobody asked, so the user is disturbed as little as the update allows. */
function offerUnasked(items: UpdateItem[]) {
  const app = items.find(isAppItem)
  if (app) {
    if (!isDeferred(app)) openUpdatePage()
  } else if (items.some(item => item.mandatory)) {
    setTimeout(runUnasked, BACKGROUND_RUN_DELAY_MS)
  } else if (!optionalUpdatePrompted) {
    optionalUpdatePrompted = true
    openUpdatePage()
  }
}

/** Rejects when the manifest cannot be had or trusted; the update centre then stays as it was. */
export async function checkOnAndroid(silent: boolean, bypassThrottle: boolean): Promise<UpdateCheckResult> {
  const versions = getAppInfo()
  const versionCode = settlePendingVersion(versions)
  if (versionCode) {
    setUpdateCenterState(AT_REST)
    return { status: 'installed-pending', versionCode }
  }

  const isRoutine = silent && !bypassThrottle
  if (isRoutine && wasCheckedLately(versions)) return { status: 'skipped' }
  setLastCheck({
    checkedAt: Date.now(),
    baseVersionCode: versions.appVersionCode,
    currentWgtVersionCode: versions.resourceVersionCode,
  })

  const items = await findUpdates(versions, isRoutine)
  if (items.length === 0) {
    if (!silent) toast('当前已是最新版本')
    setUpdateCenterState({ ...AT_REST, items })
    return { status: 'latest', items: [] }
  }

  setUpdateCenterState({ ...AT_REST, items, finished: false, mandatory: items.some(item => item.mandatory) })
  if (silent) offerUnasked(items)
  else openUpdatePage()
  return { status: 'update-found', items: getUpdateCenterState().items }
}
