import { getBrokerageUserSummary } from '@/tamsel/api/trade/brokerage'
import { useLoad } from '@/tamsel/composables/use-load'
import { unwrap } from '@/tamsel/request'

/** The member's commission figures. A reload that goes wrong keeps those that were there. */
export const useBrokerageSummary = () =>
  useLoad(() => unwrap(getBrokerageUserSummary()), { member: true, refusal: 'failed' })
