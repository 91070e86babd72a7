import { currentPage, hasOpenPopup } from '@/kit/pages'
import { toast } from '@/tamsel/helper/toast'
import { entryNeedsSession, entryTarget, type ServiceEntry } from '@/tamsel/platform/service-entry'
import { openEntry } from '@/tamsel/router'
import { LOGIN_PAGE } from '@/tamsel/router/paths'
import { useUserStore } from '@/tamsel/stores/user'

const GRID_LOCAL_ICONS: Record<string, string> = {
  BENEFIT_EXCHANGE: 'benefit',
  RECHARGE: 'recharge',
  MOVIE_TICKET: 'movie',
  EXPRESS: 'express',
}

export const localGridIcon = ({ entryCode }: ServiceEntry) =>
  `/static/home-design/${GRID_LOCAL_ICONS[entryCode] ?? 'benefit'}.png`

/** What a screen reader says: "充值，9.5折". */
export function gridEntryLabel({ title, disabled, badgeText }: ServiceEntry) {
  const remark = badgeText || (disabled ? '即将开放' : '')
  return remark ? `${title}，${remark}` : title
}

export async function openGridEntry(entry: ServiceEntry) {
  if (entry.disabled) return toast(entry.badgeText === '开发中' ? '功能开发中，敬请期待' : '权益兑换入口准备中')
  const target = entryTarget(entry)
  if (!target) return
  if (!entryNeedsSession(entry)) return openEntry(target)

  const user = useUserStore()
  const page = currentPage()
  await user.restoreNativeSession()
  // The host may take seconds. Nobody is led away from what they have turned to meanwhile.
  if (currentPage() !== page || (page && hasOpenPopup(page))) return
  openEntry(user.isLogin ? target : LOGIN_PAGE)
}
