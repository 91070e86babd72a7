import { computed, reactive, ref, watch } from 'vue'
import { allowsPersonalQr, normalizePersonalQrConfig } from '@/biz/personal-qr/config'
import { normalizePersonalQrAudit, payOrderReviewStatus, personalQrStatusLabel } from '@/biz/personal-qr/review'
import { submitProof } from '@/biz/personal-qr/submit-proof'
import { showModal } from '@/kit/messages'
import {
  getPersonalQrAudit,
  getPersonalQrConfig,
  isAlreadyPaidCode,
  type PayOrder,
  type PayParams,
  type PersonalQrAudit,
  submitOrder,
} from '@/tamsel/api/pay/order'
import { getPersonalQrConfig as getTopUpQrConfig, submitPersonalQrReview } from '@/tamsel/api/pay/wallet'
import { toast } from '@/tamsel/helper/toast'
import { alreadyPaidRoute } from '@/tamsel/platform/pay/routes'
import { type Answer, answerOf, type Id, isSuccess, quietly } from '@/tamsel/request'
import type { PayAnswer } from './answers'
import { isWalletTopUp } from './order-types'
import type { CashierOrder } from './use-pay-order'
import type { ProofState } from './view'

const CHECK_THE_PICTURE = {
  title: '请确认付款截图',
  content: '请确认这张付款截图中完整露出了“支付宝订单号”或“商家订单号”。未露出订单号无法自动匹配，可能需要人工处理。',
  confirmText: '确认已露出',
  cancelText: '返回重拍',
}
const NO_ORDER_NUMBER = '未识别到支付宝订单号或商家订单号，请确认截图完整露出订单号；当前已转人工核对。'

function toastRefusal(answer: PayAnswer, fallback: string) {
  const message = (answer && (answer.msg || answer.message)) || fallback
  toast(/金额段已满|订单匹配中/.test(message) ? '订单匹配中，请等待～' : message)
}

/** A proof that has just been taken is under review, even if the answer does not say so. */
function freshReview(audit: PersonalQrAudit): PersonalQrAudit {
  const status = audit.status === 'NOT_SUBMITTED' ? 'PENDING_REVIEW' : audit.status
  const isDecided = ['APPROVED', 'REJECTED', 'BALANCE_REFUNDED'].includes(status)
  const canBeMatched = isDecided || audit.transactionNo || audit.merchantOrderNo
  return { ...audit, status, reason: canBeMatched ? audit.reason : NO_ORDER_NUMBER }
}

export type Proof = ReturnType<typeof useProof>

/** The payment to a personal QR code: the code, the screenshot that proves the transfer, and its review. */
export function useProof(order: CashierOrder) {
  const config = ref(normalizePersonalQrConfig())
  /** Whether there is a code to transfer to is not known. */
  const isConfigLost = ref(false)
  const review = ref(normalizePersonalQrAudit())
  const pictureUrl = ref('')
  const isSubmitting = ref(false)

  /** A refused proof makes room for another. */
  const isSubmitted = computed(() => !['NOT_SUBMITTED', 'REJECTED'].includes(review.value.status))
  const state = computed<ProofState>(() => ({
    status: review.value.status,
    auditMode: review.value.auditMode,
    isSubmitted: isSubmitted.value,
    isSubmitting: isSubmitting.value,
    hasPicture: pictureUrl.value !== '',
    hasCode: config.value.qrCodeUrl !== '',
  }))

  /** Wallet top-ups have operations of their own, for when those of the pay order give no answer. */
  async function orAsTopUp<Data>(call: Promise<Answer<Data>>, topUpCall: (rechargeId: Id) => Promise<Answer<Data>>) {
    const answer = await answerOf(call)
    const isTopUp = isWalletTopUp(order.orderType) && order.rechargeOrderId
    return answer || (isTopUp ? answerOf(topUpCall(order.rechargeOrderId)) : answer)
  }

  async function loadReview() {
    const audit = normalizePersonalQrAudit(await answerOf(getPersonalQrAudit(order.id)))
    if (audit.status !== 'NOT_SUBMITTED') review.value = audit
  }

  async function load() {
    if (!order.record || !allowsPersonalQr(order.orderType)) return
    review.value.status = payOrderReviewStatus(order.record)
    const [answer] = await Promise.all([orAsTopUp(getPersonalQrConfig(order.id), getTopUpQrConfig), loadReview()])
    config.value = normalizePersonalQrConfig(answer)
    isConfigLost.value = !answer
  }

  /** Hears every poll. Its answer may be older than the proof, so the review itself has the last word. */
  function noticeRefusal(polled: PayOrder) {
    if (isSubmitted.value && payOrderReviewStatus(polled) === 'REJECTED') void loadReview()
  }

  function takePicture(url: string) {
    pictureUrl.value = url
    review.value.reason = ''
  }

  /** Tells the backend that this order is paid by transfer, and resolves whether it agreed. */
  async function chooseChannel(params: PayParams, appId?: Id) {
    const { id, orderType, merchantOrderId } = order
    const body = { ...params, id, appId, merchantOrderId, channelExtras: {} }
    const answer = await answerOf(submitOrder({ ...body, channelCode: 'personal_qr' }, { showError: false }))
    if (isSuccess(answer)) {
      const channelPrice = Number(answer.data?.channelPrice)
      // What compute leaves over must not be shown later as the price of a plain transfer.
      if (channelPrice > 0 && !params.useCompute) config.value.payAmount = channelPrice
      return true
    }
    if (answer && isAlreadyPaidCode(answer.code)) order.leave(alreadyPaidRoute(orderType, id, merchantOrderId))
    else toastRefusal(answer, '个人收款码渠道暂不可用')
    return false
  }

  async function sendPicture(paymentProofUrl: string) {
    const answer = await orAsTopUp(submitProof(order.id, paymentProofUrl), rechargeId =>
      submitPersonalQrReview({ rechargeId, paymentProofUrl }),
    )
    if (!isSuccess(answer)) return toastRefusal(answer, '提交审核失败，请稍后重试')

    review.value = freshReview(normalizePersonalQrAudit(answer))
    const { status } = review.value
    if (status === 'REJECTED') return toast(personalQrStatusLabel(status))
    pictureUrl.value = ''
    if (status === 'APPROVED') order.settle('paid')
  }

  /** An order that has expired, even while the dialog was open, takes the picture but no channel any more. */
  async function submit(params: PayParams, appId?: Id) {
    const picture = pictureUrl.value
    if (!(await showModal(CHECK_THE_PICTURE)).confirm) return
    isSubmitting.value = true
    if (order.payStatus === 'expired' || (await chooseChannel(params, appId))) await sendPicture(picture)
    isSubmitting.value = false
  }

  // The amount to transfer was named for the old price. Until there is another, the new price itself is asked for.
  watch(
    () => order.record?.price,
    async price => {
      if (!config.value.enabled) return
      config.value.payAmount = 0
      const latest = normalizePersonalQrConfig(await answerOf(quietly(() => getPersonalQrConfig(order.id))))
      if (latest.qrCodeUrl && order.record?.price === price) config.value = latest
    },
  )

  return reactive({ config, isConfigLost, review, pictureUrl, state, load, noticeRefusal, takePicture, submit })
}
