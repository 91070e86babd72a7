import { type BrokerageSummary, getBrokerageUserSummary } from '@/tamsel/api/trade/brokerage'
import { useLoad } from '@/tamsel/composables/use-load'
import { unwrap } from '@/tamsel/request'

const NO_COMMISSION: BrokerageSummary = {
  brokeragePrice: 0,
  frozenPrice: 0,
  yesterdayPrice: 0,
  withdrawPrice: 0,
  firstBrokerageUserCount: 0,
  secondBrokerageUserCount: 0,
}

/** The member's commission figures. A reload that goes wrong keeps those that were there. */
export const useBrokerageSummary = () =>
  useLoad(async () => ({ ...NO_COMMISSION, ...(await unwrap(getBrokerageUserSummary())) }), {
    member: true,
    refusal: 'failed',
  })
