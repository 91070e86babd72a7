import { computed, reactive, shallowRef } from 'vue'
import { onShow, onUnload } from '@/kit/pages'
import { getNearby, type NearbyManager } from '@/tamsel/api/energy/store-manager'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useLoad } from '@/tamsel/composables/use-load'
import { itemsOf } from '@/tamsel/helper/list'
import { toast } from '@/tamsel/helper/toast'
import { locateForeground } from '@/tamsel/platform/location'
import { reportAuthorizedLocation } from '@/tamsel/platform/location/report'
import { answerOf, isSuccess } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { type LocationStatus, MATCH_FAILED } from './nearby'

/** A match that has failed brings no managers. */
interface Match {
  status: LocationStatus
  managers?: NearbyManager[]
}

/** Matches whenever the page shows. Without a fresh position the backend goes by the last one that it was told. */
export function useNearbyManagers() {
  const user = useUserStore()
  const managers = shallowRef<NearbyManager[]>([])
  const match = useLoad(locateAndAsk, { on: 'demand', member: 'optional', onLoaded: show })
  let isClosed = false

  async function locate(): Promise<LocationStatus> {
    const { status, location } = await locateForeground({ purpose: 'nearby-manager', preferCached: false })
    if (isClosed || status !== 'located' || !location || !user.isLogin) return status
    const report = await reportAuthorizedLocation(location, { force: true })
    return report.status === 'failed' ? 'failed' : status
  }

  async function locateAndAsk(): Promise<Match> {
    const status = await locate()
    const answer = !isClosed && (await answerOf(getNearby()))
    return isSuccess(answer) ? { status, managers: itemsOf(answer.data) } : { status: 'failed' }
  }

  function show(found: Match) {
    if (found.managers) managers.value = found.managers
    else toast(MATCH_FAILED)
  }

  // The system's own question about the position hides and shows the page in the middle of a match.
  const matchNearbyManagers = () => match.isBusy || match.reload()

  onShow(matchNearbyManagers)
  // The distances tell where the former member was.
  onSignOut(() => {
    managers.value = []
  })
  onUnload(() => {
    isClosed = true
  })

  return reactive({
    managers,
    status: computed(() => match.data?.status ?? 'idle'),
    isMatching: computed(() => match.isBusy),
    hasFailed: computed(() => !!match.data && !match.data.managers),
    matchNearbyManagers,
  })
}
