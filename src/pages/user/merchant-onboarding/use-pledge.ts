/*
 * Connects the pledge state of the current member to one button and carries out what that button
 * stands for. The record is read whenever the page shows and again when the member changes, and
 * state and button are computed from it. A tap signs in, opens customer service, or asks for
 * confirmation and then sends the pledge. The answer is written into the record, from which the
 * page updates.
 */
import { computed } from 'vue'
import { openCustomerService } from '@/components/customer-service'
import { showModal } from '@/kit/messages'
import { getConfig, getStatus, pledge } from '@/tamsel/api/energy/merchant-onboarding'
import { onMemberChange } from '@/tamsel/composables/on-member-change'
import { useAction } from '@/tamsel/composables/use-action'
import { useLoad } from '@/tamsel/composables/use-load'
import { CUSTOMER_SERVICE_URL } from '@/tamsel/config'
import { toast } from '@/tamsel/helper/toast'
import { platformName } from '@/tamsel/platform/name'
import { answerOf, isSettled, isSuccess, unwrap } from '@/tamsel/request'
import { openEntry } from '@/tamsel/router'
import { showAuthModal } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import { formatComputeAmount, normalizePledgeStatus, resolveMerchantButton } from './pledge'

const NOT_LOADED = '封存状态加载失败'

export function usePledge() {
  const user = useUserStore()
  const record = useLoad(readStatus, { on: 'show', refusal: 'failed' })

  // Before the first answer, and after a clearing reload, the default state stands in, so readers
  // need no check for undefined.
  const state = computed(() => record.data ?? normalizePledgeStatus())
  const amountText = computed(() => state.value.pledgeAmount ?? '--')
  const loadError = computed(() => (record.message && !record.isBusy ? NOT_LOADED : ''))

  async function readStatus() {
    // A visitor gets the public configuration, whose missing balances become '0' in the same
    // normalized shape.
    return normalizePledgeStatus(await unwrap(user.isLogin ? getStatus() : getConfig(), NOT_LOADED))
  }

  const { run: sendPledge, busy: submitting } = useAction(async () => {
    // Kept from before the request, because the member may change while it is under way.
    const sender = user.memberId
    const answer = await answerOf(pledge())
    // The answer belongs to somebody who has left. Going on would write their balance into the
    // next member's record and toast it.
    if (user.memberId !== sender) return
    // After a lost answer or a crash the compute may be pledged all the same.
    if (!isSettled(answer)) await record.reload()
    // After a lost answer the reloaded record already shows the outcome, and no success is claimed
    // here.
    if (!isSuccess(answer)) return
    record.data = normalizePledgeStatus(answer.data)
    toast(`${formatComputeAmount(record.data.pledgedBalance)} 算力封存成功`)
  })

  const button = computed(() =>
    resolveMerchantButton(state.value, {
      isLogin: user.isLogin,
      loading: record.isBusy,
      submitting: submitting.value,
    }),
  )

  const { run: merchantPledgeAction } = useAction(async () => {
    // Read once at the tap, so a later change of the button does not alter which branch runs.
    const { type } = button.value
    if (type === 'LOGIN') showAuthModal(platformName() === 'alipayMiniProgram' ? 'accountLogin' : 'smsLogin')
    if (type === 'CONTACT') CUSTOMER_SERVICE_URL ? openEntry(CUSTOMER_SERVICE_URL) : await openCustomerService({})
    if (type !== 'PLEDGE') return
    const { confirm } = await showModal({
      title: `确认封存 ${amountText.value} 算力`,
      content: '封存后将持续冻结至完成退店流程，确认继续？',
      confirmText: '确认封存',
    })
    // Sending is an action of its own, so the button reads as submitting during the request and
    // not while the dialog is open.
    if (confirm) await sendPledge()
  })

  // What a visitor is told says nothing of the balance of whoever signs in.
  onMemberChange(hasLeft => (user.isLogin || hasLeft) && record.reload({ clear: true }))

  return { record, state, amountText, loadError, button, merchantPledgeAction }
}
