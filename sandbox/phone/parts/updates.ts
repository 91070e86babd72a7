// Downloading, verifying and installing packages. As on a real phone, an installed version runs from the next start on.
// The hash library needs it, and the phone starts before the app.
import '@/kit/old-web-views'
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import { localAddress } from '@/kit/address'
import type { DownloadProgress } from '@/kit/download'
import type { HostInstaller, PackageDownload, PackageDownloadResult } from '@/kit/host/installer'
import { pollJob, provideBridgeMethods, startJob } from '../bridge'
import { fileAt, storeFile } from '../disk'
import { handleEvents, provideHostObject } from '../host'
import { recall, remember } from '../memory'
import { answerLater, answerNow } from '../script'
import { presentSheet } from '../sheet'
import { appInfo } from './runtime'

/** The memories that hold versions, and what they hold on a new phone. */
const VERSIONS = { appInfo: {}, moduleVersions: { aigc: 120 } }
const NO_FILE = { ok: false, message: '文件不存在' }

const versionsIn = (memory: keyof typeof VERSIONS) => recall<object>(memory, VERSIONS[memory])

function installForNextStart(memory: keyof typeof VERSIONS, change: object) {
  remember(`next:${memory}`, { ...(recall<object | null>(`next:${memory}`, null) ?? versionsIn(memory)), ...change })
  return { ok: true }
}

for (const memory of Object.keys(VERSIONS)) {
  const installed = recall<object | null>(`next:${memory}`, null)
  if (!installed) continue
  remember(memory, installed)
  remember(`next:${memory}`, null)
}

/** A package of the stand-in names its version in its first line. */
async function versionOf(bytes: Blob): Promise<{ versionCode: number; versionName: string }> {
  const [firstLine = ''] = (await bytes.text()).split('\n')
  return JSON.parse(firstLine)
}

/** The latest attempt of each download, by its path, until the app aborts it. */
const running = new Map<string, AbortController>()

async function fetchOnce({ url, path, timeoutMs }: PackageDownload, onProgress: (progress: DownloadProgress) => void) {
  const deadline = new AbortController()
  running.set(path, deadline)
  setTimeout(() => deadline.abort(), timeoutMs)
  const response = await fetch(localAddress(url), { signal: deadline.signal })
  if (!response.ok) return { statusCode: response.status }
  const progress = { downloadedBytes: 0, totalBytes: Number(response.headers.get('content-length')) }
  const counter = new TransformStream<Uint8Array>({
    transform(chunk, stream) {
      progress.downloadedBytes += chunk.length
      onProgress({ ...progress })
      stream.enqueue(chunk)
    },
  })
  storeFile(path, await new Response(response.body?.pipeThrough(counter)).blob())
  return { statusCode: response.status, path }
}

/** Only a broken connection is tried again. */
async function download(job: PackageDownload, onProgress: (progress: DownloadProgress) => void) {
  for (let retries = job.retries; ; retries--) {
    const result: PackageDownloadResult = await fetchOnce(job, onProgress).catch(() => ({ statusCode: 0 }))
    if (result.statusCode || retries === 0) return result
    await new Promise(resume => setTimeout(resume, job.retryIntervalMs))
    if (!running.has(job.path)) return result
  }
}

async function installResources(path: string, force: boolean) {
  const file = fileAt(path)
  if (!file) return NO_FILE
  const { versionCode, versionName } = await versionOf(file.bytes)
  if (!force && versionCode <= appInfo().resourceVersionCode) return { ok: false, message: '资源包版本不高于当前版本' }
  return installForNextStart('appInfo', { resourceVersion: versionName, resourceVersionCode: versionCode })
}

async function measure(path: string) {
  const bytes = fileAt(path)?.bytes
  if (!bytes) return NO_FILE
  const actualSha256 = bytesToHex(sha256(new Uint8Array(await bytes.arrayBuffer())))
  return { ok: true, actualSize: bytes.size, actualSha256 }
}

async function askToInstallApp(bytes: Blob) {
  const { versionCode, versionName } = await versionOf(bytes)
  const text = `Voltara ${versionName}，下次启动时生效`
  if (!(await presentSheet({ title: '要安装此应用的更新吗？', text, choices: { 安装: true, 取消: false } }))) return
  installForNextStart('appInfo', {
    appVersion: versionName,
    appVersionCode: versionCode,
    resourceVersion: versionName,
    resourceVersionCode: versionCode,
  })
}

provideHostObject<HostInstaller>('VoltaraInstaller', {
  download: (job, onProgress, reply) => answerLater('downloadPackage', job, reply, () => download(job, onProgress)),
  abortDownload: path =>
    answerNow('abortPackageDownload', path, () => {
      running.get(path)?.abort()
      running.delete(path)
    }),
  install: (path, { force }, reply) =>
    answerLater('installResourcePackage', path, reply, () => installResources(path, force)),
})

provideBridgeMethods({
  // The app only looks whether this one is there.
  verifyApk: () => ({ ok: false, message: '请使用 startFileVerification' }),
  startFileVerification: (verificationId, path) => startJob(verificationId, measure(path)),
  pollFileVerification: pollJob,
  installVerifiedApk(verificationId, path) {
    const file = fileAt(path)
    if (!file || !pollJob(verificationId).ready) return { ok: false, message: '安装包尚未校验' }
    void askToInstallApp(file.bytes)
    return { ok: true }
  },
})

handleEvents({
  'module.list': () => ({
    ok: true,
    modules: Object.entries(versionsIn('moduleVersions')).map(([packageKey, currentVersionCode]) => ({
      packageKey,
      currentVersionCode,
    })),
  }),
  'module.installUpdate': (update: { packageKey: string; filePath: string; targetVersionCode: number }) =>
    fileAt(update.filePath)
      ? installForNextStart('moduleVersions', { [update.packageKey]: update.targetVersionCode })
      : NO_FILE,
  'update.check': () => ({ status: 'latest' }),
})
