/*
 * Turns the team records of a member into what is displayed: activation state, registration time,
 * level badge and the card for the detail modal. `teamMemberCard` combines the other helpers, and
 * alternative field names are settled by taking the first value given.
 */
import { EFFECTIVE_TYPE, type TeamMember, type TeamMemberDetail } from '@/tamsel/api/member/fans'
import { formatDateText, type TimeValue } from '@/tamsel/helper/date'
import { firstPresentText, textOf } from '@/tamsel/helper/text'
import { cardField, contactFields, type LevelBadge, type MemberCard, NO_NICKNAME } from './member-card'

/**
 * The order decides, as the first match wins: "顶级高级合伙人" is "top", not "high". A name that matches
 * none keeps its text with the type "none".
 */
const LEVEL_WORDS = [
  ['top', /顶级|top/i],
  ['high', /高级|high/i],
  ['normal', /普通|normal/i],
] as const

export const isEffectiveMember = (member: TeamMember) => Number(member.effectiveType) === EFFECTIVE_TYPE.EFFECTIVE

/** A member of whom the list does not say it is neither. */
export const isPendingMember = (member: TeamMember) => 'effectiveType' in member && !isEffectiveMember(member)

export const formatTeamTime = (time: TimeValue) => formatDateText(time) || '--'

export function levelBadgeOf(identityName: string | undefined): LevelBadge {
  const name = textOf(identityName)
  return { type: LEVEL_WORDS.find(([, words]) => words.test(name))?.[0] ?? 'none', name: name || '普通会员' }
}

/**
 * Counts over all descendants go before the plain ones: with 5 and 9 given, the row reads 5.
 */
export const teamMemberCard = (member: TeamMemberDetail): MemberCard => ({
  avatar: firstPresentText(member.avatar, member.avatarUrl, member.headImage),
  name: firstPresentText(member.nickName, member.nickname, NO_NICKNAME),
  activated: isEffectiveMember(member),
  level: levelBadgeOf(member.userIdentityName),
  fields: [
    cardField('uid', 'UID', member.id),
    ...contactFields(member.wechatAccount, member.qq, member.mobile),
    cardField('effective-count', '有效人数', member.descendantEffectiveNum, member.effectiveNum, 0),
    cardField('pending-count', '待激活人数', member.descendantPendingActivationNum, member.pendingActivationNum, 0),
  ],
})
