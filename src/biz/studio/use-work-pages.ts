import { watch } from 'vue'
import { showToast } from '@/kit/messages'
import { usePagedList } from '@/tamsel/composables/use-paged-list'
import type { AiWorkView } from './work-view'

type ListInput = Parameters<typeof usePagedList<AiWorkView>>

/** A paged list of works that says so when a load has failed, since its last line may be far out of sight. */
export function useWorkPages(fetchPage: ListInput[0], failureText: string, options: ListInput[1]) {
  const list = usePagedList(fetchPage, { ...options, refusal: 'failed' })
  watch(
    () => list.end === 'failed' || list.status === 'failed',
    hasFailed => hasFailed && showToast(list.message || failureText),
  )
  return list
}
