import { computed, reactive, ref } from 'vue'
import { onShow } from '@/kit/pages'
import { createMovieOrder, type MovieOrder, quoteMovieOrder } from '@/tamsel/api/movie'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useAction } from '@/tamsel/composables/use-action'
import { useExit } from '@/tamsel/composables/use-exit'
import { useLoad } from '@/tamsel/composables/use-load'
import { Refusal } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { useMovieLogin } from '../navigation'
import { moviePayUrl } from '../order-state'
import { isShowOnSale, movieFailureText, movieNoticeText, readMovieConfig } from '../sales'
import {
  ownedMovieDraft,
  readMovieDraft,
  removeMovieDraft,
  SEATS_ORDERED,
  updateMovieDraft,
  validateMovieSelection,
} from '../selection'

/** The cinemas' system takes any second digit. */
const TICKET_MOBILE = /^1\d{10}$/

function pageAfter(order: MovieOrder) {
  const cashier = moviePayUrl(order)
  return cashier ? { path: cashier } : { path: '/pages/movie/order-detail', params: { id: order.id } }
}

const wasRefused = (failure: unknown) => failure instanceof Error && failure.cause instanceof Refusal

export function useTicketOrder() {
  const user = useUserStore()
  const exit = useExit()
  const { onVisitor, requireMovieLogin, requireMemberId } = useMovieLogin()
  /** Absent until the member changes it: the empty text is a number that they have cleared. */
  const typedMobile = ref<string>()
  const mobile = computed({
    get: () => typedMobile.value ?? user.userInfo.mobile ?? '',
    set: typed => (typedMobile.value = typed),
  })
  const agreed = ref(false)
  const error = ref('')
  const offer = useLoad(loadMovieConfirm, {
    on: 'demand',
    member: true,
    onVisitor,
    onLoaded({ draft }) {
      typedMobile.value = draft.orderedFor ?? typedMobile.value
    },
  })

  const isOpen = computed(() => offer.data?.config.orderEnabled === true)
  const isUnanswered = computed(() => !!offer.data?.draft.orderedFor)

  async function loadMovieConfirm() {
    // Without the id, the member's own draft would look like somebody else's.
    const draft = ownedMovieDraft(readMovieDraft(), await requireMemberId())
    if (!draft) {
      removeMovieDraft()
      throw new Error('购票信息已失效，请返回重新选择座位')
    }
    if (!draft.requestId) throw new Error('没有找到已选座位，请返回重新选座')
    const selection = validateMovieSelection(draft.selection)
    // The seats of an order that may have been made would be refused as taken.
    const quoting = draft.orderedFor ? draft.quote : quoteMovieOrder(selection)
    const [quote, config] = await Promise.all([quoting, readMovieConfig()])
    return { draft: { ...draft, selection }, quote, config }
  }

  async function placeOrder(held: NonNullable<typeof offer.data>) {
    const { draft, quote } = held
    const isRetry = !!draft.orderedFor
    if (!(await requireMovieLogin())) return false
    if (!ownedMovieDraft(draft, user.memberId)) throw new Error('账号已切换，请重新选择座位')
    held.config = await readMovieConfig()
    if (!isRetry && !isShowOnSale(quote.show, held.config))
      throw new Error(movieNoticeText(held.config, '当前场次已停止售票，请重新选择'))

    const { selection, requestId } = draft
    const sent = { ...draft, quote, orderedFor: mobile.value }
    updateMovieDraft(draft, sent)
    const order = await createMovieOrder({
      ...selection,
      mobile: sent.orderedFor,
      requestId,
      expectedTotalFen: quote.totalFen,
    }).catch(failure => {
      if (wasRefused(failure)) held.draft = { ...draft, orderedFor: undefined }
      // A session that has ended orders nothing.
      else if (user.isLogin) held.draft = sent
      updateMovieDraft(draft, held.draft)
      throw failure
    })
    updateMovieDraft(draft, undefined)
    SEATS_ORDERED.emit(selection)
    exit.leave(pageAfter(order))
    return true
  }

  const { run: submitMovieOrder, busy: isSubmitting } = useAction(
    async () => {
      if (!offer.data || !agreed.value || !isOpen.value) return false
      error.value = TICKET_MOBILE.test(mobile.value) ? '' : '请输入正确的11位手机号'
      if (error.value) return false
      return placeOrder(offer.data).catch(failure => {
        error.value = movieFailureText(failure)
        return false
      })
    },
    { isFinal: isPlaced => isPlaced },
  )

  onSignOut(() => {
    typedMobile.value = undefined
    agreed.value = false
  })
  onShow(() => isSubmitting.value || offer.reload({ clear: true }))

  return reactive({ offer, mobile, agreed, error, isOpen, isUnanswered, isSubmitting, submitMovieOrder })
}
