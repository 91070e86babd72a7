import type { DownloadProgress } from '@/kit/download'
import type { UpdateItem } from './items'
import { patchUpdateItem } from './state'

const DOWNLOADED = 90

const PROGRESS_AT = { downloading: 0, verifying: 99, installing: 99, awaiting_system_install: 100, success: 100 }

export function reportStage({ packageKey }: UpdateItem, status: keyof typeof PROGRESS_AT) {
  patchUpdateItem(packageKey, {
    status,
    progress: PROGRESS_AT[status],
    errorMessage: '',
    ...(status === 'downloading' && { downloadedBytes: 0 }),
  })
}

/** It names the status too: a check in the middle of a download puts a fresh item in this one's place. */
export function reportDownload(item: UpdateItem, { downloadedBytes, totalBytes: reported }: DownloadProgress) {
  const totalBytes = reported || item.packageSize
  const progress = totalBytes ? DOWNLOADED * Math.min(downloadedBytes / totalBytes, 1) : 0
  patchUpdateItem(item.packageKey, { status: 'downloading', progress, downloadedBytes, totalBytes })
}
