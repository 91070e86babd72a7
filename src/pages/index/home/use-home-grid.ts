import { ref, shallowRef, watch } from 'vue'
import { getEntryConfigs } from '@/tamsel/api/app/entry'
import { mallReviewMode, refreshReviewMode } from '@/tamsel/config/mall-review'
import { singleFlight } from '@/tamsel/helper/async'
import {
  buildEntryConfigQuery,
  normalizeEntryConfigs,
  type ServiceEntry,
  thisPhone,
} from '@/tamsel/platform/service-entry'
import { dataOf } from '@/tamsel/request'

const SCENE = 'HOME_GRID'

async function fetchEntries() {
  const query = buildEntryConfigQuery(thisPhone(), SCENE)
  const configs = query && (await dataOf(getEntryConfigs(query)))
  if (!Array.isArray(configs)) return undefined
  return normalizeEntryConfigs(configs).map(entry => ({ ...entry, sceneCode: SCENE }))
}

/** The life services of the home page. A load that fails leaves the tiles as they were. */
export function useHomeGrid() {
  const entries = shallowRef<ServiceEntry[]>([])
  const isFirstLoad = ref(true)
  const reviewModeKnown = refreshReviewMode()

  const loadHomeGrid = singleFlight(async () => {
    await reviewModeKnown
    entries.value = mallReviewMode.value ? [] : ((await fetchEntries()) ?? entries.value)
    isFirstLoad.value = false
  })

  // Back in the foreground, the page shows before the backend has said that the review is over.
  watch(mallReviewMode, () => loadHomeGrid())

  return { entries, isFirstLoad, loadHomeGrid }
}
