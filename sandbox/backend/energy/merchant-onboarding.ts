import type { MerchantPledge } from '@/tamsel/api/energy/merchant-onboarding'
import { amountOf, freeze } from '../assets/book'
import { type Member, memberState } from '../core/accounts'
import { defineArea, refuse } from '../core/area'
import type { World } from '../core/world'

const PLEDGE_AMOUNT = '1000'
const UNSETTLED_MEMBER = 10005

const pledgeOf = memberState(
  (_world, { id }): Pick<MerchantPledge, 'status'> => ({
    status: id === UNSETTLED_MEMBER ? 'INCONSISTENT' : 'NOT_PLEDGED',
  }),
)

function statusOf(world: World, member: Member): MerchantPledge {
  const { status } = pledgeOf(world, member)
  const available = amountOf(world, member, 'compute')
  return {
    status,
    pledgeAmount: PLEDGE_AMOUNT,
    availableBalance: available.toFixed(),
    pledgedBalance: status === 'PLEDGED' ? PLEDGE_AMOUNT : '0',
    canPledge: status === 'NOT_PLEDGED' && available.gte(PLEDGE_AMOUNT),
  }
}

export default defineArea({
  operations: {
    'GET /energy/merchant-onboarding/config': () => ({ pledgeAmount: PLEDGE_AMOUNT }),

    'GET /energy/merchant-onboarding/status': ({ world, member }) => statusOf(world, member),

    'POST /energy/merchant-onboarding/pledge'({ world, member }) {
      const pledge = pledgeOf(world, member)
      if (pledge.status === 'INCONSISTENT') refuse(1030020001, '封存状态异常，请联系客服处理')
      if (pledge.status === 'NOT_PLEDGED') {
        freeze(world, member, { compute: PLEDGE_AMOUNT }, { bizType: 'MERCHANT_PLEDGE', name: '商家入驻封存' })
        pledge.status = 'PLEDGED'
      }
      return statusOf(world, member)
    },
  },
})
