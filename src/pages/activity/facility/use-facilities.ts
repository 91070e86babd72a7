import { computed, reactive, ref, shallowRef } from 'vue'
import { getDeviceInfo } from '@/kit/device'
import { type EnergyAssetAccount, getAccountList } from '@/tamsel/api/energy/asset'
import {
  type FacilityHome,
  getHome,
  getMyPage,
  getRuleList,
  type HomeFacility,
  type MyFacility,
} from '@/tamsel/api/energy/facility'
import { getChallenge } from '@/tamsel/api/member/identity'
import { LOGIN_NO_LOADING } from '@/tamsel/api/options'
import { useLoad } from '@/tamsel/composables/use-load'
import { itemsOf, rowsOf } from '@/tamsel/helper/list'
import { dataOf, unwrap } from '@/tamsel/request'
import { readPastWrites } from '@/tamsel/request/writes'
import { type FacilityCard, mergeHome, mergeRule, noVideos, platformCards, videoProgressOf } from './cards'
import { findFacility, upper } from './kinds'
import { positionOf } from './position'
import type { Stays } from './stays'

const MY_ACTIVE = { pageNo: 1, pageSize: 200, status: 'ACTIVE' }

export const isIos = () => upper(getDeviceInfo().osName) === 'IOS'

/**
 * A load whose answer counts only within the stay that asked for it. One that was under way during an activation is asked
 * for again: it would take the new facility back.
 */
function useStayLoad<Data>(stays: Stays, fetch: () => Promise<Data>, apply: (data: Data) => void) {
  const hasArrived = ref(false)
  const { reload } = useLoad(async () => ({ stay: stays.current(), data: await readPastWrites(fetch) }), {
    on: 'demand',
    member: true,
    refusal: 'failed',
    onLoaded({ stay, data }) {
      if (!stay.lasts()) return
      apply(data)
      hasArrived.value = true
    },
  })
  return { hasArrived, load: () => reload() }
}

async function fetchRules() {
  const [rules, accounts, mine] = await Promise.all([
    dataOf(getRuleList(LOGIN_NO_LOADING)),
    dataOf(getAccountList(LOGIN_NO_LOADING)),
    dataOf(getMyPage(MY_ACTIVE, LOGIN_NO_LOADING)),
  ])
  return { rules, accounts, mine: mine && rowsOf(mine).filter(({ status }) => !status || status === MY_ACTIVE.status) }
}

/** What the compute centre knows. Every answer adds to it, and one that fails takes nothing away. */
export function useFacilities(stays: Stays) {
  const allCards = reactive(platformCards(isIos()))
  const cards = shallowRef<FacilityCard[]>(allCards)
  const hostIndex = allCards.findIndex(({ kind }) => kind === 'HOST')
  const stageIndex = ref(Math.max(0, hostIndex))
  const videos = ref(noVideos())
  const summary = ref<FacilityHome['summary']>({})
  const accounts = shallowRef<EnergyAssetAccount[]>()
  const position = shallowRef(positionOf())
  const hasRules = ref(false)
  let mine: MyFacility[] = []

  /** Counted from the card on stage, and round and round. */
  const cardAt = (offset: number) => cards.value.at((stageIndex.value + offset) % cards.value.length) as FacilityCard
  const onStage = computed(() => cardAt(0))

  function putOnStage(card: FacilityCard) {
    stageIndex.value = cards.value.indexOf(card)
  }

  function applyHome(home: FacilityHome | null) {
    summary.value = { ...summary.value, ...home?.summary }
    for (const card of allCards) {
      const record = itemsOf<HomeFacility>(home?.facilities).find(each => each.facilityTypeName === card.name)
      if (!record) continue
      mergeHome(card, record)
      if (card.activationType === 'video' && card.activeCount === 0)
        videos.value = videoProgressOf(record) ?? videos.value
    }
  }

  function applyRules(answers: Awaited<ReturnType<typeof fetchRules>>) {
    if (answers.accounts !== undefined) accounts.value = rowsOf(answers.accounts)
    mine = answers.mine ?? mine
    if (answers.rules === undefined) return
    const ruleFor = (card: FacilityCard) => findFacility(rowsOf(answers.rules), card)
    const offered = allCards.filter(ruleFor)
    if (offered.length > 0) cards.value = offered
    stageIndex.value = Math.min(stageIndex.value, cards.value.length - 1)
    for (const card of cards.value) {
      mergeRule(card, ruleFor(card), findFacility(mine, card))
    }
    hasRules.value = true
  }

  const home = useStayLoad(stays, () => unwrap(getHome(LOGIN_NO_LOADING)), applyHome)
  const rules = useStayLoad(stays, fetchRules, applyRules)
  const identity = useStayLoad(
    stays,
    () => unwrap(getChallenge(LOGIN_NO_LOADING)),
    challenge => {
      if (challenge) position.value = positionOf(challenge)
    },
  )

  async function loadFacilityHome() {
    const stay = stays.current()
    await home.load()
    if (stay.lasts()) await rules.load()
  }

  const refreshFacilityPanel = () => Promise.all([loadFacilityHome(), identity.load()])

  return reactive({
    cards,
    onStage,
    videos,
    summary,
    position,
    accounts: computed(() => accounts.value ?? []),
    hasHome: home.hasArrived,
    hasPosition: identity.hasArrived,
    isComplete: computed(() => [home.hasArrived, identity.hasArrived, hasRules, accounts].every(part => part.value)),
    cardAt,
    putOnStage,
    loadFacilityHome,
    refreshFacilityPanel,
  })
}

export type Facilities = ReturnType<typeof useFacilities>
