import { computed, type Ref, ref } from 'vue'
import { AiTokenApi } from '@/biz/api/chat/token'
import { useAction } from '@/tamsel/composables/use-action'
import { eachOf, useOnlyOnce } from '@/tamsel/composables/use-only-once'
import { amountOf } from '@/tamsel/helper/number'
import { toast, toastSuccess } from '@/tamsel/helper/toast'
import { type Answer, answerOf, isSuccess, messageOf } from '@/tamsel/request'

export const AI_TOKEN_PRESETS = [10, 20, 50, 100]

/** A gateway's answer has no code, and says no more about the exchange than none at all. */
const isFromBackend = (answer: Answer) => answer !== false && answer.code !== undefined

const send = (computeAmount: number, requestId: number) =>
  answerOf(AiTokenApi.exchangeAiToken({ computeAmount, requestId }))

/** Turns compute into AI Tokens. Whether the member has that much is the backend's to say. */
export function useExchange(rate: Readonly<Ref<number>>, onExchanged: () => Promise<unknown>) {
  const computeAmount = ref('50')
  const exchangeOf = eachOf((_amount: number) => useOnlyOnce(send, { newNumber: Date.now, isFinal: isFromBackend }))

  /** 0 while the text is no positive number. */
  const amount = computed(() => amountOf(Number(computeAmount.value)).toNumber())
  const expectedTokens = computed(() => amount.value * rate.value)

  const { run: submitAiTokenExchange, busy: exchanging } = useAction(async () => {
    if (!amount.value) return
    const answer = await exchangeOf(amount.value).send(amount.value)
    if (!isFromBackend(answer)) {
      console.warn('兑换 AI Token 失败', answer)
      return toast('兑换失败，请重试')
    }
    if (!isSuccess(answer)) return toast(messageOf(answer, '兑换失败'))
    toastSuccess('兑换成功')
    await onExchanged()
  })

  return { computeAmount, amount, expectedTokens, exchanging, submitAiTokenExchange }
}
