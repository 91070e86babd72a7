// The door to the updater. It is not part of the first script: start-up and `$platform` load it by `import()`.

import { appHost } from '@/kit/host'
import { toast } from '@/tamsel/helper/toast'
import { isMiniProgram } from '../name'
import { checkOnAndroid } from './check-android'
import { checkOnIos } from './check-ios'
import { checkMiniProgramUpdate } from './check-mini-program'
import { failedCheck, type UpdateCheckResult } from './check-result'
import { autoUpdateEnabled } from './manifest-file'
import { getUpdateCenterState } from './state'

const PAGE_SHOW_PAUSE_MS = 30_000

let checkInFlight: Promise<UpdateCheckResult> | undefined
let lastPageShowCheckAt = 0

async function checkForUpdates(silent: boolean, bypassThrottle: boolean): Promise<UpdateCheckResult> {
  try {
    if (isMiniProgram() && !silent) checkMiniProgramUpdate(silent)
    const os = appHost()?.getDeviceInfo().osName
    if (os === 'ios') return silent ? { status: 'skipped' } : await checkOnIos()
    if (os !== 'android') return { status: 'unsupported' }
    return autoUpdateEnabled ? await checkOnAndroid(silent, bypassThrottle) : { status: 'disabled' }
  } catch (error) {
    console.error('[WGT Update]', error)
    const failure = failedCheck(error)
    if (!silent) toast(failure.message)
    return failure
  }
}

/** Never rejects. Whoever asks while a check is under way gets that check's result, whatever was asked for. */
export function checkUpdate(silent = false, bypassThrottle = false) {
  checkInFlight ??= checkForUpdates(silent, bypassThrottle).finally(() => {
    checkInFlight = undefined
  })
  return checkInFlight
}

export async function checkUpdateOnPageShow(now = Date.now()): Promise<UpdateCheckResult> {
  if (getUpdateCenterState().running) return { status: 'update-running' }
  const sinceLast = now - lastPageShowCheckAt
  if (sinceLast >= 0 && sinceLast < PAGE_SHOW_PAUSE_MS) return checkInFlight ?? { status: 'page-throttled' }
  lastPageShowCheckAt = now
  return checkUpdate(true, true)
}
