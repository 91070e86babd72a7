/*
 * Returns the signed-in member's record and lets them change three of its fields. Balances and
 * earned compute are worked out from the ledger at each read and never written back to the user.
 */
import type { ProfileUpdate } from '@/tamsel/api/member/user'
import { amountOf, ledgerOf } from '../assets/book'
import type { Member } from '../core/accounts'
import { type Call, defineArea, refuse } from '../core/area'
import type { World } from '../core/world'

/** Real-name verification has one state: `verification.realName` of the member record. */
export const isRealNameVerified = ({ user }: Member) => Reflect.get(user.verification ?? {}, 'realName') === true

/** What a member held before their ledger begins counts as earned. Refunds, transfers and returned pledges do not. */
export function earnedCompute(world: World, member: Member) {
  // Works backwards from today's balance by undoing each matching row. Say 50 was held at first,
  // 40 earned, 30 spent and 10 refunded: the balance is 70, and 70 + 30 - 10 gives 90, which is 50
  // + 40.
  return ledgerOf(world, member, 'compute')
    .filter(
      row =>
        row.amount.startsWith('-') ||
        ['DEDUCTION', 'TRANSFER'].includes(row.category) ||
        row.bizType === 'COLLECTOR_RELEASE',
    )
    .reduce((earned, { amount }) => earned.minus(amount), amountOf(world, member, 'compute'))
}

/**
 * Builds a new object, so the stored assets stay as they are. The computed assets must follow the
 * spread or the stored ones would win.
 */
const memberRecord = (world: World, member: Member) => ({
  ...member.user,
  energyAssets: { ...member.user.energyAssets, electricityAvailable: amountOf(world, member, 'electricity').toFixed() },
  assetReport: { cumulativeEarnedCompute: earnedCompute(world, member).toFixed() },
  serviceStatus: { realnameAuthenticated: isRealNameVerified(member) },
})

export default defineArea({
  operations: {
    'GET /member/user/get': ({ world, member }) => memberRecord(world, member),

    'PUT /member/user/update'({ member: { user }, body }: Call<ProfileUpdate>) {
      // An omitted field keeps its present value, and other fields of the body are ignored. A
      // blank nickname is refused before anything is assigned.
      const { nickname = user.nickname, avatar = user.avatar, sex = user.sex } = body
      if (!nickname.trim()) refuse(400, '用户昵称不能为空')
      Object.assign(user, { nickname, avatar, sex })
      return true
    },
  },
})
