// Which chat models are offered, in what order, and how each is named and priced.

import { type AiChatModel, isSupportedChatProvider, resolveChatTokenPrice } from '@/biz/api/chat'
import { cleanModelDisplayName } from '@/biz/studio/model-name'
import { formatPriceText } from '@/biz/studio/price'
import { aiModelLabel } from '@/biz/studio/work-labels'
import { unique } from '@/tamsel/helper/list'
import { firstPresent, textOf } from '@/tamsel/helper/text'

export interface ChatVendorGroup {
  /** The vendor's key. */
  platform: string
  platformName: string
  models: AiChatModel[]
}

export interface ChatParams {
  temperature: number
  maxTokens: number
  useContext: boolean
  useSearch: boolean
}

export const DEFAULT_PARAMS: ChatParams = { temperature: 0.7, maxTokens: 4096, useContext: true, useSearch: false }
export const AI_TOKENS_PER_COMPUTE = 1000

const CONTEXT_MESSAGES = 10
const USUAL_IMAGE_LIMIT = 4

const VENDOR_LABELS = new Map(
  Object.entries({
    'zai-org': '智谱 GLM',
    baidu: '百度文心',
    doubao: '豆包',
    bytedance: '豆包',
    'deepseek-ai': 'DeepSeek',
    deepseek: 'DeepSeek',
    xskill: 'AI模型',
    st: 'AI模型',
    qwen: 'Qwen',
    moonshotai: 'Moonshot',
    moonshot: 'Moonshot',
    baichuan: '百川',
    minimax: 'MiniMax',
    stepfun: '阶跃星辰',
    hunyuan: '腾讯混元',
    internlm: '书生',
    meta: 'Meta',
    openai: 'OpenAI',
    anthropic: 'Anthropic',
    google: 'Google',
  }),
)

const isPositive = (value: unknown) => Number.isFinite(Number(value)) && Number(value) > 0

export const isRecommendedModel = ({ recommended }: AiChatModel) => recommended === true || recommended === 1

export const offeredModels = (models: AiChatModel[]) =>
  models
    .filter(isSupportedChatProvider)
    .sort(
      (a, b) =>
        Number(isRecommendedModel(b)) - Number(isRecommendedModel(a)) || Number(b.sort ?? 0) - Number(a.sort ?? 0),
    )

/** "zai-org/glm-4.6v" → "zai-org", "qwen-turbo" → "qwen" */
export function chatVendorKey({ model, name }: AiChatModel) {
  const id = textOf(model || name)
  return id.split(id.includes('/') ? '/' : /[-_\s]/)[0]?.toLowerCase() || 'other'
}

/** "foo-bar" → "Foo Bar" */
const titleCase = (key: string) =>
  key.replace(/^[a-z]/, first => first.toUpperCase()).replace(/-([a-z])/g, (_, next) => ` ${next.toUpperCase()}`)

const labelOfVendor = (key: string) => VENDOR_LABELS.get(key) ?? titleCase(key)

/** @public */
export const chatVendorLabel = (model: AiChatModel) => labelOfVendor(chatVendorKey(model))

export const vendorGroups = (models: AiChatModel[]) =>
  unique(models.map(chatVendorKey)).map(
    (platform): ChatVendorGroup => ({
      platform,
      platformName: labelOfVendor(platform),
      models: models.filter(model => chatVendorKey(model) === platform),
    }),
  )

export function chatModelDisplayName(model: AiChatModel) {
  const { displayName, display_name, name, capabilityName, capability_name } = model
  const given = textOf(firstPresent(displayName, display_name, name, capabilityName, capability_name))
  return given ? cleanModelDisplayName(given) || given : aiModelLabel(model.model || model.modelType || model.id)
}

/** The provider's own name for the model, where that says something new. */
export function chatModelIdText(model: AiChatModel) {
  const label = aiModelLabel(model.model || model.modelType)
  return label === chatModelDisplayName(model) ? '' : label
}

function aiTokensPerMillion(model: AiChatModel) {
  const { inputAiTokenPerMillion: input, outputAiTokenPerMillion: output } = model
  if (isPositive(input) && isPositive(output)) return { input: Number(input), output: Number(output) }
  const price = resolveChatTokenPrice(model)
  return price && { input: price.input * AI_TOKENS_PER_COMPUTE, output: price.output * AI_TOKENS_PER_COMPUTE }
}

export function chatModelPriceText(model: AiChatModel) {
  const price = aiTokensPerMillion(model)
  if (!price) return { input: '待配置', output: '待配置', desc: '暂不可发送' }
  const desc = 'AI Token/百万 Token · 按实际用量结算'
  return { input: formatPriceText(price.input), output: formatPriceText(price.output), desc }
}

/** How many pictures one message may carry. */
export function chatAttachmentLimit(model: AiChatModel | undefined) {
  if (!model || !['true', '1'].includes(String(model.supportImageAttachment))) return 0
  return isPositive(model.maxImageAttachments) ? Number(model.maxImageAttachments) : USUAL_IMAGE_LIMIT
}

export function imageUploadHint(model: AiChatModel | undefined) {
  if (!model) return '请先选择聊天模型'
  return chatAttachmentLimit(model) > 0 ? '当前模型支持图片聊天' : '当前模型未开启图片上传'
}

/** What a new conversation is created with. */
export const initialSettings = ({ temperature, maxTokens, useContext }: ChatParams) => ({
  temperature: Number(temperature),
  maxTokens: Number(maxTokens),
  maxContexts: useContext ? CONTEXT_MESSAGES : 0,
})

/** What an existing one is updated with: there, 0 stands for the default. */
export const updatedSettings = (params: ChatParams) => ({
  ...initialSettings(params),
  temperature: Number(params.temperature) || DEFAULT_PARAMS.temperature,
  maxTokens: Number(params.maxTokens) || DEFAULT_PARAMS.maxTokens,
})
