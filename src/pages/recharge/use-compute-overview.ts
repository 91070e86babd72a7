import { computed } from 'vue'
import { SILENT } from '@/tamsel/api/options'
import { getComputePayOverview } from '@/tamsel/api/recharge'
import { useLoad } from '@/tamsel/composables/use-load'
import { unwrap } from '@/tamsel/request'

/** How much of a top-up the member may pay in compute. It is only a hint: without it nothing is said, or asked. */
export function useComputeOverview() {
  const overview = useLoad(() => unwrap(getComputePayOverview({}, SILENT)), { member: true, onVisitor() {} })
  return computed(() => overview.data)
}
