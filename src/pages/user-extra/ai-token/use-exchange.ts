import { computed, type Ref, ref } from 'vue'
import { AiTokenApi, TokenFlow } from '@/biz/api/chat/token'
import { persistentKey } from '@/tamsel/api/energy/helpers'
import { isOver, sendOnce } from '@/tamsel/composables/send-once'
import { useAction } from '@/tamsel/composables/use-action'
import { idsOf } from '@/tamsel/helper/list'
import { amountOf } from '@/tamsel/helper/number'
import { toast, toastSuccess } from '@/tamsel/helper/toast'
import { isSettled, isSuccess, messageOf, unwrap } from '@/tamsel/request'

export const AI_TOKEN_PRESETS = [10, 20, 50, 100]

const LATEST_CREDITS = { pageNo: 1, pageSize: 20, inorOut: TokenFlow.credited }

const credits = async () => idsOf(await unwrap(AiTokenApi.getAiTokenRecordPage(LATEST_CREDITS)))

/** Turns compute into AI Tokens. Whether the member has that much is the backend's to say. */
export function useExchange(rate: Readonly<Ref<number>>, onExchanged: () => Promise<unknown>) {
  const computeAmount = ref('50')

  /** 0 while the text is no positive number. */
  const amount = computed(() => amountOf(Number(computeAmount.value)).toNumber())
  const expectedTokens = computed(() => amountOf(amount.value).times(rate.value).toNumber())

  async function exchange() {
    const compute = amount.value
    if (!compute) return undefined
    const answer = await sendOnce({
      title: `兑换 ${compute} 算力`,
      key: { ...persistentKey(`ai-token-exchange:${compute}`), newNumber: Date.now },
      send: requestId => AiTokenApi.exchangeAiToken({ computeAmount: compute, requestId }),
      look: credits,
    })
    if (isSuccess(answer)) toastSuccess('兑换成功')
    if (isOver(answer)) {
      await onExchanged()
    } else if (answer && isSettled(answer)) {
      toast(messageOf(answer, '兑换失败'))
    } else if (answer !== undefined) {
      console.warn('兑换 AI Token 失败', answer)
      toast('兑换失败，请重试')
    }
    return answer
  }

  const { run: submitAiTokenExchange, busy: exchanging } = useAction(exchange, { isDone: isOver })

  return { computeAmount, amount, expectedTokens, exchanging, submitAiTokenExchange }
}
