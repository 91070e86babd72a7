import { fieldsOf } from '@/tamsel/helper/record'
import { onlyText } from '@/tamsel/helper/text'
import type { Id } from '@/tamsel/request'

export interface HelpItem {
  id: Id
  categoryName: string
  title: string
  /** Plain texts, never empty. They may hold a "<", so they must not be drawn as HTML. */
  steps: string[]
  tip: string
}

const HIDDEN_ELEMENT = /<(script|style)\b[^>]*>.*?<\/\1\s*>/gis
const LINE_END = /<br\s*\/?\s*>|<\/(?:p|li|div|h[1-6])\s*>/gi
const TAG = /<[^>]*>/g
const LIST_MARKER = /^\s*(?:\d+[.、]|[-•])/

/** In this order, so what an editor has escaped twice comes out right as well. */
const REFERENCES = [
  [/&nbsp;|&#160;/gi, ' '],
  [/&amp;/gi, '&'],
  [/&lt;/gi, '<'],
  [/&gt;/gi, '>'],
  [/&quot;/gi, '"'],
  [/&#39;|&apos;/gi, "'"],
] as const

/** "<p>1. 打开</p><p>2、核验</p>" → ["打开", "核验"] */
function linesOf(html: string) {
  const escaped = html.replace(HIDDEN_ELEMENT, '').replace(LINE_END, '\n').replace(TAG, '')
  return REFERENCES.reduce((text, [reference, character]) => text.replace(reference, character), escaped)
    .split('\n')
    .map(line => line.replace(LIST_MARKER, '').trim())
    .filter(Boolean)
}

function toHelpItem(article: unknown, categoryName: string): HelpItem {
  const { id, title, content, introduction } = fieldsOf(article)
  const tip = onlyText(introduction)
  const lines = linesOf(onlyText(content))
  return { id: id as Id, categoryName, title: onlyText(title), steps: lines.length > 0 || !tip ? lines : [tip], tip }
}

/** The articles of all categories as one list, without those that ask or answer nothing. */
export function toHelpItems(categories: unknown) {
  if (!Array.isArray(categories)) return []
  return categories
    .map(fieldsOf)
    .flatMap(({ name, child }) =>
      Array.isArray(child) ? child.map(article => toHelpItem(article, onlyText(name))) : [],
    )
    .filter(({ title, steps }) => title && steps.length > 0)
}
