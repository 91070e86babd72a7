// A manager proposes a member for a lower level; the proposal counts once the platform has reviewed it.
import type { ManagerAuthorization } from '@/tamsel/api/energy/store-manager'
import { type Member, memberNamed, members } from '../core/accounts'
import { type Call, defineArea, findById, pageOf, refuse } from '../core/area'
import { type World, worldState } from '../core/world'
import { contactOf } from '../member/contact'
import { activeOffices, appoint, levelOf, type Office, officeOf, ownOffice } from './offices'

const LOWER_LEVELS = [2, 3]

type Proposal = Office & { status: 'PENDING_AUDIT' | 'REJECTED' }

const proposals = worldState<Proposal[]>(() => [])

/**
 * Rejected proposals stay in the list, so the status filter must come before the lookup. Without
 * it an old rejection would block a member from being proposed again.
 */
const waitingProposal = (world: World, memberId: Member['id']) =>
  findById(
    proposals(world).filter(({ status }) => status === 'PENDING_AUDIT'),
    memberId,
  )

/**
 * A larger number is a lower rank. Level 1 may grant 2 and 3, level 2 only 3, and level 3 nothing.
 * Without an office the test fails for both levels and the list is empty.
 */
const levelsBelow = (office: Office | undefined) => LOWER_LEVELS.filter(level => office && level > office.level)

/**
 * The default status covers rows from the active offices, which need not carry one, while a
 * proposal brings its own. This lets the page run both kinds through the same mapping and filters.
 */
function authorizationOf(world: World, { id, level, status = 'ACCEPTED' }: Office & { status?: string }) {
  const member = memberNamed(world, id)
  const { id: targetLevelId, code: targetLevelCode } = levelOf(level)
  const authorization: ManagerAuthorization = {
    id,
    status,
    authorizationStatus: status,
    granteeUserId: id,
    nickname: member.user.nickname,
    ...contactOf(world, member),
    targetLevelCode,
  }
  return { ...authorization, targetLevelId }
}

export default defineArea({
  operations: {
    'GET /energy/store-manager/authorization/grantable-levels': ({ world, member }) =>
      levelsBelow(officeOf(world, member))
        .map(levelOf)
        .map(({ id, code, name }) => ({ targetLevelId: id, levelCode: code, levelName: name })),

    'GET /energy/store-manager/authorization/page'({ world, member, query }) {
      const fits = (wanted: string | undefined, value: unknown) => !wanted || wanted === String(value)
      // Offices come first and proposals after them, so the reversal below puts the latest
      // proposal at the top.
      const found = [...activeOffices(world), ...proposals(world)]
        .filter(({ superiorId }) => superiorId === member.id)
        .map(office => authorizationOf(world, office))
        .filter(row => fits(query.status, row.status) && fits(query.targetLevelId, row.targetLevelId))
        .filter(row => fits(query.userId, row.granteeUserId))
      return pageOf(found.reverse(), query)
    },

    'POST /energy/store-manager/authorization/apply'({
      world,
      member,
      body,
    }: Call<{ granteeUserId: Member['id']; targetLevelId: number }>) {
      // The requested level is searched only among those beneath the caller's own, so asking for
      // an equal or higher level ends in the same refusal as an unknown one.
      const level = levelsBelow(ownOffice(world, member)).find(level => levelOf(level).id === body.targetLevelId)
      const grantee = findById(members(world), body.granteeUserId) ?? refuse(1030042001, '用户不存在')
      if (!level) refuse(1030042002, '无权授予该店长等级')
      if (officeOf(world, grantee)) refuse(1030042003, '该用户已是店长')
      if (waitingProposal(world, grantee.id)) refuse(1030042004, '该用户已有待审核的店长申请')
      // The proposal takes the grantee's id as its own, which is what waitingProposal searches by.
      proposals(world).push({ id: grantee.id, level, stock: 0, superiorId: member.id, status: 'PENDING_AUDIT' })
      return true
    },
  },

  controls: {
    reviewManagerProposal(world, { memberId, accept = true }: { memberId: Member['id']; accept?: boolean }) {
      const proposal = waitingProposal(world, memberId)
      if (!proposal) throw new Error(`No proposal of member ${memberId} waits for review`)
      // The row is changed in place and stays listed as REJECTED for the manager who proposed it.
      if (!accept) return Object.assign(proposal, { status: 'REJECTED' })
      // The status is dropped so that the office does not carry PENDING_AUDIT into the active
      // offices.
      const { status: _, ...office } = proposal
      // The proposal has to leave the list, or the page would show the member twice, once as
      // accepted and once as pending.
      proposals(world).splice(proposals(world).indexOf(proposal), 1)
      appoint(world, office)
    },
  },
})
