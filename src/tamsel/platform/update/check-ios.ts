import { within } from '@/tamsel/helper/async'
import { sendHostEvent } from '../native-host/call'
import type { UpdateCheckResult } from './check-result'

const ANSWER_LIMIT_MS = 30_000
const TOO_LATE = { status: 'failed', message: '原生更新检查超时，请稍后重试' }

/** On iOS the host checks and updates by itself; the update centre takes no part. */
export async function checkOnIos(): Promise<UpdateCheckResult> {
  const answer = await within(ANSWER_LIMIT_MS, sendHostEvent('update.check'), TOO_LATE)
  const status = answer?.status
  if (status === 'latest' || status === 'update-found') return { ...answer, status }
  if (status === 'failed') return { ...answer, status, message: answer?.message || '原生更新检查失败，请稍后重试' }
  return { status: 'failed', message: '当前 iOS 底座不支持手动检查，请升级安装包' }
}
