import type { MemberLookup } from '@/tamsel/api/member/user'
import type { Id } from '@/tamsel/request'

export const NO_SUCH_USER = '未查询到该用户'

export interface UserLookupResult extends MemberLookup {
  userId: Id
  /** The id that members know each other by; it may be a chosen number instead of `userId`. */
  displayUserId: Id
  nickname: string
  avatar: string
  identity: '店长' | '普通用户'
}

/** Nothing for a record without a usable id. */
export function readUserLookup(record: MemberLookup): UserLookupResult | undefined {
  const userId = record.id ?? record.userId ?? record.memberUserId ?? record.uid
  if (!userId) return undefined
  return {
    ...record,
    userId,
    displayUserId: record.memberDisplayId ?? record.displayId ?? record.uid ?? record.userId ?? userId,
    nickname: record.nickname ?? record.name ?? record.username ?? '',
    avatar: record.avatar ?? record.avatarUrl ?? record.headImgUrl ?? '',
    identity: (record.storeManager ?? record.isStoreManager) ? '店长' : '普通用户',
  }
}
