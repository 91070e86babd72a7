import { reactive, ref, watch } from 'vue'
import { benefitActionAllowed, newBenefitRequestId } from '@/biz/benefit/payment'
import { usePaymentProof } from '@/biz/personal-qr/use-payment-proof'
import { showModal } from '@/kit/messages'
import { onHide, onShow } from '@/kit/pages'
import * as api from '@/tamsel/api/benefit'
import { useAction } from '@/tamsel/composables/use-action'
import { useLoad } from '@/tamsel/composables/use-load'
import { useOnlyOnce } from '@/tamsel/composables/use-only-once'
import { useTimer } from '@/tamsel/composables/use-timer'
import { toast } from '@/tamsel/helper/toast'
import { type Id, quietly } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { toastBenefitError, useBenefitLogin } from '../benefit-pages'
import { benefitChallengeError, codeChannelPending } from './verification'

const TICKS_A_REFRESH = 15
const CANCEL_QUESTION = { title: '取消权益订单', content: '确认取消这笔尚未付款的订单？' }
const CHANNEL_PENDING = '验证码通道尚未就绪，暂时无法发送短信'

export type BenefitOrderPage = ReturnType<typeof useBenefitOrder>

/** One order, kept fresh while its page shows, and what can be done to it: one thing at a time, on the version seen. */
export function useBenefitOrder(query: { id?: string; payOrderId?: string }) {
  const user = useUserStore()
  const login = useBenefitLogin()
  const detail = useLoad(readOrder, {
    on: 'demand',
    member: true,
    onVisitor: login.ensureLogin,
    refusal: 'failed',
    onLoaded: take,
  })
  const proof = usePaymentProof(() => detail.reload())
  const codeSubmission = useOnlyOnce(sendCode, {
    newNumber: newBenefitRequestId,
    identify: write => write.challengeId,
    isFinal: () => true,
  })
  const { run: whileBusy, busy } = useAction((work: () => Promise<unknown>) => work())
  const clock = useTimer()
  const now = ref(Date.now())
  const code = ref('')
  let orderId: Id | undefined = query.id
  let ticks = 0

  async function readOrder() {
    if (orderId) return api.order(orderId)
    return query.payOrderId ? api.orderByPay(query.payOrderId) : undefined
  }

  function take({ id, payOrderId }: api.BenefitOrder): void {
    orderId = id
    now.value = Date.now()
    void proof.read(payOrderId)
  }

  /** A failure under an order that stays on screen has nowhere else to show. A newer load speaks for itself. */
  async function loadBenefitOrder() {
    await detail.reload()
    if (detail.data && detail.message && !detail.isBusy) toast(detail.message)
  }

  function tick() {
    now.value = Date.now()
    const isDue = ++ticks % TICKS_A_REFRESH === 0 && user.isLogin
    if (isDue && detail.data && !detail.isBusy && !busy.value) void quietly(() => detail.reload())
  }

  /** Resolves whether it was carried out. Either way the order is read again, so that the buttons follow the backend. */
  const runBenefitAction = (call: (order: api.BenefitOrder) => Promise<unknown>) =>
    whileBusy(async () => {
      if (!detail.data) return false
      try {
        await call(detail.data)
      } catch (error) {
        toastBenefitError(error)
        await detail.reload()
        return false
      }
      code.value = ''
      codeSubmission.renew()
      await loadBenefitOrder()
      return true
    })

  function sendCode(write: { orderId: Id; challengeId: Id; code: string }, requestId: string) {
    return api.submit({ ...write, requestId })
  }

  async function submitBenefitCode() {
    const [challenge, typed] = [detail.data?.challenge, code.value]
    const fault = benefitChallengeError(challenge, typed)
    if (fault) return toast(fault)
    code.value = ''
    if (challenge)
      await runBenefitAction(({ id }) => codeSubmission.send({ orderId: id, challengeId: challenge.id, code: typed }))
  }

  const ready = () => runBenefitAction(({ id, version }) => api.ready({ id, version }))

  function retryCodeChannel() {
    if (detail.data?.providerEnabled && benefitActionAllowed(detail.data, 'READY')) return ready()
    return whileBusy(async () => {
      await loadBenefitOrder()
      // A read that failed has said so, and knows nothing of the channel.
      if (detail.data && !detail.message && codeChannelPending(detail.data)) toast(CHANNEL_PENDING)
    })
  }

  async function cancel() {
    if ((await showModal(CANCEL_QUESTION)).confirm)
      await runBenefitAction(({ id, version }) => api.cancel({ id, version }))
  }

  const forgetCode = () => {
    code.value = ''
  }

  watch(() => detail.data?.challenge?.id, forgetCode)
  onShow(() => {
    clock.every(1000, tick)
    return loadBenefitOrder()
  })
  onHide(clock.stop)
  onHide(forgetCode)

  return reactive({
    login,
    detail,
    proof,
    now,
    code,
    busy,
    ready,
    cancel,
    submitBenefitCode,
    retryCodeChannel,
    resumePayment: () => runBenefitAction(({ id, version }) => api.resumePayment({ id, version })),
    resend: () =>
      runBenefitAction(({ id, version, challenge }) =>
        api.resend({ orderId: id, version, challengeId: challenge?.id }),
      ),
    refund: (reason: string) => runBenefitAction(({ id, version }) => api.refund({ orderId: id, version, reason })),
  })
}
