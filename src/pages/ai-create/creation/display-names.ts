// Names and descriptions are pasted from the providers' consoles, with their internal references still in them.
import { cleanModelDisplayName } from '@/biz/studio/model-name'
import { textOf } from '@/tamsel/helper/text'

const APP_WORD = /AI\s*应用[:：]?/gi
const NAME_NOISE = [APP_WORD, /webappId\s*=\s*\d+/gi]
const DESCRIPTION_NOISE = [
  APP_WORD,
  /RunningHub\s*AI\s*App\s*\d+/gi,
  /\/run\/ai-app\/\d+/gi,
  /webappId\s*=?\s*\d+/gi,
  /node(Id|Name)?\s*[:=]?[\w\u4e00-\u9fa5/、,，\s-]*/gi,
  /api[_-]?endpoint\s*[:=]?\s*\S*/gi,
  /后台配置模型/g,
]
const INTERNAL = /^\d*$|webapp|node|api[_-]?endpoint|\/run\/ai-app/i
/** What is left of a provider's app number once the provider's name has gone. */
const NUMBER_ONLY = /^(AI\s*App)?\s*\d*$/i

const scrubbed = (text: unknown, noise: RegExp[]) =>
  noise
    .reduce((rest, pattern) => rest.replace(pattern, ''), cleanModelDisplayName(text))
    .replace(/[;；]/g, ' ')
    .replace(/\s{2,}/g, ' ')
    .trim()

export function cleanedName(name: unknown, fallback: unknown) {
  const text = scrubbed(textOf(name) || fallback, NAME_NOISE)
  return NUMBER_ONLY.test(text) ? cleanModelDisplayName(fallback) : text
}

export const cleanedDescription = (description: unknown, fallback?: unknown) =>
  [description, fallback]
    .map(text => scrubbed(text, DESCRIPTION_NOISE))
    .find(text => !INTERNAL.test(text) && !NUMBER_ONLY.test(text)) ?? ''
