import { safeDecodeURIComponent } from '@/kit/pages'
import { textOf } from '@/tamsel/helper/text'

const RICHTEXT_TITLES = new Map([
  ['user-agreement', '用户协议'],
  ['privacy-policy', '隐私政策'],
  ['about-us', '关于我们'],
])

const normalizeRichtextKey = (value: unknown) =>
  safeDecodeURIComponent(textOf(value))
    .replace(/[《》]/g, '')
    .trim()

/** A known `type` wins over the title. "隐私协议" is what older links call the privacy policy. */
export function resolveRichtextTitle(title: unknown, type: unknown) {
  const named = RICHTEXT_TITLES.get(normalizeRichtextKey(type).toLowerCase()) ?? normalizeRichtextKey(title)
  return named === '隐私协议' ? '隐私政策' : named
}
