import { getBrokerageUserSummary } from '@/tamsel/api/trade/brokerage'
import type { LoadOptions } from '@/tamsel/composables/loading'
import { useLoad } from '@/tamsel/composables/use-load'
import { unwrap } from '@/tamsel/request'

/** The member's commission figures. A reload that goes wrong keeps those that were there. */
export const useBrokerageSummary = (on?: LoadOptions['on']) =>
  useLoad(() => unwrap(getBrokerageUserSummary()), { on, member: true, refusal: 'failed' })
