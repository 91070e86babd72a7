import type { AiOrder } from './api'
import { holdsAny } from './words'

interface Row {
  feature: string
  model?: string[]
  type?: string[]
  prompt?: string[]
}

/** The first row wins that finds one of its words in the work's model, type or prompt. */
const WORK_FEATURES: Row[] = [
  { feature: 'womenswearVideo', model: ['qc-womenswear-i2v', 'ai女装视频', '女装'] },
  { feature: 'actionTransfer', model: ['qc-action-transfer-v9', '动作迁移', 'action-transfer'] },
  { feature: 'xhsOneclick', model: ['xhs-oneclick', '爆款图文'] },
  { feature: 'aiWatermarkRemove', model: ['ai-watermark-remove', 'aiwatermarkremove', 'ai去水印'] },
  { feature: 'watermarkRemove', model: ['watermark-remove', 'video-graphic-parse', '图文解析'] },
  { feature: 'xhsRewriteStandalone', model: ['xhs-rewrite', 'xhs-generate', '小红书链接二创', '小红书改写', '小红书'] },
  { feature: 'promptReverse', model: ['prompt-reverse', '提示词反推', '反推'] },
  { feature: 'clothingExtract', model: ['clothing-extract', '服装精准提取', '服装提取'] },
  { feature: 'outfitCompose', model: ['outfit-compose', '图生图一键换装', '一键换装'] },
  { feature: 'productDetailPage', model: ['product-detail-page', '商品详情页', '商详'] },
  { feature: 'extractText', model: ['image-to-text', '文案提取', 'ocr'] },
  { feature: 'watermarkRemove', model: ['文案'], type: ['text', '文案'] },
  { feature: 'dubbing', model: ['infinite-talk', '配音'] },
  { feature: 'digital', model: ['digital-human', '数字人'] },
  { feature: 'marketing', model: ['tvc'] },
  { feature: 'shortVideo', model: ['text-video-pro', 'sora2-pro'] },
  {
    feature: 'video',
    model: [
      'xskill-super-seed2-lite',
      'seed2 lite',
      'super seed',
      'fast vision',
      'text-video',
      'text-video-real',
      'sora',
    ],
  },
]

/** For a work that doesn't name its feature. */
const GUESSES: Row[] = [
  { feature: 'video', type: ['video', '视频'] },
  { feature: 'meme', prompt: ['表情包', '梗图'] },
]

const featureIn = (rows: Row[], work: AiOrder) =>
  rows.find(
    ({ model = [], type = [], prompt = [] }) =>
      holdsAny(work.rawModel || work.originalModel || work.model, model) ||
      holdsAny(work.displayType || work.type, type) ||
      holdsAny(work.prompt, prompt),
  )?.feature

/** The feature that makes a work like this one: a key of the catalogue, or one that only the backend knows. */
export const resolveWorkFeature = (work: AiOrder) =>
  featureIn(WORK_FEATURES, work) || work.featureKey || featureIn(GUESSES, work) || 'image'
