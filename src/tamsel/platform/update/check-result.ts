import { KitError } from '@/kit/error'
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

/** What the user is told of an error. The kit's own errors are worded for developers. */
export const failureText = (error: unknown, fallback: string) =>
  (error instanceof Error && !(error instanceof KitError) && error.message) || fallback

export const failedCheck = (error: unknown): UpdateCheckResult & { message: string } => ({
  status: 'failed',
  message: failureText(error, '检查更新失败'),
})
