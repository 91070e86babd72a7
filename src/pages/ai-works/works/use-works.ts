import { reactive, ref, watch } from 'vue'
import { ThirdPartyApi } from '@/biz/studio/api'
import { useWorkPages } from '@/biz/studio/use-work-pages'
import { deleteWork, WORK_REFRESH_MS, workViewsOf } from '@/biz/studio/work-list'
import { isWorkFinished, isWorkGenerating } from '@/biz/studio/work-status'
import type { AiWorkView } from '@/biz/studio/work-view'
import { showModal, showToast } from '@/kit/messages'
import { onReachBottom, onShow } from '@/kit/pages'
import { usePoll } from '@/tamsel/composables/use-poll'
import { errorText } from '@/tamsel/helper/error'
import type { Id } from '@/tamsel/request'

const askToDelete = ({ featureTitle, displayType }: AiWorkView) =>
  showModal({
    title: '删除作品',
    content: `确定删除「${featureTitle || displayType}」吗？删除后将不再显示在作品列表。`,
    confirmText: '删除',
    destructive: true,
  })

/** The member's works. They load, and follow those that are still being made, only while their tab `isShown`. */
export function useWorks(isShown: () => boolean) {
  const filter = reactive({ status: '', type: '', prompt: '' })
  const deletingWorkId = ref<Id>()
  const list = useWorkPages(
    page => ThirdPartyApi.getGenerateList({ ...page, ...filter }).then(workViewsOf),
    '作品加载失败',
    { on: 'demand', member: true, onVisitor: () => {}, reachBottom: false },
  )

  function narrow(change: Partial<typeof filter>) {
    Object.assign(filter, change)
    return list.restart()
  }

  /** Whether the work has been deleted. */
  async function confirmDeleteWork(work: AiWorkView) {
    if (!work.id || deletingWorkId.value) return false
    if (!isWorkFinished(work)) {
      showToast('生成中的作品不能删除')
      return false
    }
    if (!(await askToDelete(work)).confirm) return false
    deletingWorkId.value = work.id
    try {
      await deleteWork(work.id)
      void list.remove(work.id)
      showToast('已删除')
      return true
    } catch (error) {
      showToast(errorText(error, '删除失败'))
      return false
    } finally {
      deletingWorkId.value = undefined
    }
  }

  const refreshIfShown = () => isShown() && list.refresh()
  onShow(refreshIfShown)
  watch(isShown, refreshIfShown)
  onReachBottom(() => isShown() && list.loadMore())
  usePoll(() => list.refresh(), {
    everyMs: WORK_REFRESH_MS,
    whileHidden: true,
    when: () => isShown() && list.items.some(isWorkGenerating),
  })

  return { list, filter, narrow, deletingWorkId, confirmDeleteWork }
}
