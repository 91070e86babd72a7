/*
 * Holds the operator's entries, the unread notices and the state of the rewarded video, and
 * derives from them what the user centre shows. `refresh` loads the member record, the entries and
 * the count side by side; the video is asked for separately through loadRewardedAvailability. The
 * sections are computed, so a change of review mode, login or pending update rearranges them
 * without a new load.
 */
import { computed, ref, shallowRef } from 'vue'
import { buildMyPageEntryQuery, type MyPageEntry, normalizeMyPageEntries } from '@/biz/storefront/my-page-entries'
import { offerStorage, peekStorage } from '@/kit/storage'
import { getList } from '@/tamsel/api/app/entry'
import { getUnreadCount } from '@/tamsel/api/system/notice'
import { onMemberChange } from '@/tamsel/composables/on-member-change'
import { mallReviewMode } from '@/tamsel/config/mall-review'
import { loadRewardedPlacement } from '@/tamsel/platform/rewarded-ad/placement'
import { hasPendingUpdate } from '@/tamsel/platform/update/state'
import { dataOf } from '@/tamsel/request'
import { USER_CENTER_PAGE } from '@/tamsel/router/paths'
import { useUserStore } from '@/tamsel/stores/user'
import { entrySections } from './entries'

export const MY_PAGE_REWARDED_SCENE = { sceneCode: 'MY_PAGE', moduleAppId: 'main', pageRoute: USER_CENTER_PAGE }

const PLACES_KEY = 'user-centre-places'
const USUAL_PLACES = 13

/** What the user centre shows beyond the member's own records. A load that fails leaves what there was. */
export function useUserCentre() {
  const user = useUserStore()
  const entries = shallowRef<MyPageEntry[]>([])
  // True once a load of the entries has run through, even if its answer was missing. It does not
  // say that there are any.
  const areEntriesKnown = ref(false)
  const unreadCount = ref(0)
  const isVideoPlaced = ref(false)
  const isVideoKnown = ref(false)
  /** The room to keep for the applications: last time's, because the operator changes them now and then. */
  const places = Number(peekStorage(PLACES_KEY)) || USUAL_PLACES

  // The review mode is looked at here too, so switching it on hides a video that was already
  // found.
  const offersVideo = computed(() => isVideoPlaced.value && !mallReviewMode.value)
  const sections = computed(() =>
    entrySections(entries.value, {
      isUnderReview: mallReviewMode.value,
      hasUnreadNotices: user.isLogin && unreadCount.value > 0,
      hasPendingUpdate: hasPendingUpdate.value,
    }),
  )

  async function loadMyPageEntries() {
    const query = !mallReviewMode.value && buildMyPageEntryQuery()
    // Without a query the result is an empty list and not a missing answer, so entries loaded
    // earlier are cleared instead of kept.
    const configs = query ? await dataOf(getList(query)) : []
    if (configs) entries.value = normalizeMyPageEntries(configs)
    else console.warn('加载我的页面配置入口失败')
    areEntriesKnown.value = true
    // A count of zero is not stored. The number from before survives a time under review, when
    // there are no applications.
    if (sections.value.applications.length > 0) offerStorage(PLACES_KEY, sections.value.applications.length)
  }

  async function loadUnreadNoticeCount() {
    // A guest has 0. A missing answer keeps the count, which is read after the wait, so a reset
    // made meanwhile holds. What is no number becomes 0.
    unreadCount.value = user.isLogin ? Number((await dataOf(getUnreadCount())) ?? unreadCount.value) || 0 : 0
  }

  async function loadRewardedAvailability() {
    // Under review the placement is not even asked for.
    isVideoPlaced.value = !mallReviewMode.value && (await loadRewardedPlacement(MY_PAGE_REWARDED_SCENE)).enabled
    isVideoKnown.value = true
  }

  // One load that fails neither rejects the whole nor stops the other two.
  const refresh = () => Promise.allSettled([user.updateUserData(), loadMyPageEntries(), loadUnreadNoticeCount()])

  // The login popup lies over the page, so no show follows it.
  onMemberChange(hasLeft => {
    // The reset has to come first: if the load that follows gets no answer, it keeps the count it
    // finds, which would be that of the member who left.
    if (hasLeft) unreadCount.value = 0
    return loadUnreadNoticeCount()
  })

  return { sections, areEntriesKnown, places, offersVideo, isVideoKnown, refresh, loadRewardedAvailability }
}
