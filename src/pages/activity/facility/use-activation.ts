import { ref } from 'vue'
import { activate, FACILITY_REFUSAL } from '@/tamsel/api/energy/facility'
import { useAction } from '@/tamsel/composables/use-action'
import { eachOf, useOnlyOnce } from '@/tamsel/composables/use-only-once'
import { randomText } from '@/tamsel/helper/id'
import { toast } from '@/tamsel/helper/toast'
import { type Answer, answerOf, isSuccess } from '@/tamsel/request'
import { go } from '@/tamsel/router'
import { activationStep, COLLECTION_PAGE, wordsOf } from './activation'
import { type FacilityCard, raiseCount } from './cards'
import type { ConditionCheck } from './condition-check'
import type { Stays } from './stays'
import type { Facilities } from './use-facilities'

const newNumber = () => `facility-activate-${Date.now()}-${randomText(8)}`

/** What a gateway answers in the backend's place says nothing of the write. */
const hasCode = (answer: Answer) => answer !== false && answer.code !== undefined

/** Activates the facility on stage. */
export function useActivation(facilities: Facilities, { check }: ConditionCheck, stays: Stays) {
  const isSealOpen = ref(false)

  // A write is "the member's nth facility of this type". After a lost answer the next tap means the same one and
  // repeats its number, unless a reload has shown that it was built.
  const activations = eachOf((facilityTypeCode: string) =>
    useOnlyOnce((_nth: number, requestNo: string) => activate({ facilityTypeCode, requestNo }), {
      newNumber,
      isFinal: hasCode,
    }),
  )

  const { run: send, busy: isSealing } = useAction(async (card: FacilityCard) => {
    const stay = stays.current()
    const nth = card.activeCount + 1
    const answer = await answerOf(activations(card.facilityTypeCode ?? '').send(nth))
    // A later stay may have loaded before the facility was built, and would invite the member to pay for it again.
    if (isSuccess(answer)) raiseCount(card, nth)
    if (!stay.lasts()) return

    if (isSuccess(answer)) {
      raiseCount(card, answer.data?.activeCount ?? answer.data?.activatedCount)
      toast(`${card.name}解锁成功`)
      await facilities.refreshFacilityPanel()
    } else if (answer && answer.code === FACILITY_REFUSAL.NOT_ENOUGH_COMPUTE) {
      go(COLLECTION_PAGE)
    } else {
      toast(wordsOf(answer) || '设施激活失败，请稍后重试')
    }
  })

  async function activateCurrentFacility(isConfirmed = false) {
    const card = facilities.onStage
    const step = activationStep(card, facilities)
    isSealOpen.value = step.to === 'seal' && !isConfirmed
    if (step.to === 'tell') toast(step.text)
    else if (step.to === 'acquire') go(step.page)
    else if (step.to === 'check') await check(card)
    else if (step.to === 'activate' || (step.to === 'seal' && isConfirmed)) await send(card)
  }

  return { isSealOpen, isSealing, activateCurrentFacility }
}
