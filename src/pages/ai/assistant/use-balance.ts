import { AiTokenApi, resolveChatTokenPrice, unwrapChatResponse } from '@/biz/api/chat'
import { toFiniteOrNull } from '@/biz/studio/work-amount'
import { showModal } from '@/kit/messages'
import { usePage } from '@/kit/pages'
import { useLoad } from '@/tamsel/composables/use-load'
import { useVisit } from '@/tamsel/composables/use-visit'
import { toast } from '@/tamsel/helper/toast'
import { openPage } from '@/tamsel/router'
import { formatTokenCount, mostAiTokensFor } from './token-check'
import type { ModelChoice } from './use-model-choice'

export const openWallet = () => openPage('/pages/user-extra/ai-token')

async function readBalance() {
  try {
    const balance = toFiniteOrNull((await unwrapChatResponse(AiTokenApi.getAiTokenSummary()))?.tokenBalance)
    if (balance === null) throw new Error('The answer has no balance')
    return balance
  } catch (error) {
    console.warn('获取 AI Token 余额失败', error)
    throw error
  }
}

async function offerExchange(available: number, needed: number) {
  const { confirm } = await showModal({
    title: 'AI Token 余额不足',
    content: `当前可用 ${formatTokenCount(available)} AI Token，本次最多需要 ${formatTokenCount(needed)} AI Token。`,
    confirmText: '去兑换',
  })
  if (confirm) void openWallet()
}

/** The member's AI Tokens: the last figure that could be read, if any. */
export function useBalance(choice: ModelChoice) {
  const page = usePage()
  const visit = useVisit(() => {})
  const balance = useLoad(readBalance, { on: 'demand', member: true, refusal: 'failed', onVisitor() {} })

  /**
   * Whether the balance covers the most that this text can cost. One that is known to do so is not read again: a message
   * would wait for that, and be lost with a page that is left meanwhile. The user is told when it doesn't.
   */
  async function checkAiTokenBalance(text: string) {
    const price = resolveChatTokenPrice(choice.selected)
    if (!price) {
      toast('当前模型未配置 Token 价格')
      return false
    }
    const needed = mostAiTokensFor(text, choice.params.maxTokens, price)
    const isCovered = () => balance.data !== undefined && balance.data >= needed
    const isHere = visit()
    // The member may have bought tokens a moment ago.
    if (!isCovered()) await balance.reload()
    // The next member's tokens are not for this message.
    if (!isHere()) return false
    if (isCovered()) return true
    if (!page.isShown) return false
    if (balance.data === undefined) toast('AI Token 余额读取失败，请重试')
    else void offerExchange(balance.data, needed)
    return false
  }

  return { balance, checkAiTokenBalance }
}
