import { computed, ref, shallowRef } from 'vue'
import { showModal } from '@/kit/messages'
import { onShow } from '@/kit/pages'
import { getConfig, getStatus, pledge } from '@/tamsel/api/energy/merchant-onboarding'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useAction } from '@/tamsel/composables/use-action'
import { CUSTOMER_SERVICE_URL } from '@/tamsel/config'
import { toast } from '@/tamsel/helper/toast'
import { platformName } from '@/tamsel/platform/name'
import { answerOf, isSuccess } from '@/tamsel/request'
import { go } from '@/tamsel/router'
import { showAuthModal } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import { formatComputeAmount, normalizePledgeStatus, resolveMerchantButton } from './pledge'

export function usePledge() {
  const user = useUserStore()
  const state = shallowRef(normalizePledgeStatus())
  const loadError = ref('')

  const { run: loadMerchantStatus, busy: loading } = useAction(async () => {
    loadError.value = ''
    const answer = await answerOf(user.isLogin ? getStatus() : getConfig())
    if (isSuccess(answer)) state.value = normalizePledgeStatus(answer.data)
    else loadError.value = '封存状态加载失败'
  })

  const { run: sendPledge, busy: submitting } = useAction(async () => {
    const answer = await answerOf(pledge())
    // Without an answer the compute may be pledged all the same.
    if (!answer) return loadMerchantStatus()
    if (!isSuccess(answer)) return
    state.value = normalizePledgeStatus(answer.data)
    toast(`${formatComputeAmount(state.value.pledgedBalance)} 算力封存成功`)
  })

  const amountText = computed(() => state.value.pledgeAmount ?? '--')
  const button = computed(() =>
    resolveMerchantButton(state.value, { isLogin: user.isLogin, loading: loading.value, submitting: submitting.value }),
  )

  const { run: merchantPledgeAction } = useAction(async () => {
    const { type } = button.value
    if (type === 'LOGIN') showAuthModal(platformName() === 'alipayMiniProgram' ? 'accountLogin' : 'smsLogin')
    if (type === 'CONTACT') go(CUSTOMER_SERVICE_URL)
    if (type !== 'PLEDGE') return
    const { confirm } = await showModal({
      title: `确认封存 ${amountText.value} 算力`,
      content: '封存后将持续冻结至完成退店流程，确认继续？',
      confirmText: '确认封存',
    })
    if (confirm) await sendPledge()
  })

  onShow(loadMerchantStatus)
  onSignOut(() => (state.value = normalizePledgeStatus({ pledgeAmount: state.value.pledgeAmount ?? undefined })))

  return { state, amountText, loadError, button, loadMerchantStatus, merchantPledgeAction }
}
