import { shallowRef } from 'vue'
import { getUnreadList, type Notice } from '@/tamsel/api/system/notice'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { dataOf } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'

/** The notices for the popup. They are asked for once for each member, as soon as the page shows to them. */
export function useUnreadNotices() {
  const user = useUserStore()
  const unreadNotices = shallowRef<Notice[]>([])
  let hasAsked = false

  async function loadNoticePopup() {
    if (hasAsked || !user.isLogin) return
    hasAsked = true
    unreadNotices.value = (await dataOf(getUnreadList(10))) ?? []
  }

  onSignOut(() => {
    unreadNotices.value = []
    hasAsked = false
  })

  return { unreadNotices, loadNoticePopup }
}
