import { container, type UpdateManager } from '@/kit/host/mini-program'
import { showModal } from '@/kit/messages'
import { toast } from '@/tamsel/helper/toast'

async function offerRestart(manager: UpdateManager) {
  const { confirm } = await showModal({ title: '更新提示', content: '新版本已经准备好，是否重启应用？' })
  if (confirm) manager.applyUpdate()
}

/** A mini program's container fetches new versions by itself; only the restart is left to the user. */
export function checkMiniProgramUpdate(silent = true) {
  const manager = container()?.getUpdateManager?.()
  if (manager)
    manager.onCheckForUpdate(({ hasUpdate }) => hasUpdate && manager.onUpdateReady(() => offerRestart(manager)))
  else if (!silent) toast('当前为最新版本')
}
