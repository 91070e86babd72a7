import { computed, onMounted, onScopeDispose, ref, watch } from 'vue'
import { onSignIn } from '@/tamsel/composables/on-member-change'
import { useAction } from '@/tamsel/composables/use-action'
import { placementCache } from '@/tamsel/platform/rewarded-ad/placement-cache'
import { useUserStore } from '@/tamsel/stores/user'
import { awaitsVideos, hasAllVideos } from './cards'
import { createConditionCheck } from './condition-check'
import { createStays, type Stay } from './stays'
import { useActivation } from './use-activation'
import { useFacilities } from './use-facilities'
import { createFacilityVideo, findEarlierReward } from './video'

/** The compute centre of one member. It works only while it is active, and loads anew whenever it turns so. */
export function useComputeCenter(isActive: () => boolean) {
  const user = useUserStore()
  const stays = createStays()
  const facilities = useFacilities(stays)
  const conditions = createConditionCheck(facilities, stays)
  const video = createFacilityVideo(facilities, conditions, stays, whenEntered)

  const isEntering = ref(true)
  const waiting: ((stay: Stay) => void)[] = []

  const status = computed(() => {
    if (!user.isLogin) return 'signedOut'
    if (facilities.isComplete) return 'ready'
    return isEntering.value ? 'loading' : 'failed'
  })

  function whenEntered() {
    const stay = stays.current()
    return new Promise<Stay>(resolve => (stay.lasts() && !isEntering.value ? resolve(stay) : waiting.push(resolve)))
  }

  async function enterComputeCenter() {
    const stay = stays.begin()
    isEntering.value = true
    const hasFoundReward = await findEarlierReward()
    if (!stay.lasts()) return
    await Promise.all([facilities.refreshFacilityPanel(), video.prepare()])
    if (!stay.lasts()) return
    isEntering.value = false
    for (const resolve of waiting.splice(0)) resolve(stay)

    if (!user.isLogin || (await conditions.resume())) return
    if (hasFoundReward && hasAllVideos(facilities.videos) && awaitsVideos(facilities.onStage))
      await conditions.check(facilities.onStage, { quietNoPending: true })
  }

  function leaveComputeCenter() {
    stays.end()
    placementCache.invalidate()
  }

  const { run: watchFacilityVideo, busy: isWatching } = useAction(async () => video.watch(facilities.onStage))

  onSignIn(() => isActive() && enterComputeCenter())
  watch(isActive, active => (active ? enterComputeCenter() : leaveComputeCenter()))
  onMounted(() => isActive() && enterComputeCenter())
  onScopeDispose(leaveComputeCenter)

  return {
    facilities,
    status,
    retry: enterComputeCenter,
    watchFacilityVideo,
    isWatching,
    ...useActivation(facilities, conditions, stays),
  }
}
