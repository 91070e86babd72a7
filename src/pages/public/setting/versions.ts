import type { UpdateCheckResult } from '@/tamsel/platform/update/check-result'

export type CheckState = 'idle' | 'checking' | UpdateCheckResult['status']

const CHECK_TEXTS: Partial<Record<CheckState, string>> = {
  checking: '检查中…',
  latest: '已是最新',
  'update-found': '有新版本，建议更新',
  failed: '检查失败，点击重试',
  unsupported: '当前平台无需更新',
}

/** An update that waits outweighs whatever the last check answered. */
export function checkText(state: CheckState, hasPendingUpdate: boolean, isWeb = false) {
  const texts = isWeb ? { ...CHECK_TEXTS, latest: '已实时更新' } : CHECK_TEXTS
  return texts[hasPendingUpdate ? 'update-found' : state] ?? (isWeb ? '实时更新' : '点击检查')
}

/** ("3.0.5", 509) → "3.0.5 (509)" */
export const versionText = (name: string, code: number, isWeb = false) =>
  isWeb ? 'Web版（实时更新）' : `${name || '-'} (${code || '-'})`
