import { ref } from 'vue'
import { ThirdPartyApi } from '@/biz/studio/api'
import { useWorkPages } from '@/biz/studio/use-work-pages'
import { workViewsOf } from '@/biz/studio/work-list'
import { asPublishedOrder } from '@/biz/studio/work-view'

/** What members have published, narrowed by type and by the words that were last sought. */
export function useInspiration() {
  const keyword = ref('')
  const type = ref('')
  /** Further pages go on with what the first one sought, whatever has been typed since. */
  let sought = ''

  const list = useWorkPages(
    async page => {
      if (page.pageNo === 1) sought = keyword.value.trim()
      const answer = await ThirdPartyApi.getInspirationList({ ...page, type: type.value, keyword: sought })
      return workViewsOf(answer, asPublishedOrder)
    },
    '灵感加载失败',
    { pageSize: 12 },
  )

  function chooseType(chosen: string) {
    if (chosen === type.value) return
    type.value = chosen
    void list.restart()
  }

  return { keyword, type, list, chooseType }
}
