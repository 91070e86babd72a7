import { reactive, ref, watch } from 'vue'
import { usePaymentProof } from '@/biz/personal-qr/use-payment-proof'
import { showModal } from '@/kit/messages'
import { usePage } from '@/kit/pages'
import { cancelMovieOrder, getMovieOrder } from '@/tamsel/api/movie'
import { useAction } from '@/tamsel/composables/use-action'
import { useLoad } from '@/tamsel/composables/use-load'
import { usePoll } from '@/tamsel/composables/use-poll'
import { go } from '@/tamsel/router'
import { useMovieLogin } from '../navigation'
import { awaitsPayment, isPaymentSettled, isUnderWay, moviePayUrl } from '../order-state'
import { isOrderingOpen, movieFailureText, movieNoticeText, readMovieConfig } from '../sales'

const POLL_MS = 10_000

export function useMovieOrder({ id, payOrderId }: { id?: string; payOrderId?: string }) {
  const page = usePage()
  const { onVisitor } = useMovieLogin()
  /** What went wrong while the order stays on screen. */
  const error = ref('')
  const proof = usePaymentProof(() => detail.reload(), report)
  const detail = useLoad(loadMovieOrder, {
    member: true,
    onVisitor,
    onLoaded(order) {
      report('')
      void proof.read(order.payOrderId, isPaymentSettled(order) ? order.status : undefined)
    },
  })

  async function loadMovieOrder() {
    if (id) return getMovieOrder({ id })
    if (payOrderId) return getMovieOrder({ payOrderId })
    throw new Error('订单编号缺失，请从订单列表进入')
  }

  function report(text: string) {
    error.value = text
  }

  const { run: act, busy } = useAction(async (action: () => Promise<unknown>) => {
    report('')
    await action().catch(failure => report(movieFailureText(failure)))
  })

  const continueMoviePayment = () =>
    act(async () => {
      const config = await readMovieConfig()
      if (!isOrderingOpen(config)) throw new Error(movieNoticeText(config, '电影票暂未开放付款'))
      const order = await loadMovieOrder()
      if (detail.status === 'ready') detail.data = order
      const cashier = moviePayUrl(order)
      if (!cashier) throw new Error('订单状态已更新，请刷新查看')
      if (page.isTop) go(cashier)
    })

  async function cancelUnpaidMovieOrder() {
    const { confirm } = await showModal({ title: '取消订单', content: '确认取消这笔未付款的电影订单？' })
    const order = detail.data
    if (!confirm || !order) return
    await act(async () => {
      let failure: unknown
      await cancelMovieOrder(order.id).catch(error => {
        failure = error
      })
      // Without an answer it may have been carried out all the same.
      await detail.reload()
      if (failure && detail.data && awaitsPayment(detail.data)) throw failure
    })
  }

  watch(
    () => !detail.isBusy && detail.status === 'ready' && detail.message,
    failure => failure && report(failure),
  )
  usePoll(() => detail.reload(), { everyMs: POLL_MS, when: () => !!detail.data && isUnderWay(detail.data) })

  return reactive({ detail, proof, error, busy, continueMoviePayment, cancelUnpaidMovieOrder })
}
