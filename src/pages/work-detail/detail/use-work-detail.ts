import { computed } from 'vue'
import { type AiOrder, ThirdPartyApi } from '@/biz/studio/api'
import { WORK_REFRESH_MS } from '@/biz/studio/work-list'
import { workPublishQr } from '@/biz/studio/work-results'
import { isWorkGenerating } from '@/biz/studio/work-status'
import { asPublishedOrder, normalizeAiWork } from '@/biz/studio/work-view'
import { showModal, showToast } from '@/kit/messages'
import { useAction } from '@/tamsel/composables/use-action'
import { useLoad } from '@/tamsel/composables/use-load'
import { usePoll } from '@/tamsel/composables/use-poll'
import { errorText } from '@/tamsel/helper/error'
import { quietly } from '@/tamsel/request'
import { startsQuietly } from '@/tamsel/request/quiet'

const PUBLISH = {
  title: '发布到灵感广场',
  content: '发布后，其他用户可查看本作品的生成结果、提示词和参考素材，并一键复刻。确定发布吗？',
  confirmText: '确认发布',
}
const WITHDRAW = {
  title: '从灵感广场下架',
  content: '下架后，其他用户将无法再从灵感广场看到这件作品。确定下架吗？',
  confirmText: '确认下架',
  destructive: true,
}

/** One work: the member's own, which is followed while it is being made, or a public one of the square. */
export function useWorkDetail(id: string | undefined, isPublic: boolean) {
  const order = useLoad(fetchOrder, { member: !isPublic, onVisitor: () => {} })
  // Changes go into the order, not into its view: a view has lost the raw model, and can't be normalised again.
  const work = computed(() => normalizeAiWork(order.data))

  async function fetchOrder(): Promise<AiOrder | null> {
    if (!id) return null
    const isAskedFor = !startsQuietly()
    try {
      const answer = await (isPublic ? ThirdPartyApi.getInspirationDetail(id) : ThirdPartyApi.getGenerateDetail(id))
      if (!answer?.id) return order.data ?? null
      return isPublic ? asPublishedOrder(answer) : answer
    } catch (error) {
      if (isAskedFor) showToast(errorText(error, '详情加载失败'))
      // One refused refresh must not end the following of a work that has been paid for.
      if (order.data) return order.data
      throw error
    }
  }

  function amend(fields: AiOrder) {
    order.data &&= { ...order.data, ...fields }
  }

  const { run: toggleInspirationPublish, busy: isPublishing } = useAction(async (publishes: boolean) => {
    if (!(await showModal(publishes ? PUBLISH : WITHDRAW)).confirm) return
    try {
      await ThirdPartyApi.updateInspirationPublished(id, publishes)
      amend({ inspirationPublished: publishes, inspirationPublishTime: publishes ? new Date().toISOString() : '' })
    } catch (error) {
      // It may have been done all the same.
      await quietly(order.reload)
      if (!!work.value.inspirationPublished !== publishes) return showToast(errorText(error, '操作失败'))
    }
    showToast(publishes ? '已发布到灵感广场' : '已从广场下架', { icon: 'success' })
  })

  async function refreshQr() {
    if (!id) return
    try {
      const resultDetail = await ThirdPartyApi.refreshXhsPublishQrcode(id)
      // The answer replaces all of the work's results, so one without a code would leave the page bare.
      if (!workPublishQr({ resultDetail })) return showToast('刷新失败')
      amend({ status: 'completed', resultDetail })
      showToast('二维码已刷新', { icon: 'success' })
    } catch (error) {
      showToast(errorText(error, '刷新失败'))
    }
  }

  usePoll(async () => order.isBusy || order.reload(), {
    everyMs: WORK_REFRESH_MS,
    whileHidden: true,
    when: () => isWorkGenerating(work.value),
  })

  return { order, work, toggleInspirationPublish, isPublishing, refreshQr }
}
