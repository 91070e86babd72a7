import { toast } from '@/tamsel/helper/toast'
import { $platform } from '@/tamsel/platform'
import { platformName } from '@/tamsel/platform/name'
import { failedCheck, type UpdateCheckResult } from '@/tamsel/platform/update/check-result'

/** Empty where the check has answered for itself, by opening the update page. */
function outcomeText({ status, message = '' }: UpdateCheckResult) {
  if (platformName() === 'H5') return 'Web版会自动保持最新'
  if (status === 'latest') return '当前已是最新版本'
  if (status === 'unsupported') return '当前平台无需更新'
  return status === 'failed' ? message : ''
}

/** The "立即更新" of a version notice. It never rejects. */
export async function checkAppUpdateFromNotice() {
  const result: UpdateCheckResult = await $platform.checkUpdate(false, true).catch(failedCheck)
  const text = outcomeText(result)
  if (text) toast(text)
  return result
}
