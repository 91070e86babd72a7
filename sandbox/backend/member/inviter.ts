// Choosing one's inviter after registration.
import type { InviterBinding, InviterPreview, InviterStatus } from '@/tamsel/api/member/user'
import { type Member, memberState, members } from '../core/accounts'
import { type Call, defineArea, findById, refuse } from '../core/area'
import { type World, worldState } from '../core/world'
import { lineageOf, memberWithInviteCode, wholeTeamOf } from './lineage'
import { createMember } from './sms'

/**
 * The number of bindings still to be answered with PROCESSING; the `inviterProcessing` control
 * sets it.
 */
const backlog = worldState(() => ({ processingAnswers: 0 }))

/** Request number → the inviter it has bound. */
const bindingsOf = memberState(() => new Map<string, Member>())

/**
 * An inviter outweighs the clock: a bound member is BOUND with 0 seconds left, however much of the
 * window remains.
 */
function statusOf(world: World, member: Member): InviterStatus {
  const { inviter, bindsUntil } = lineageOf(world, member)
  // Rounded up, so 1,500 ms left reads as 2 seconds and the status stays UNBOUND until the window
  // has really closed. A seeded member without an inviter has `bindsUntil` 0 and is EXPIRED.
  const remainingSeconds = inviter ? 0 : Math.max(0, Math.ceil((bindsUntil - world.now()) / 1000))
  const eligible = remainingSeconds > 0
  return { status: inviter ? 'BOUND' : eligible ? 'UNBOUND' : 'EXPIRED', eligible, remainingSeconds }
}

function objectionTo(world: World, member: Member, candidate: Member) {
  if (candidate === member) return '不能绑定自己为邀请人'
  if (candidate.disabled) return '该用户账号已被冻结'
  // An inviter from one's own team would close a loop in the tree, and the recursion in
  // `wholeTeamOf` would never end.
  return wholeTeamOf(world, member).includes(candidate) ? '不能绑定自己团队中的成员' : undefined
}

export default defineArea({
  operations: {
    'GET /member/user/update-parent/status': ({ world, member }) => statusOf(world, member),

    'GET /member/user/update-parent/preview'({ world, member, query: { keyword } }): InviterPreview {
      // An invite code is tried before an id. Codes given at registration start with a capital V,
      // so "v10020" is found as well.
      const candidate =
        memberWithInviteCode(world, keyword?.toUpperCase()) ??
        findById(members(world), keyword) ??
        refuse(1004001018, '未找到该邀请码或UID对应的用户')
      const { id, nickname, avatar } = candidate.user
      // An unsuitable candidate is still shown, with the objection as the tip; only the binding
      // itself refuses.
      const objection = objectionTo(world, member, candidate)
      return {
        newParent: { userId: id, nickname, avatar },
        eligible: !objection,
        riskTips: [objection ?? '邀请人绑定后不可更改'],
        remainingSeconds: statusOf(world, member).remainingSeconds,
      }
    },

    'PUT /member/user/update-parent'({ world, member, body: { requestId, newParentUserId } }: Call<InviterBinding>) {
      const candidate = findById(members(world), newParentUserId)
      // Looked up before the status, because a repeat of a successful request comes from a member
      // who is already BOUND and must still get SUCCESS. The same number with another candidate is
      // refused.
      const bound = bindingsOf(world, member).get(requestId)
      if (bound) return bound === candidate ? { status: 'SUCCESS' } : refuse(1004001012, '请求编号已被使用，请重新确认')

      const { status } = statusOf(world, member)
      if (status === 'BOUND') refuse(1004001022, '已绑定邀请人，不能再次修改')
      if (status === 'EXPIRED') refuse(1004001015, '绑定时间已结束')
      if (!candidate || objectionTo(world, member, candidate)) refuse(1004001019, '该用户不能绑定为邀请人')
      // Nothing is bound or remembered here, so the request can be sent again. With `times` at 2,
      // two valid requests get PROCESSING and the third binds.
      if (backlog(world).processingAnswers > 0) {
        backlog(world).processingAnswers--
        return { status: 'PROCESSING' }
      }
      lineageOf(world, member).inviter = candidate
      bindingsOf(world, member).set(requestId, candidate)
      return { status: 'SUCCESS' }
    },
  },

  controls: {
    /** A member who has just registered. It tells their id. */
    register: (world, { mobile = '13912345678', inviteCode }: { mobile?: string; inviteCode?: string }) =>
      createMember(world, mobile, { inviteCode }).id,

    inviterProcessing(world, { times }: { times: number }) {
      backlog(world).processingAnswers = times
    },
  },
})
