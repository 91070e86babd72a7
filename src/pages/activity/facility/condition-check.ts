// A facility that is earned is activated by asking the backend to look at its conditions.
import { showModal } from '@/kit/messages'
import { offerStorage, peekStorage } from '@/kit/storage'
import { checkConditionActivation, FACILITY_REFUSAL } from '@/tamsel/api/energy/facility'
import { sameId } from '@/tamsel/helper/id'
import { fieldsOf } from '@/tamsel/helper/record'
import { firstPresent, textOf } from '@/tamsel/helper/text'
import { toast } from '@/tamsel/helper/toast'
import { answerOf } from '@/tamsel/request'
import { go } from '@/tamsel/router'
import { useUserStore } from '@/tamsel/stores/user'
import { wordsOf } from './activation'
import { type FacilityCard, raiseCount } from './cards'
import { upper } from './kinds'
import type { Stay, Stays } from './stays'
import type { Facilities } from './use-facilities'

/** Holds the code of the facility that waits while its member is away proving who they are, and their id. */
const RESUME_KEY = 'mrw_compute_center_realname_resume'

/** How a check ends when the backend has given no status to go by. */
const CONDITION_CHECK_RESULTS = { REALNAME_REQUIRED: 'REALNAME_REQUIRED', ERROR: 'ERROR', STALE: 'STALE' } as const
const { REALNAME_REQUIRED, ERROR, STALE } = CONDITION_CHECK_RESULTS

async function askBackend(facilityTypeCode: string) {
  const answer = await answerOf(checkConditionActivation({ facilityTypeCode }))
  const data = answer ? answer.data : undefined
  const { status, activationStatus, message = '' } = typeof data === 'string' ? { status: data } : (data ?? {})
  const { code, msg, status: outerStatus, message: outerMessage }: Record<string, unknown> = { ...answer }
  const state = upper(firstPresent(status, activationStatus, outerStatus))
  return {
    status: state,
    message,
    needsRealName:
      code === FACILITY_REFUSAL.REALNAME_REQUIRED ||
      state === REALNAME_REQUIRED ||
      [msg, outerMessage, message].some(words => textOf(words).includes('实名')),
    failure: code === 0 ? '' : wordsOf(answer) || '设施激活检查失败，请稍后重试',
  }
}

function readWaitingCode() {
  const { facilityTypeCode, memberId } = fieldsOf(peekStorage(RESUME_KEY))
  return sameId(useUserStore().memberId, textOf(memberId)) ? textOf(facilityTypeCode) : ''
}

async function offerVerification(facilityTypeCode: string) {
  const { confirm } = await showModal({
    title: '需要实名认证',
    content: '完成活体实名认证后才能激活该算力设施',
    confirmText: '去认证',
    cancelText: '暂不认证',
  })
  if (!confirm) return
  offerStorage(RESUME_KEY, { facilityTypeCode, memberId: useUserStore().memberId })
  go('/pages/activity/real-name')
}

export function createConditionCheck(facilities: Facilities, stays: Stays) {
  let inFlight: { stay: Stay; result: Promise<string> } | undefined

  async function run(card: FacilityCard, code: string, stay: Stay, quietNoPending: boolean) {
    const { status, message, needsRealName, failure } = await askBackend(code)
    if (!stay.lasts()) return STALE
    if (needsRealName) {
      await offerVerification(code)
      return REALNAME_REQUIRED
    }
    if (failure) {
      toast(failure)
      return ERROR
    }

    if (status === 'ACTIVATED') {
      raiseCount(card, 1)
      toast(`${card.name}解锁成功`)
    } else if (status === 'PROCESSING') {
      toast('激活处理中，请稍后查看')
    } else if (message && !(quietNoPending && status === 'NO_PENDING')) {
      toast(message)
    }
    await facilities.refreshFacilityPanel()
    return status
  }

  /** One at a time: callers of the same stay share a check, and those of a later stay wait for it to end. */
  async function check(card: FacilityCard, { quietNoPending = false } = {}): Promise<string> {
    const stay = stays.current()
    if (inFlight?.stay === stay) return inFlight.result
    if (inFlight) {
      await inFlight.result
      return stay.lasts() ? check(card, { quietNoPending }) : STALE
    }
    if (!card.facilityTypeCode) return ''
    const result = run(card, card.facilityTypeCode, stay, quietNoPending).finally(() => {
      inFlight = undefined
    })
    inFlight = { stay, result }
    return result
  }

  /** Takes up the activation that real-name verification has interrupted. False when there is none. */
  async function resume() {
    const code = readWaitingCode()
    if (!code) return false
    const stay = stays.current()
    const card = facilities.cards.find(({ facilityTypeCode }) => facilityTypeCode === code)
    if (card) facilities.putOnStage(card)
    const result = card && (await check(card, { quietNoPending: true }))
    const isOpen = result !== undefined && result in CONDITION_CHECK_RESULTS
    if (stay.lasts() && !isOpen) offerStorage(RESUME_KEY, undefined)
    return true
  }

  return { check, resume }
}

export type ConditionCheck = ReturnType<typeof createConditionCheck>
