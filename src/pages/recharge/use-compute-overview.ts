import { SILENT } from '@/tamsel/api/options'
import { getComputePayOverview } from '@/tamsel/api/recharge'
import { useLoad } from '@/tamsel/composables/use-load'
import { unwrap } from '@/tamsel/request'

/** How much of a top-up the member may pay in compute. It is only a hint: without it nothing is said, or asked. */
export const useComputeOverview = () =>
  useLoad(() => unwrap(getComputePayOverview({}, SILENT)), { member: true, onVisitor() {} })
