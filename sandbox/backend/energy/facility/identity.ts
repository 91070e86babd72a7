// A member's position follows from the facilities that they run, and those that their own invitees run.
import type { IdentityChallenge, SubsidyRate } from '@/tamsel/api/member/identity'
import seeds from '../../../data/facilities.json' with { type: 'json' }
import type { Member } from '../../core/accounts'
import { type Call, defineArea } from '../../core/area'
import type { World } from '../../core/world'
import { directTeamOf } from '../../member/lineage'
import { activeOf, RULES, type Rule, ruleOf } from './plant'

type Identity = (typeof seeds.identities)[number]

const rateOf = (identity: Identity | undefined): SubsidyRate =>
  identity?.subsidyRate ? { configured: true, subsidyRate: identity.subsidyRate } : { configured: false }

const ownCount = (world: World, member: Member, rule: Rule) => activeOf(world, member, rule).length

const managedCount = (world: World, member: Member, rule: Rule) =>
  directTeamOf(world, member).flatMap(invitee => activeOf(world, invitee, rule)).length

const conditionsOf = (world: World, member: Member, { conditions }: Identity) =>
  conditions.map(({ scope, code, count }) => ({
    conditionId: `${scope}-${code}`,
    facilityTypeCode: code,
    facilityTypeName: ruleOf(code).name,
    metricScope: scope,
    actualCount: (scope === 'SELF' ? ownCount : managedCount)(world, member, ruleOf(code)),
    requiredCount: count,
  }))

/** The highest identity that the member has reached, and the one above it. */
export function standingOf(world: World, member: Member) {
  function isReached(identity: Identity) {
    const met = conditionsOf(world, member, identity).map(each => each.actualCount >= each.requiredCount)
    return identity.logic === 'ALL' ? met.every(Boolean) : met.some(Boolean)
  }

  const [current, next] = seeds.identities.slice(seeds.identities.map(isReached).lastIndexOf(true))
  return { current, next }
}

function challenge({ world, member }: Call): IdentityChallenge {
  const { current, next } = standingOf(world, member)
  return {
    currentIdentity: { identityName: current?.name },
    nextIdentity: next ? { identityName: next.name } : null,
    nextRule: next
      ? { conditionLogic: next.logic === 'ALL' ? 'ALL' : 'ANY', conditions: conditionsOf(world, member, next) }
      : null,
    facilityDistributions: RULES.map(rule => ({
      facilityTypeCode: rule.code,
      facilityTypeName: rule.name,
      selfActiveCount: ownCount(world, member, rule),
      directChildManagedActiveCount: managedCount(world, member, rule),
    })),
    subsidyScenes: [{ currentIdentityRate: rateOf(current), nextIdentityRate: rateOf(next) }],
  }
}

export default defineArea({ operations: { 'GET /member/identity/challenge': challenge } })
