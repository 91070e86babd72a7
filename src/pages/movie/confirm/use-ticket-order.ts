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
import { ownedMovieDraft, readMovieDraft, removeMovieDraft, validateMovieSelection } from '../selection'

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
  const offer = useLoad(loadMovieConfirm, { on: 'demand', member: true, onVisitor })

  /** The order may have been made: its seats would be refused as taken, so the offer stays for the retry. */
  let isUnanswered = false

  const isOpen = computed(() => offer.data?.config.orderEnabled === true)

  async function loadMovieConfirm() {
    // Without the id, the member's own draft would look like somebody else's.
    const draft = ownedMovieDraft(readMovieDraft(), await requireMemberId())
    if (!draft) {
      removeMovieDraft()
      throw new Error('购票信息已失效，请返回重新选择座位')
    }
    if (!draft.requestId) throw new Error('没有找到已选座位，请返回重新选座')
    const selection = validateMovieSelection(draft.selection)
    const [quote, config] = await Promise.all([quoteMovieOrder(selection), readMovieConfig()])
    return { draft: { ...draft, selection }, quote, config }
  }

  async function placeOrder(held: NonNullable<typeof offer.data>) {
    const { draft, quote } = held
    if (!(await requireMovieLogin())) return false
    if (!ownedMovieDraft(draft, user.memberId)) throw new Error('账号已切换，请重新选择座位')
    held.config = await readMovieConfig()
    if (!isShowOnSale(quote.show, held.config))
      throw new Error(movieNoticeText(held.config, '当前场次已停止售票，请重新选择'))

    isUnanswered = true
    const order = await createMovieOrder({
      ...draft.selection,
      mobile: mobile.value,
      requestId: draft.requestId,
      expectedTotalFen: quote.totalFen,
    }).catch(failure => {
      isUnanswered = !wasRefused(failure)
      throw failure
    })
    // The user may have gone back and chosen other seats while the answer travelled.
    if ((readMovieDraft() || draft).requestId === draft.requestId) removeMovieDraft()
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
    isUnanswered = false
  })
  onShow(() => isSubmitting.value || isUnanswered || offer.reload({ clear: true }))

  return reactive({ offer, mobile, agreed, error, isOpen, isSubmitting, submitMovieOrder })
}
