import { installApkUpdate } from './install-app'
import { installWgtUpdate } from './install-resource'
import { isAppItem, isBusy, isFailed, isQueued } from './items'
import { getUpdateCenterState, setUpdateCenterState } from './state'

/** A check resets the state's `running`, also in the middle of a download. This one only the run itself resets. */
let isRunning = false

function closeRun() {
  const { items } = getUpdateCenterState()
  const finished = !items.some(item => isQueued(item) || isBusy(item))
  const hasSucceeded = finished && !items.some(isFailed)
  setUpdateCenterState({ running: false, finished, ...(hasSucceeded && { mandatory: false, needsRestart: false }) })
}

/** Runs every item that waits or has failed, or only those named. False when there was nothing to start. */
export async function runUpdates(...packageKeys: string[]) {
  const { items, running } = getUpdateCenterState()
  const targets = items
    .filter(item => isQueued(item) || isFailed(item))
    .filter(item => packageKeys.length === 0 || packageKeys.includes(item.packageKey))
  if (isRunning || running || targets.length === 0) return false

  isRunning = true
  setUpdateCenterState({ running: true, finished: false })
  await Promise.all(targets.map(item => (isAppItem(item) ? installApkUpdate(item) : installWgtUpdate(item))))
  isRunning = false
  closeRun()
  return true
}
