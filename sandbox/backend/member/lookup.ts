/*
 * Finds a member by exact id or mobile number and tells the asker a limited view of them. The view
 * joins the user record, the contact record and the lineage, and its team count leaves out members
 * who are not activated yet. A search without a match answers null and is no error.
 */
import type { MemberLookup } from '@/tamsel/api/member/user'
import { type Member, members } from '../core/accounts'
import { defineArea } from '../core/area'
import type { World } from '../core/world'
import { contactOf } from './contact'
import { lineageOf, totalsOf, wholeTeamOf } from './lineage'

/** What one member may learn of another. The mobile is told only to those whom its owner has invited. */
function lookupOf(world: World, member: Member, asker: Member): MemberLookup {
  const { id, nickname, avatar, mobile, storeManager } = member.user
  const { wechat, qq } = contactOf(world, member)
  const { effectiveNum } = totalsOf(world, wholeTeamOf(world, member))
  return {
    id,
    userId: id,
    nickname,
    avatar,
    storeManager: storeManager === true,
    wechatAccount: wechat,
    qq,
    mobile: lineageOf(world, asker).inviter === member ? mobile : undefined,
    effectiveType: lineageOf(world, member).isPending ? 0 : 1,
    descendantEffectiveNum: effectiveNum,
    descendantActivatedNum: effectiveNum,
  }
}

export default defineArea({
  operations: {
    'GET /member/user/exact-query'({ world, member, query: { keyword } }) {
      // The id is compared as text, so "10001" finds member 10001 but "1000" finds nobody. A
      // missing or empty keyword matches no one.
      const found = members(world).find(({ id, user }) => keyword && [String(id), user.mobile].includes(keyword))
      return found ? lookupOf(world, found, member) : null
    },
  },
})
