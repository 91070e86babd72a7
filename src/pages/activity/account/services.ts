import { getMy } from '@/tamsel/api/energy/store-manager'
import type { UserInfo } from '@/tamsel/api/member/user'
import { toast } from '@/tamsel/helper/toast'
import { isSuccess } from '@/tamsel/request'
import { openPage } from '@/tamsel/router'
import { OFFICIAL_QQ_GROUP } from '../service/qq-group'
import { frameArt, iconArt } from './artwork'

export interface AccountService {
  title: string
  subtitle: string
  icon: string
  page: string
}

const service = (title: string, subtitle: string, icon: string, page: string): AccountService => ({
  title,
  subtitle,
  icon,
  page,
})

export const ORDER_SHORTCUTS = [
  service('资产报表', '掌握每日变动', iconArt('report'), '/pages/activity/asset-report'),
  service('我的订单', '查看订单详情', iconArt('orders'), '/pages/activity/orders'),
  service('电力卡激活', '查看激活历史', iconArt('activation'), '/pages/activity/electricity-record'),
]

const MANAGER_CENTRE = service('店长中心', '经验管理', iconArt('store'), '/pages/activity/manager-center')
const GROUP = service('官方群', '进群福利', frameArt('official-group'), '/pages/activity/business-service')

export const servicesOf = ({ storeManager, serviceStatus }: Partial<UserInfo> = {}) => [
  service('管理局', '管理与权限', iconArt('agency'), '/pages/activity/operations-bureau'),
  ...(storeManager === true ? [MANAGER_CENTRE] : []),
  service(
    '实名认证',
    serviceStatus?.realnameAuthenticated ? '已认证' : '未认证',
    iconArt('identity'),
    '/pages/activity/real-name',
  ),
  service('社交信息', '社交账号管理', iconArt('agency-secondary'), '/pages/activity/social-info'),
  service('帮助中心', '常见问题解答', iconArt('store-secondary'), '/pages/activity/help-center'),
  ...(OFFICIAL_QQ_GROUP ? [GROUP] : []),
]

/** The member record may be behind: whoever is no store manager any more is led to the application. */
async function managerPage() {
  const answer = await getMy().catch(error => {
    console.warn('[Account] 获取店长信息失败', error)
    return false as const
  })
  if (isSuccess(answer)) return answer.data ? MANAGER_CENTRE.page : '/pages/activity/apply-manager'
  toast('店长信息获取失败，请稍后重试')
  return undefined
}

/** Opens nothing when the user has left while the way was asked for. */
export async function openAccountService({ page }: { page: string }, isActive: () => boolean) {
  const target = page === MANAGER_CENTRE.page ? await managerPage() : page
  if (target && isActive()) await openPage(target)
}
