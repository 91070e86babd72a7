import type { MemberLookup } from '@/tamsel/api/member/user'
import { type Member, members } from '../core/accounts'
import { defineArea } from '../core/area'
import type { World } from '../core/world'
import { contactOf } from './contact'

/** What one member may learn of another. */
function lookupOf(world: World, member: Member): MemberLookup {
  const { id, nickname, avatar, storeManager } = member.user
  const { wechat, qq } = contactOf(world, member)
  return { id, userId: id, nickname, avatar, storeManager: storeManager === true, wechatAccount: wechat, qq }
}

export default defineArea({
  operations: {
    'GET /member/user/exact-query'({ world, member: _signedIn, query: { keyword } }) {
      const found = members(world).find(({ id, user }) => keyword && [String(id), user.mobile].includes(keyword))
      return found ? lookupOf(world, found) : null
    },
  },
})
