// Which models are offered at all, and what they cost.
import Big from 'big.js'
import { textOf } from '@/tamsel/helper/text'
import type { AiChatModel } from './records'

/** Compute per million model tokens. */
export interface ChatTokenPrice {
  input: number
  output: number
  source: 'backend' | 'backend-cost' | 'ucloud-fallback'
}

const SUPPORTED_PROVIDERS = /astraflow|ucloud|umodelverse/i
const COMPUTE_PER_COST = 5

/** Costs per million tokens, for models that the backend lists without any. */
export const FALLBACK_MODEL_TOKEN_PRICES: Readonly<Record<string, { input: number; output: number }>> = Object.freeze({
  'qwen-turbo': { input: 0.3, output: 0.6 },
  'baidu/ernie-4.5-turbo-128k': { input: 0.8, output: 0.32 },
  'doubao-seed-2-0-mini-260215': { input: 0.2, output: 2 },
  'deepseek-ai/deepseek-v3.2': { input: 2, output: 3 },
  'zai-org/glm-4.6v': { input: 1, output: 3 },
})

export const isSupportedChatProvider = ({ platform, platformName }: Partial<AiChatModel>) =>
  SUPPORTED_PROVIDERS.test(`${platform} ${platformName}`)

/** Half a price is none. */
function priceOf(source: ChatTokenPrice['source'], factor: number, given: [input: unknown, output: unknown]) {
  const [input, output] = given.map(Number).map(rate => Number.isFinite(rate) && rate > 0 && Big(rate).times(factor))
  return input && output ? { input: input.toNumber(), output: output.toNumber(), source } : null
}

/** Null for a model that nothing can be sent with. */
export function resolveChatTokenPrice(model: Partial<AiChatModel> | undefined): ChatTokenPrice | null {
  if (!model) return null
  const listed = FALLBACK_MODEL_TOKEN_PRICES[textOf(model.model).toLowerCase()]
  return (
    priceOf('backend', 1, [model.inputComputePerMillion, model.outputComputePerMillion]) ??
    priceOf('backend-cost', COMPUTE_PER_COST, [model.inputPricePerMillion, model.outputPricePerMillion]) ??
    priceOf('ucloud-fallback', COMPUTE_PER_COST, [listed?.input, listed?.output])
  )
}
