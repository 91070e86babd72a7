/*
 * Finds the title under which a work is shown. A Chinese name on the order is taken as it stands,
 * unless it merely tells the kind of work. Otherwise the names and the prompt are joined into one
 * text and searched for the keywords of each feature, and the first row that matches gives the
 * title. Row order therefore matters: 'ai-watermark-remove' also contains 'watermark-remove', so
 * its row has to stand before the one with the shorter keyword.
 */
import type { AiOrder } from './api'
import { holdsAny } from './words'
import { workDisplayType } from './work-labels'

/** In the order in which they are tried. */
const AI_FEATURE_TITLES: [title: string, keywords: string[]][] = [
  ['AI 短剧带货', ['ai 短剧带货', '短剧带货', 'short-drama-commerce']],
  ['一句话生成爆款 AI 视频', ['xhs-oneclick', '一句话生成爆款', '爆款图文']],
  ['小红书改写', ['xhsrewritestandalone', 'xhs-rewrite', 'xhs-generate', '小红书改写', '小红书链接二创', '小红书']],
  ['AI去水印', ['aiwatermarkremove', 'ai-watermark-remove', 'ai去水印']],
  ['视频图文解析', ['watermarkremove', 'watermark-remove', 'videographicparse', 'video-graphic-parse', '图文解析']],
  ['提示词反推', ['promptreverse', 'prompt-reverse', '提示词反推', '反推']],
  ['AI换装', ['outfitcompose', 'outfit-compose', '图生图一键换装', '一键换装', '换装']],
  ['电商主图详情图', ['productdetailpage', 'product-detail-page', '商品详情页', '主图详情', '商详']],
  ['AI女装带货视频', ['womenswearvideo', 'womenswear-video', 'qc-womenswear-i2v', 'ai女装', '女装']],
  ['动作迁移', ['actiontransfer', 'action-transfer', 'qc-action-transfer-v9', '动作迁移']],
  ['照片数字人', ['photodigitalhuman', 'photo-digital-human', 'yz-photo-digital-human', '照片数字人']],
  ['真人唱歌', ['realpersonsinging', 'real-person-singing', 'yz-real-person-singing', '真人唱歌']],
  ['视频高清修复', ['videohdrepair', 'video-hd-repair', 'yz-video-hd-repair', '高清修复']],
  [
    '高质量极速视频补帧',
    ['videoframeinterpolation', 'video-frame-interpolation', 'yz-video-frame-interpolation', '视频补帧', '补帧'],
  ],
  ['图片超清放大', ['imageupscale', 'image-upscale', '超清放大', '图片放大']],
  ['电商服装精准提取', ['clothingextract', 'clothing-extract', '服装精准提取', '服装提取']],
  ['数字人视频', ['digitalhumanvideo', 'infinite-talk', 'infinite-talk2', '数字人视频']],
  ['数字人形象', ['digital-human', '数字人形象', '数字人']],
  ['图片文案提取', ['image-to-text', '图片转文案', '图片文案提取', '文案提取', 'ocr']],
  [
    '一句话创作视频',
    [
      'xskill-super-seed2-lite',
      'xskill-ark-seedance-2',
      'text-video',
      'sora2',
      'seedance',
      'seed2',
      'fast vision',
      'fast_vision',
      '一句话创作视频',
    ],
  ],
  ['营销传播', ['marketing', 'tvc']],
  ['创意工具', ['creative', 'pay-new-year', 'ai写真', '证件照', '情侣合拍']],
  ['声音克隆', ['audio', 'voice', '声音克隆']],
  ['生图/改图', ['nanobanana2', 'nano-banana2', 'nano', 'gpt-image2', 'image']],
]

/**
 * The order is the precedence: the first Chinese name among these fields is the one considered, so
 * titles come before keys and keys before models.
 */
const NAMING_FIELDS = [
  ...['featureTitle', 'featureName', 'title', 'capabilityName', 'featureKey', 'capabilityCode'],
  ...['rawModel', 'originalModel', 'model'],
]
/** These say what a work is, not what made it. */
const BARE_KINDS = ['图片', '视频', '文案', 'TVC']

/**
 * One Chinese character is enough, so a mixed name such as 'AI换装' counts.
 */
const isChinese = (name: unknown): name is string => typeof name === 'string' && /[\u4e00-\u9fa5]/.test(name)

export function aiFeatureTitle(order: AiOrder) {
  const names = NAMING_FIELDS.map(field => order[field])
  const given = names.find(isChinese)
  // With `featureTitle` '视频' and `featureKey` '数字人视频', the first is a bare kind and is not
  // returned. Both then go into the clues, where the keyword '数字人视频' decides.
  if (given && !BARE_KINDS.includes(given)) return given
  const clues = [...names, order.prompt].filter(Boolean).join(' ')
  const known = AI_FEATURE_TITLES.find(([, keywords]) => holdsAny(clues, keywords))
  // When no keyword matches, a text work gets a fixed title and others get the name of their kind.
  return known?.[0] ?? (order.type === 'text' ? '文案创作' : workDisplayType(order))
}
