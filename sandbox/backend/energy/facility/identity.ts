// A member's position follows from the facilities that they run, and those that their own invitees run.
import type { IdentityChallenge, SubsidyRate } from '@/tamsel/api/member/identity'
import seeds from '../../../data/facilities.json' with { type: 'json' }
import { type Call, defineArea } from '../../core/area'
import { directTeamOf } from '../../member/lineage'
import { activeOf, RULES, type Rule, ruleOf } from './plant'

type Identity = (typeof seeds.identities)[number]

const rateOf = (identity: Identity | undefined): SubsidyRate =>
  identity?.subsidyRate ? { configured: true, subsidyRate: identity.subsidyRate } : { configured: false }

function challenge({ world, member }: Call): IdentityChallenge {
  const team = directTeamOf(world, member)
  const own = (rule: Rule) => activeOf(world, member, rule).length
  const managed = (rule: Rule) => team.flatMap(invitee => activeOf(world, invitee, rule)).length

  const conditionsOf = ({ conditions }: Identity) =>
    conditions.map(({ scope, code, count }) => ({
      conditionId: `${scope}-${code}`,
      facilityTypeCode: code,
      facilityTypeName: ruleOf(code).name,
      metricScope: scope,
      actualCount: (scope === 'SELF' ? own : managed)(ruleOf(code)),
      requiredCount: count,
    }))

  function isReached(identity: Identity) {
    const met = conditionsOf(identity).map(({ actualCount, requiredCount }) => actualCount >= requiredCount)
    return identity.logic === 'ALL' ? met.every(Boolean) : met.some(Boolean)
  }

  const [current, next] = seeds.identities.slice(seeds.identities.map(isReached).lastIndexOf(true))
  return {
    currentIdentity: { identityName: current?.name },
    nextIdentity: next ? { identityName: next.name } : null,
    nextRule: next ? { conditionLogic: next.logic === 'ALL' ? 'ALL' : 'ANY', conditions: conditionsOf(next) } : null,
    facilityDistributions: RULES.map(rule => ({
      facilityTypeCode: rule.code,
      facilityTypeName: rule.name,
      selfActiveCount: own(rule),
      directChildManagedActiveCount: managed(rule),
    })),
    subsidyScenes: [{ currentIdentityRate: rateOf(current), nextIdentityRate: rateOf(next) }],
  }
}

export default defineArea({ operations: { 'GET /member/identity/challenge': challenge } })
