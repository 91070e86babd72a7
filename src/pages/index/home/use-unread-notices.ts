import { shallowRef } from 'vue'
import { getUnreadList, type Notice } from '@/tamsel/api/system/notice'
import { useVisit } from '@/tamsel/composables/use-visit'
import { dataOf } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'

/** The notices for the popup. They are asked for once for each member, as soon as the page shows to them. */
export function useUnreadNotices() {
  const user = useUserStore()
  const unreadNotices = shallowRef<Notice[]>([])
  let hasAsked = false

  const visit = useVisit(() => {
    unreadNotices.value = []
    hasAsked = false
  })

  async function loadNoticePopup() {
    if (hasAsked || !user.isLogin) return
    hasAsked = true
    const isHere = visit()
    const notices = await dataOf(getUnreadList(10))
    if (isHere()) unreadNotices.value = notices ?? []
  }

  return { unreadNotices, loadNoticePopup }
}
