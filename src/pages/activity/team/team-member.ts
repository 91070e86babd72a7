import { EFFECTIVE_TYPE, type TeamMember, type TeamMemberDetail } from '@/tamsel/api/member/fans'
import { formatDateText } from '@/tamsel/helper/date'
import { firstGivenText, textOf } from '@/tamsel/helper/text'
import { cardField, contactFields, type LevelBadge, type MemberCard, NO_NICKNAME } from './member-card'

const LEVEL_WORDS = [
  ['top', /顶级|top/i],
  ['high', /高级|high/i],
  ['normal', /普通|normal/i],
] as const

/** A time stamp below this counts seconds. */
const FIRST_MS_STAMP = 1e12

export const isEffectiveMember = (member: TeamMember) => Number(member.effectiveType) === EFFECTIVE_TYPE.EFFECTIVE

/** A member of whom the list does not say it is neither. */
export const isPendingMember = (member: TeamMember) => 'effectiveType' in member && !isEffectiveMember(member)

function momentOf(time: TeamMember['createTime']) {
  if (Array.isArray(time)) {
    const [year = Number.NaN, month = Number.NaN, day = Number.NaN, hour = 0, minute = 0, second = 0] = time
    return new Date(year, month - 1, day, hour, minute, second)
  }
  if (!/^\d+$/.test(textOf(time))) return time
  return new Date(Number(time) < FIRST_MS_STAMP ? Number(time) * 1000 : Number(time))
}

export const formatTeamTime = (time: TeamMember['createTime']) => formatDateText(momentOf(time)) || '--'

export function levelBadgeOf(identityName: string | undefined): LevelBadge {
  const name = textOf(identityName)
  return { type: LEVEL_WORDS.find(([, words]) => words.test(name))?.[0] ?? 'none', name: name || '普通会员' }
}

export const teamMemberCard = (member: TeamMemberDetail): MemberCard => ({
  avatar: firstGivenText(member.avatar, member.avatarUrl, member.headImage),
  name: firstGivenText(member.nickName, member.nickname, NO_NICKNAME),
  activated: isEffectiveMember(member),
  level: levelBadgeOf(member.userIdentityName),
  fields: [
    cardField('uid', 'UID', member.id),
    ...contactFields(member.wechatAccount, member.qq, member.mobile),
    cardField('effective-count', '有效人数', member.descendantEffectiveNum, member.effectiveNum, 0),
    cardField('pending-count', '待激活人数', member.descendantPendingActivationNum, member.pendingActivationNum, 0),
  ],
})
