import { shallowRef } from 'vue'
import { getUnreadList, type Notice } from '@/tamsel/api/system/notice'
import { dataOf } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'

/** The notices for the popup. They are asked for once in the life of the page, as soon as it shows to a member. */
export function useUnreadNotices() {
  const user = useUserStore()
  const unreadNotices = shallowRef<Notice[]>([])
  let hasAsked = false

  async function loadNoticePopup() {
    if (hasAsked || !user.isLogin) return
    hasAsked = true
    unreadNotices.value = (await dataOf(getUnreadList(10))) ?? []
  }

  return { unreadNotices, loadNoticePopup }
}
