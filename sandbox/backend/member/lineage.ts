// Who invited whom: the one tree behind inviters, teams and the counts of a lookup.
import teamSeeds from '../../data/team.json' with { type: 'json' }
import { type Member, memberNamed, memberState, members } from '../core/accounts'
import { findById } from '../core/area'
import { seeded } from '../core/seed'
import type { World } from '../core/world'

const BINDING_WINDOW_MS = 72 * 3_600_000
const PLATFORM_INVITER = 10005

interface Lineage {
  inviter?: Member
  /** Until when a member without an inviter may choose one. */
  bindsUntil: number
  createTime: number
  /** Registered, but not activated yet. */
  isPending: boolean
}

export const lineageOf = memberState((world, { id }): Lineage => {
  const seed = seeded<Partial<Lineage> & { parentUserId?: number }>(world, findById(teamSeeds, id) ?? {})
  const { parentUserId, createTime = world.createdAt, isPending = false } = seed
  return { inviter: findById(members(world), parentUserId), bindsUntil: 0, createTime, isPending }
})

export const memberWithInviteCode = (world: World, inviteCode: string | undefined) =>
  members(world).find(({ user }) => user.userInviteCode === inviteCode)

/** Gives a new member their place. Without an inviter they may choose one for a while; then the platform's is theirs. */
export function enrol(world: World, member: Member, inviter: Member | undefined) {
  const lineage = lineageOf(world, member)
  const createTime = world.now()
  Object.assign(lineage, { inviter, createTime, isPending: true, bindsUntil: createTime + BINDING_WINDOW_MS })
  world.at(lineage.bindsUntil, () => {
    lineage.inviter ??= memberNamed(world, PLATFORM_INVITER)
  })
}

export const directTeamOf = (world: World, member: Member) =>
  members(world).filter(other => lineageOf(world, other).inviter === member)

/** Everybody below the member, however deep. */
export const wholeTeamOf = (world: World, member: Member): Member[] =>
  directTeamOf(world, member).flatMap(invitee => [invitee, ...wholeTeamOf(world, invitee)])

export function totalsOf(world: World, team: Member[]) {
  const pendingActivationNum = team.filter(member => lineageOf(world, member).isPending).length
  return { totalNum: team.length, effectiveNum: team.length - pendingActivationNum, pendingActivationNum }
}
