import type { DownloadProgress } from '../download'
import { KitError } from '../error'
import { toFullPath } from '../files'
import { hostObject } from '.'
import type { FileOutcome } from './files'

export interface PackageDownload {
  url: string
  /** Where the file is saved; one that lies there is replaced. */
  path: string
  retries: number
  retryIntervalMs: number
  timeoutMs: number
}

/** `statusCode` is 0 when no server answered. */
export interface PackageDownloadResult {
  statusCode: number
  path?: string
}

/** `window.VoltaraInstaller`: the container's own downloader, and its installation of the app's resource package. */
export interface HostInstaller {
  download(
    download: PackageDownload,
    onProgress: (progress: DownloadProgress) => void,
    answer: (result: PackageDownloadResult) => void,
  ): void
  /** Ends the download to this path, which then answers status 0. Older hosts let it run out. */
  abortDownload?(path: string): void
  /** Without `force`, only a newer version is taken. It runs from the next start on. */
  install(path: string, options: { force: boolean }, answer: (outcome: FileOutcome) => void): void
}

const hostInstaller = () => hostObject<HostInstaller>('VoltaraInstaller')

export const hasNativeDownloader = () => !!hostInstaller()

function installer(call: string) {
  const host = hostInstaller()
  if (!host) throw new KitError(call, 'not supported')
  return host
}

/** For files too large to pass through the web view's memory. */
export const downloadPackage = (download: PackageDownload, onProgress: (progress: DownloadProgress) => void) =>
  new Promise<PackageDownloadResult>(answer => installer('downloadPackage').download(download, onProgress, answer))

export const abortPackageDownload = (path: string) => hostInstaller()?.abortDownload?.(path)

export const installResourcePackage = (path: string) =>
  new Promise<FileOutcome>(answer =>
    installer('installResourcePackage').install(toFullPath(path), { force: false }, answer),
  )
