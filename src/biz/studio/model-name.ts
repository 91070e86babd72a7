/*
 * Turns a raw model name into one fit for display: provider and brand words go first, then the
 * separators left at either end, and only then is the rest checked for known image models and
 * internal numbers.
 */
import { textOf } from '@/tamsel/helper/text'
import { BRAND_WORDS } from './settings'

const IMAGE_MODEL = /^(gpt[-_]?image2|nano[-_]?banana2)$/i
const PROVIDERS = ['running\\s*hub', 'fal[.-]?ai', '\\bfal\\b', 'xskill', '小云雀', 'ucloud', 'umodelverse']
/**
 * Escaped, so that a dot or bracket in a configured brand matches as itself.
 */
const BRANDS = BRAND_WORDS.map(word => word.replace(/[$()*+.?[\\\]^{|}]/g, '\\$&'))
const PROVIDER_WORDS = new RegExp([...PROVIDERS, ...BRANDS].join('|'), 'gi')
const LOOSE_ENDS = /^[\s:：/\\|._-]+|[\s:：/\\|._-]+$/g

/** A model's name without its provider; empty when only an internal number is left. */
export function cleanModelDisplayName(text: unknown) {
  const name = textOf(text).replace(PROVIDER_WORDS, '').replace(LOOSE_ENDS, '')
  if (IMAGE_MODEL.test(name)) return '生图/改图'
  return /\bsku\b|\d{12}/i.test(name) ? '' : name
}
