import { ref } from 'vue'
import { FACILITY_REFUSAL } from '@/tamsel/api/energy/facility'
import { isOver } from '@/tamsel/composables/send-once'
import { useAction } from '@/tamsel/composables/use-action'
import { randomText } from '@/tamsel/helper/id'
import { toast } from '@/tamsel/helper/toast'
import { isSuccess } from '@/tamsel/request'
import { go } from '@/tamsel/router'
import { activateOnce } from './activate-once'
import { activationStep, COLLECTION_PAGE, wordsOf } from './activation'
import { type FacilityCard, raiseCount } from './cards'
import type { ConditionCheck } from './condition-check'
import type { Stays } from './stays'
import type { Facilities } from './use-facilities'

const newNumber = () => `facility-activate-${Date.now()}-${randomText(8)}`

/** Activates the facility on stage. */
export function useActivation(facilities: Facilities, { check }: ConditionCheck, stays: Stays) {
  const isSealOpen = ref(false)

  async function activate(card: FacilityCard) {
    const stay = stays.current()
    const nth = card.activeCount + 1
    const answer = await activateOnce(card.facilityTypeCode ?? '', { newNumber })
    // A later stay may have loaded before the facility was built, and would invite the member to pay for it again.
    if (isSuccess(answer)) raiseCount(card, nth)
    if (answer === undefined || !stay.lasts()) return answer

    if (isSuccess(answer)) {
      raiseCount(card, answer.data?.activeCount ?? answer.data?.activatedCount)
      toast(`${card.name}解锁成功`)
    }
    if (isOver(answer)) {
      await facilities.refreshFacilityPanel()
    } else if (answer && answer.code === FACILITY_REFUSAL.NOT_ENOUGH_COMPUTE) {
      go(COLLECTION_PAGE)
    } else {
      toast(wordsOf(answer) || '设施激活失败，请稍后重试')
    }
    return answer
  }

  const { run: send, busy: isSealing } = useAction(activate, { isDone: isOver })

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
