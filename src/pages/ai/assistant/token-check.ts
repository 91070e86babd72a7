import Big from 'big.js'
import type { ChatTokenPrice } from '@/biz/api/chat'
import { AI_TOKENS_PER_COMPUTE, DEFAULT_PARAMS } from './models'

const CHARACTERS_PER_TOKEN = 3
const TEN_THOUSAND = 10_000

/** 12.6 → "13", 25000 → "2.5万", 99999 → "10万" */
export function formatTokenCount(count: number | undefined) {
  if (count === undefined || !Number.isFinite(count)) return '0'
  return count < TEN_THOUSAND ? String(Math.round(count)) : `${Big(count).div(TEN_THOUSAND).round(1)}万`
}

/** The most that a message can cost: "你好" with a reply of up to 4096 tokens, at 2 and 8 compute a million, is 33. */
export function mostAiTokensFor(text: string, maxTokens: number, price: ChatTokenPrice) {
  const input = Math.max(1, Math.ceil(text.length / CHARACTERS_PER_TOKEN))
  const output = Math.max(1, Number(maxTokens) || DEFAULT_PARAMS.maxTokens)
  const compute = Big(input).times(price.input).plus(Big(output).times(price.output)).div(1_000_000)
  return compute.times(AI_TOKENS_PER_COMPUTE).round(0, Big.roundUp).toNumber()
}
