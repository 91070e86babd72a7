import { downloadFile } from '@/kit/download'
import { removeFile, toFullPath } from '@/kit/files'
import { installResourcePackage } from '@/kit/host/installer'
import { report } from '@/tamsel/api/app/device'
import { within } from '@/tamsel/helper/async'
import { errorText } from '@/tamsel/helper/error'
import { succeeds } from '@/tamsel/request'
import { callHost } from '../native-host/call'
import type { UpdateItem } from './items'
import { demand, isHttps, MAIN_PACKAGE } from './manifest'
import { reportDownload, reportStage } from './progress'
import { getPendingVersion, setPendingVersion } from './records'
import { patchUpdateItem } from './state'
import { demandVerifier, verifyFileNatively } from './verify'

const STEP_LIMIT_MS = 120_000
const FAILED = '更新失败，请重试'

let nativeVerificationQueue: Promise<unknown> = Promise.resolve()

/** Packages download side by side, but the host verifies and installs one at a time. */
function inTurn(step: () => Promise<void>) {
  const done = nativeVerificationQueue.then(step)
  nativeVerificationQueue = Promise.allSettled([done])
  return done
}

async function download(item: UpdateItem) {
  reportStage(item, 'downloading')
  demand(isHttps(item.downloadUrl), 'WGT 下载地址必须使用 HTTPS')
  await demandVerifier()
  const { tempFilePath } = await downloadFile({
    url: item.downloadUrl,
    timeout: STEP_LIMIT_MS,
    onProgress: progress => reportDownload(item, progress),
  })
  demand(tempFilePath, 'WGT 下载失败')
  return tempFilePath
}

async function reportNewVersion() {
  if (!(await succeeds(report()))) console.warn('[WGT Version Report] The device report failed')
}

async function installWgtMain(filePath: string) {
  const { ok, message } = await installResourcePackage(filePath)
  demand(ok, message || FAILED)
  void reportNewVersion()
}

async function installWgtModule(item: UpdateItem, filePath: string) {
  const { packageKey, packageSha256, targetVersionCode, targetVersionName } = item
  const answer = await callHost('installWgtModuleUpdate', {
    packageKey,
    filePath: toFullPath(filePath),
    packageSha256,
    targetVersionCode,
    targetVersionName,
  })
  demand(answer?.ok, answer?.message || '子资源包安装失败')
}

async function verifyAndInstall(item: UpdateItem, filePath: string) {
  await verifyFileNatively(filePath, item)
  reportStage(item, 'installing')
  const installed = item.packageKey === MAIN_PACKAGE ? installWgtMain(filePath) : installWgtModule(item, filePath)
  const outcome = await within(STEP_LIMIT_MS, installed, 'late')
  demand(outcome !== 'late', '资源包安装超时，请重试')
}

async function fetchAndInstall(item: UpdateItem) {
  const filePath = await download(item)
  try {
    reportStage(item, 'verifying')
    await inTurn(() => verifyAndInstall(item, filePath))
    setPendingVersion(item.packageKey, item.targetVersionCode)
  } finally {
    removeFile(filePath).catch(() => {})
  }
}

/** Never rejects: the item's status tells the outcome. A version that only waits for a restart is not fetched again. */
export async function installWgtUpdate(item: UpdateItem) {
  try {
    if (getPendingVersion(item.packageKey) !== item.targetVersionCode) await fetchAndInstall(item)
    reportStage(item, 'success')
  } catch (error) {
    console.error(`[WGT Update:${item.packageKey}]`, error)
    patchUpdateItem(item.packageKey, { status: 'failed', errorMessage: errorText(error, FAILED) })
  }
}
