import { openUrl } from '@/kit/device'
import { USER_DATA_PATH } from '@/kit/files'
import { downloadPackage } from '@/kit/host/installer'
import { errorText } from '@/tamsel/helper/error'
import { askBridge, hasBridgeMethod } from '../native-host/bridge'
import type { UpdateItem } from './items'
import { demand, isHttps } from './manifest'
import { reportDownload, reportStage } from './progress'
import { patchUpdateItem } from './state'
import { demandVerifier, expectedFile, verifyFileNatively } from './verify'

async function download(item: UpdateItem) {
  reportStage(item, 'downloading')
  demand(isHttps(item.downloadUrl), 'APP 下载地址必须使用 HTTPS')
  await demandVerifier()
  const { statusCode, path } = await downloadPackage(
    {
      url: item.downloadUrl,
      path: `${USER_DATA_PATH}/update/merrowin-${item.targetVersionCode}.apk`,
      retries: 3,
      retryIntervalMs: 10_000,
      timeoutMs: 120_000,
    },
    progress => reportDownload(item, progress),
  )
  demand([200, 206].includes(statusCode) && path, `安装包下载失败（${statusCode || '网络异常'}）`)
  patchUpdateItem(item.packageKey, { downloadedPath: path })
  return path
}

/** A file that does not pass is forgotten, so that the next try downloads it anew. */
async function verify(item: UpdateItem, filePath: string) {
  reportStage(item, 'verifying')
  try {
    return await verifyFileNatively(filePath, item)
  } catch (error) {
    patchUpdateItem(item.packageKey, { downloadedPath: '' })
    throw error
  }
}

async function handToSystem(item: UpdateItem, filePath: string, verificationId: string) {
  reportStage(item, 'awaiting_system_install')
  demand(hasBridgeMethod('installVerifiedApk'), '当前 App 不支持安全安装，请下载安装最新完整包')
  const { ok, code, message } = askBridge('installVerifiedApk', verificationId, ...expectedFile(filePath, item)) ?? {}
  if (ok) return
  if (code === 'URI_MAPPING_FAILED') {
    await openUrl(item.downloadUrl)
    throw new Error('已转到系统浏览器下载，请下载完成后安装；也可复制下载链接')
  }
  const usualText =
    code === 'AUTHORIZATION_REQUIRED' ? '请允许Voltara安装未知应用，返回后点击重试' : '无法打开系统安装确认'
  throw new Error(message || usualText)
}

/** Never rejects: the item's status tells the outcome. What the system's installer does next, the app never learns. */
export async function installApkUpdate(item: UpdateItem) {
  try {
    const filePath = item.downloadedPath || (await download(item))
    await handToSystem(item, filePath, await verify(item, filePath))
  } catch (error) {
    console.error('[APP Update]', error)
    patchUpdateItem(item.packageKey, { status: 'failed', errorMessage: errorText(error, '应用更新失败，请重试') })
  }
}
