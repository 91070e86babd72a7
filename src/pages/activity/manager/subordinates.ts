import type { StateTone } from '@/components/status-chip.vue'
import {
  type ActiveStoreManager,
  type ManagerAuthorization,
  searchActiveManagers,
} from '@/tamsel/api/energy/store-manager'
import type { MemberLookup } from '@/tamsel/api/member/user'
import { itemsOf } from '@/tamsel/helper/list'
import { dataOf } from '@/tamsel/request'
import type { UserLookupResult } from '../lookup/user-lookup'
import { counterpartOf } from './transfers'

interface Status {
  text: string
  tone: StateTone
}

const IN_FORCE: Status = { text: '已生效', tone: 'green' }
const STATUSES = new Map<unknown, Status>([
  ['ACCEPTED', IN_FORCE],
  ['ACTIVE', IN_FORCE],
  ['PENDING_AUDIT', { text: '待审核', tone: 'amber' }],
  ['REJECTED', { text: '已驳回', tone: 'red' }],
])

export function subordinateView(entry: ManagerAuthorization) {
  const granteeId = entry.granteeUserId ?? entry.userId ?? entry.memberUserId ?? counterpartOf(entry)
  const status = entry.managerStatus ?? entry.authorizationStatus ?? 'ACCEPTED'
  return {
    name: entry.nickname || '未设置昵称',
    status: STATUSES.get(status) ?? { text: status || '--', tone: 'grey' as const },
    fields: {
      用户ID: (entry.uid ?? entry.memberDisplayId ?? granteeId) || '--',
      微信号: entry.wechat || '--',
      QQ号: entry.qq || '--',
    },
  }
}

/** What the member's record lacks is taken from the list of managers, if the member is on it. */
export async function asCandidate(
  user: UserLookupResult,
  record: MemberLookup,
  typed: string,
): Promise<UserLookupResult> {
  const [hit] = itemsOf<ActiveStoreManager>(await dataOf(searchActiveManagers({ uid: user.userId })))
  return {
    ...user,
    displayUserId: record.memberDisplayId ?? record.displayId ?? record.uid ?? record.userId ?? hit?.uid ?? typed,
    nickname: user.nickname || (hit?.nickname ?? ''),
    avatar: user.avatar || (hit?.avatar ?? ''),
  }
}
