/*
 * Answers three requests about the people a member has invited: team totals, a filtered page of
 * rows, and one person's detail. Each reads the lineage helpers afresh, and nothing is stored
 * here. The page and the detail share one row builder, so both show the same activation state.
 */
import type { FansType, TeamMemberDetail, TeamPage, TeamStatistics } from '@/tamsel/api/member/fans'
import type { Member } from '../core/accounts'
import { type Call, defineArea, findById, pageOf, refuse } from '../core/area'
import type { World } from '../core/world'
import { standingOf } from '../energy/facility/identity'
import { contactOf } from './contact'
import { directTeamOf, lineageOf, totalsOf, wholeTeamOf } from './lineage'

const DIRECT = 1
const INDIRECT = 2

/**
 * Any type other than direct gives the whole teams of the direct invitees, joined: with invitees A
 * and B, A's team followed by B's.
 */
function teamOf(world: World, member: Member, fansType: FansType) {
  const direct = directTeamOf(world, member)
  return fansType === DIRECT ? direct : direct.flatMap(invitee => wholeTeamOf(world, invitee))
}

/**
 * The time comes from the lineage, not from the user record. A pending invitee gets 0, any other
 * gets 1.
 */
function rowOf(world: World, member: Member) {
  const { id, nickname, avatar } = member.user
  const { createTime, isPending } = lineageOf(world, member)
  return { userId: id, nickname, avatar, createTime, effectiveType: isPending ? 0 : 1 }
}

export default defineArea({
  operations: {
    'GET /member/fans/team-statistics'({ world, member }): TeamStatistics {
      const { inviter } = lineageOf(world, member)
      const totals = (fansType: FansType) => ({ fansType, ...totalsOf(world, teamOf(world, member, fansType)) })
      return {
        userParentId: inviter?.id ?? null,
        parentNickname: inviter?.user.nickname,
        direct: totals(DIRECT),
        indirect: totals(INDIRECT),
      }
    },

    'POST /member/fans/team-page'({
      world,
      member,
      body: { fansType, fansUserId, pageNo, pageSize },
    }: Call<{ fansType: FansType; fansUserId?: string; pageNo: number; pageSize: number }>): TeamPage {
      // Filtering comes before paging, so the total counts matches only. An empty user id filters
      // nothing, and ids are compared as text.
      const rows = teamOf(world, member, fansType)
        .filter(({ id }) => !fansUserId || String(id) === fansUserId)
        .map(invitee => rowOf(world, invitee))
        .sort((one, other) => other.createTime - one.createTime)
      // Pages round up: 21 rows at 10 a page make 3.
      const { list, total } = pageOf(rows, { pageNo: String(pageNo), pageSize: String(pageSize) })
      return { records: list, current: pageNo, pages: Math.ceil(total / pageSize), total }
    },

    'GET /member/fans/detail'({ world, member, query }): TeamMemberDetail {
      // The search is confined to the caller's own team, because the answer carries a mobile
      // number and contact accounts.
      const invitee =
        findById(wholeTeamOf(world, member), query.fansUserId) ?? refuse(1004001030, '该用户不在你的团队中')
      const { nickname, avatar, effectiveType } = rowOf(world, invitee)
      const { wechat, qq } = contactOf(world, invitee)
      // These totals describe the invitee's own team, not the caller's.
      const { effectiveNum, pendingActivationNum } = totalsOf(world, wholeTeamOf(world, invitee))
      return {
        id: invitee.id,
        nickName: nickname,
        avatar,
        effectiveType,
        userIdentityName: standingOf(world, invitee).current?.name,
        wechatAccount: wechat,
        qq,
        mobile: invitee.user.mobile,
        descendantEffectiveNum: effectiveNum,
        descendantPendingActivationNum: pendingActivationNum,
      }
    },
  },
})
