// The short texts that name a work: its model, kind, settings, times and number.
import { isDateText, type TimeValue, timeFormat } from '@/tamsel/helper/date'
import { textOf } from '@/tamsel/helper/text'
import type { AiOrder } from './api'
import { holdsAny } from './words'

/** The first row wins that finds a word in the whole id, or in the name that is left without its provider. */
const MODEL_LABELS: [label: string, where: 'id' | 'name', words: string[]][] = [
  ['生图/改图', 'id', ['nanobanana2', 'nano-banana2', 'nanobanna2', 'nano-banna2', 'gpt-image2']],
  ['image2', 'id', ['image2']],
  ['Seedance 2.0', 'name', ['seedance', 'ark']],
  ['Super Seed2 Lite', 'name', ['fast vision', 'seed2', 'super-seed']],
  ['AI女装带货视频', 'id', ['qc-womenswear-i2v', 'ai女装视频']],
  ['电商服装精准提取', 'id', ['clothing-extract', '服装精准提取']],
  ['Super Seed2 Lite', 'id', ['text-video', 'sora2']],
  ['AI视频模型', 'id', ['xskill', '小云雀']],
]

const CONFIG_TAG_LABELS = new Map([
  ['portrait', '竖屏'],
  ['landscape', '横屏'],
  ['portrait-hd', '竖屏高清'],
  ['landscape-hd', '横屏高清'],
  ['square', '方形'],
])

const ORDER_NO_PREFIX = 'ai_order_'

function withoutProvider(id: string) {
  const unbranded = id
    .replace(/^小云雀\s*/, '')
    .replace(/^[(（]\s*小云雀\s*[)）]/, '')
    .trim()
  return unbranded.replace(/^[\w.-]+\//, '').trim() || unbranded || id
}

export function aiModelLabel(model: unknown) {
  const id = textOf(model)
  const forms = { id, name: withoutProvider(id) }
  return MODEL_LABELS.find(([, where, words]) => holdsAny(forms[where], words))?.[0] ?? forms.name
}

export function workDisplayType({ type, model }: AiOrder) {
  if (type === 'text' || holdsAny(model, ['xhs', '文案'])) return '文案'
  if (type === 'image' || holdsAny(model, ['nano', '图片'])) return '图片'
  if (type === 'tvc' || holdsAny(model, ['tvc'])) return 'TVC'
  if (type === 'audio') return '音频'
  return holdsAny(model, ['digital', '数字人', 'infinite-talk']) ? '数字人' : '视频'
}

/** "portrait" → "竖屏", "2k" → "2K", "10s" → "10秒" */
export function configTagLabel(value: unknown) {
  const text = textOf(value)
  return CONFIG_TAG_LABELS.get(text.toLowerCase()) ?? text.replace(/^(\d+)k$/, '$1K').replace(/^(\d+)s$/i, '$1秒')
}

export function workConfigTags(order: AiOrder) {
  const { aspectRatio, resolution, videoDuration, duration, fieldValue } = order
  const settings = [aspectRatio === 'auto' ? '' : aspectRatio, resolution, videoDuration || duration, fieldValue]
  return [aiModelLabel(order.model || order.rawModel), ...settings.map(configTagLabel)].filter(Boolean)
}

/** A date text is taken at its word, whatever its zone. */
export const formatWorkTime = (value: TimeValue) =>
  (isDateText(value) ? value.replace('T', ' ').slice(0, 16) : timeFormat(value, 'yyyy-mm-dd hh:MM')) || '-'

export function workOrderNoText(order: AiOrder) {
  const number = String(order.orderNo || order.order_no || order.no || order.orderId || order.id || '')
  if (!number) return '-'
  return number.startsWith(ORDER_NO_PREFIX) ? number : ORDER_NO_PREFIX + number
}

/** The `fieldValue` of a video order. */
export const ratioFieldValue = (aspectRatio: unknown) => (aspectRatio === '16:9' ? 'landscape-hd' : 'portrait-hd')
