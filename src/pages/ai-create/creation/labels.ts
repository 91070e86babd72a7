import { holdsAny } from '@/biz/studio/words'
import { cleanedName } from './display-names'
import { isOneclickNote } from './feature-config'
import type { CreationRules } from './rules'

const FEATURE_KINDS = {
  video: { label: '视频创作', icon: 'videocam', colour: '#7c6ff2' },
  text: { label: '内容处理', icon: 'compose', colour: '#f28b5b' },
  commerce: { label: '电商创作', icon: 'cart', colour: '#22a67a' },
  digital: { label: '数字人创作', icon: 'person', colour: '#f28b5b' },
  audio: { label: 'AI配音', icon: 'sound', colour: '#22a67a' },
  image: { label: '图片创作', icon: 'images', colour: '#4c6fff' },
}

function featureKind({ config: { key, method, resultType }, hasField }: CreationRules): keyof typeof FEATURE_KINDS {
  const type = resultType.toLowerCase()
  if (holdsAny(key, ['digital']) || holdsAny(method, ['digitalhuman'])) return 'digital'
  if (type === 'video' || hasField('videoFile') || hasField('duration')) return 'video'
  if (type === 'audio' || key.toLowerCase() === 'audio' || hasField('voiceId')) return 'audio'
  if (type === 'text' || holdsAny(method, ['rewrite', 'text', 'reverse', 'watermarkremove'])) return 'text'
  return holdsAny(key, ['outfit', 'cloth', 'product', 'xhs', 'marketing']) ? 'commerce' : 'image'
}

function pageTitle({ config, isVariantEntry, selectedVariant }: CreationRules) {
  if (isOneclickNote(config)) return 'AI爆款图文'
  return (isVariantEntry && selectedVariant?.label) || cleanedName(config.title, 'AI创作')
}

function featureNotice(rules: CreationRules) {
  const { config, selectedModel, availableModels } = rules
  if (rules.isDialogueFeature) return '上传1–3组图片和对应音频，按顺序生成数字人视频'
  if (rules.isVariantEntry && rules.selectedVariant?.desc) return rules.selectedVariant.desc
  return availableModels.length > 1 ? selectedModel?.desc || config.subtitle : config.subtitle || selectedModel?.desc
}

export function creationLabels(rules: CreationRules) {
  const { config, selectedVariant: variant } = rules
  const title = pageTitle(rules)
  const hint = variant?.defaultPrompt || config.defaultPrompt || variant?.placeholder || config.placeholder
  return {
    title,
    kind: FEATURE_KINDS[featureKind(rules)],
    notice: featureNotice(rules) || '按要求上传素材并完成设置，AI 将为你生成作品',
    model: (rules.availableModels.length > 1 && rules.selectedModel?.name) || title,
    prompt: rules.isNoteLinkMode ? '小红书链接' : config.promptLabel || '提示词',
    placeholder: hint || '请输入提示词，或从下方提示词库选择',
    action: (rules.hasField('variant') && variant?.actionText) || config.actionText || '立即生成',
  }
}
