/*
 * Builds the card of the member's inviter. fetchInviterCard takes an id from the team statistics,
 * looks that member up and merges both records, and inviterCard then picks the first present value
 * among the alternative names of each field.
 */
import { getTeamStatistics } from '@/tamsel/api/member/fans'
import { exactQuery, type MemberLookup } from '@/tamsel/api/member/user'
import { firstPresent, firstPresentText } from '@/tamsel/helper/text'
import { dataOf, isSuccess, messageOf } from '@/tamsel/request'
import { cardField, contactFields, type MemberCard, NO_NICKNAME } from '../team/member-card'

/**
 * With none of the three activation fields present, the fallback true converts to 1 and the
 * inviter counts as activated.
 */
const inviterCard = (inviter: MemberLookup): MemberCard => ({
  avatar: firstPresentText(inviter.avatar, inviter.avatarUrl, inviter.headImgUrl, inviter.headImage),
  name: firstPresentText(inviter.nickname, inviter.nickName, inviter.name, NO_NICKNAME),
  activated: Number(firstPresent(inviter.effectiveType, inviter.activated, inviter.active, true)) === 1,
  fields: [
    cardField('uid', 'UID', inviter.memberDisplayId, inviter.displayId, inviter.uid),
    ...contactFields(firstPresent(inviter.wechatAccount, inviter.wechat), inviter.qq, inviter.mobile),
    cardField('effective-count', '有效人数', inviter.descendantEffectiveNum, inviter.effectiveNum, 0),
    cardField(
      'activated-count',
      '激活人数',
      inviter.descendantActivatedNum,
      inviter.activatedNum,
      inviter.activeNum,
      0,
    ),
  ],
})

/** The bound inviter: named by the team's statistics, and filled in by a lookup if that answers. Throws the user's words. */
export async function fetchInviterCard() {
  const answer = await getTeamStatistics()
  if (!isSuccess(answer) || !answer.data) throw new Error(messageOf(answer, '当前邀请人信息获取失败'))
  const { userParentId, parentUserId, parentId, parent, parentNickname } = answer.data
  const id = firstPresentText(userParentId, parentUserId, parentId, parent?.userId, parent?.id)
  // Written as a negation so that an id that is not a number, which converts to NaN, is refused
  // along with zero and empty text.
  if (!(Number(id) > 0)) throw new Error('未查询到当前邀请人')

  // If this finds nothing, the spread below adds nothing and the card rests on the statistics
  // alone.
  const found = await dataOf(exactQuery(id))
  const uid = firstPresentText(found?.uid, id)
  // Looked-up fields override those of the parent, while an empty nickname falls back to the
  // statistics.
  return inviterCard({ ...parent, ...found, uid, nickname: found?.nickname || parentNickname || parent?.nickname })
}
