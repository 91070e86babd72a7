import { errorText } from '@/tamsel/helper/error'
import type { UpdateItem } from './items'

export interface UpdateCheckResult {
  status:
    | 'latest'
    | 'update-found'
    | 'failed'
    /** A silent check that was not made: on iOS, or too soon after the last one. */
    | 'skipped'
    /** No native host. */
    | 'unsupported'
    /** The build names no manifest. */
    | 'disabled'
    /** The main package `versionCode` is installed and runs from the next start on. */
    | 'installed-pending'
    | 'update-running'
    | 'page-throttled'
  items?: UpdateItem[]
  message?: string
  versionCode?: number
}

export const failedCheck = (error: unknown): UpdateCheckResult & { message: string } => ({
  status: 'failed',
  message: errorText(error, '检查更新失败'),
})
