// From the submit button to the works: check the form, confirm the cost, order.
import { computed, ref } from 'vue'
import { availableComputeOf } from '@/biz/studio/price'
import { WORKS_PAGE } from '@/biz/studio/work-list'
import { useAction } from '@/tamsel/composables/use-action'
import { useExit } from '@/tamsel/composables/use-exit'
import { errorText } from '@/tamsel/helper/error'
import { withQuery } from '@/tamsel/helper/query'
import { fieldsOf } from '@/tamsel/helper/record'
import { toast, toastSuccess } from '@/tamsel/helper/toast'
import { replacePage } from '@/tamsel/router'
import { useUserStore } from '@/tamsel/stores/user'
import { LostOrder, NO_ORDER_NUMBER, offerWorks, PartlyPlaced } from './lost-order'
import { placeOrders } from './place-orders'
import { isLoginError } from './poster-task'
import { boughtMaterial } from './task-orders'
import type { FormState } from './use-creation-form'
import type { CreationLogin } from './use-creation-login'
import type { Estimate } from './use-estimate'
import type { PosterTask } from './use-poster-task'
import { validateCreationForm } from './validate'

interface Parts {
  login: CreationLogin
  estimate: Estimate
  poster: PosterTask
}

const NO_PRICE = '价格试算失败，请稍后重试'

export function useSubmission({ form, rules }: FormState, { login, estimate, poster }: Parts) {
  const user = useUserStore()
  const exit = useExit()
  const confirmVisible = ref(false)
  const computeBalance = ref(0)
  const isSubmitted = ref(false)

  const isBalanceEnough = computed(() => computeBalance.value >= estimate.estimatedCompute.value)

  const formFault = () => validateCreationForm(rules.value, form, poster.task)

  // The form stays open to changes until the confirmation covers it, so the price is the last thing that is waited for.
  const opening = useAction(async function openSubmitConfirm() {
    await user.getInfo()
    // The session has just ended, and the login popup is open.
    if (!user.isLogin) return
    computeBalance.value = availableComputeOf(user.userInfo)
    await estimate.settleEstimate()
    const fault = estimate.priceLabel.value.ready ? formFault() : NO_PRICE
    if (fault) return toast(fault)
    confirmVisible.value = true
  })

  async function order(isBuyerHere: () => boolean) {
    const answers = await placeOrders(rules.value, form, isBuyerHere)
    if (!isBuyerHere()) return
    if (!answers[0]) throw new LostOrder(NO_ORDER_NUMBER)
    isSubmitted.value = true
    toastSuccess(answers.length > 1 ? `已提交${answers.length}个任务` : '任务已提交')
    const hasDetail = answers.length === 1 && (rules.value.hasCapability || rules.value.activeMethod === 'xhsOneclick')
    const id = hasDetail && fieldsOf(answers[0]).orderId
    const next = id ? withQuery('/pages/work-detail/index', { id }) : WORKS_PAGE
    exit.leaveAfter(500, () => replacePage(next))
  }

  const sending = useAction(async function submitCreation() {
    const buyer = user.memberId
    const isBuyerHere = () => user.memberId === buyer
    try {
      if (!(await poster.submitForTask())) await order(isBuyerHere)
    } catch (error) {
      if (!isBuyerHere()) return
      if (error instanceof LostOrder || error instanceof PartlyPlaced) void offerWorks(error)
      else if (poster.task.active && isLoginError(error)) poster.promptPosterTaskLogin()
      else toast(errorText(error, '生成失败'))
    }
  })

  const submitting = computed(() => opening.busy.value || sending.busy.value)

  async function onSubmitTap() {
    if (submitting.value || isSubmitted.value || login.requireCreationLogin('请先登录后生成')) return
    const fault = formFault()
    if (fault) return toast(fault)
    // Nothing more will be charged for it, so there is no cost to confirm.
    if (boughtMaterial(poster.task)) return sending.run()
    await opening.run().catch(error => toast(errorText(error, '案例素材准备失败，请重试')))
  }

  async function onConfirmGenerate() {
    if (!confirmVisible.value) return
    confirmVisible.value = false
    if (!estimate.priceLabel.value.ready) return toast(NO_PRICE)
    if (!isBalanceEnough.value) return toast('算力余额不足，请返回Voltara补充算力')
    await sending.run()
  }

  return { submitting, isSubmitted, confirmVisible, computeBalance, isBalanceEnough, onSubmitTap, onConfirmGenerate }
}
