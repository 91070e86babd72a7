// The digital-human column, which the operator writes by hand into a capability's input configuration.

import { parseJsonObject } from '@/tamsel/helper/json'
import { itemsOf } from '@/tamsel/helper/list'
import { withQuery } from '@/tamsel/helper/query'
import { fieldsOf } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { staticUrl } from '@/tamsel/router/url'
import type { AiCapability } from './api'
import { DIALOGUE_CODE } from './catalogue'
import { CREATION_PAGE } from './regenerate'
import { firstText } from './words'
import { toFiniteOrNull } from './work-amount'

type Fields = Record<string, unknown>

/**
 * Blank tags are dropped before the cut, so they don't use up one of the four places.
 */
const showcaseTags = (tags: unknown) => itemsOf(tags).map(textOf).filter(Boolean).slice(0, 4)

export const inputConfigOf = (capability: AiCapability) =>
  parseJsonObject(capability.inputConfig || capability.input_config)

/**
 * A case is on unless it is switched off: a missing `enabled` counts as on. The showcase itself
 * works the other way round and has to be switched on.
 */
export const isCaseEnabled = ({ enabled }: Fields) => enabled !== false && enabled !== 0 && enabled !== 'false'

export const showcaseCreateUrl = (capabilityCode?: string) =>
  withQuery(CREATION_PAGE, { feature: 'digitalHumanVideo', capabilityCode: capabilityCode || DIALOGUE_CODE })

/**
 * `position` is the place in the written list, counted before disabled cases are left out. It
 * numbers a missing title, so the entry at 2 becomes "案例 3", and stands in for a missing `sort`.
 * Sorts of none, none and 0 therefore read 0, 1 and 0, which puts the third case second. A layout
 * of "video-left" is read as "left"; an unknown one stays undefined until `readCases` assigns a
 * side by the sorted place.
 */
function readCase(entry: Fields, position: number, defaults: Fields) {
  const inputs = parseJsonObject(entry.presetInputs || entry.inputs)
  // The entry's own prompt wins and is written back into `presetInputs`, so the two can't differ.
  const prompt = firstText(entry.prompt, inputs.prompt)
  return {
    templateId: firstText(entry.templateId, entry.id),
    title: firstText(entry.title) || `案例 ${position + 1}`,
    subtitle: firstText(entry.subtitle),
    prompt,
    videoUrl: firstText(entry.videoUrl),
    coverUrl: firstText(entry.coverUrl, entry.posterUrl),
    capabilityCode: firstText(entry.capabilityCode, defaults.capabilityCode),
    routeId: Number(entry.routeId || defaults.routeId) || undefined,
    createRoute: firstText(entry.createRoute, defaults.createRoute),
    presetInputs: { ...inputs, prompt },
    layout: /^(?:video-)?(left|right)$/.exec(textOf(entry.layout))?.[1],
    tags: showcaseTags(entry.tags),
    ctaText: firstText(entry.ctaText, defaults.ctaText, '做同款'),
    clickable: entry.clickable === true,
    unavailableMessage: firstText(entry.unavailableMessage, 'Mirrit正在准备这个案例，敬请期待'),
    sort: toFiniteOrNull(entry.sort) ?? position,
  }
}

type ShowcaseCase = ReturnType<typeof readCase>

/** Cases without a layout of their own stand left and right in turn. */
const readCases = (entries: unknown, defaults: Fields): ShowcaseCase[] =>
  itemsOf(entries)
    .map(fieldsOf)
    .flatMap((entry, position) => (isCaseEnabled(entry) ? [readCase(entry, position, defaults)] : []))
    .filter(({ templateId, prompt }) => templateId && prompt)
    .sort((one, other) => one.sort - other.sort)
    .map((entry, at) => ({ ...entry, layout: entry.layout ?? (at % 2 === 0 ? 'left' : 'right') }))

/**
 * Most texts are looked up on the showcase first and in its `hero` record second. The `home` texts
 * come last because they fall back on the results of that lookup.
 */
function readShowcase(showcase: Fields, items: unknown, capability: AiCapability) {
  const hero = parseJsonObject(showcase.hero)
  const home = parseJsonObject(showcase.home)
  const capabilityCode = firstText(showcase.capabilityCode, capability.code, capability.capabilityCode)
  const createRoute = firstText(showcase.createRoute, '/pages/digital-human-video/index')
  // A list in `items` replaces the showcase's own cases even when it is empty. The showcase also
  // serves as the defaults of its cases, so its `routeId` and `ctaText` reach those without their
  // own; the resolved code and route are spread last to override its raw values.
  const cases = readCases(Array.isArray(items) ? items : showcase.cases, { ...showcase, capabilityCode, createRoute })
  const title = firstText(showcase.title, hero.title)
  const subtitle = firstText(showcase.subtitle, hero.subtitle)
  const badge = firstText(showcase.badge, hero.badge)
  // The cases have to be read before this, since the cover of the first one, after sorting, is the
  // last resort.
  const posterUrl = firstText(showcase.posterUrl, hero.posterUrl, hero.coverUrl, cases[0]?.coverUrl)
  return {
    enabled: true as const,
    code: firstText(showcase.code, 'digital-human'),
    ...{ capabilityCode, createRoute, title, subtitle, badge, posterUrl, cases },
    videoUrl: firstText(showcase.videoUrl, hero.videoUrl),
    tags: showcaseTags(showcase.tags || hero.tags),
    ctaText: firstText(showcase.ctaText, hero.ctaText, '立即做同款'),
    home: {
      title: firstText(home.title, showcase.homeTitle, title),
      subtitle: firstText(home.subtitle, showcase.homeSubtitle, subtitle),
      badge: firstText(home.badge, badge),
      coverUrl: firstText(home.coverUrl, posterUrl),
      ctaText: firstText(home.ctaText, home.actionText, '查看案例'),
    },
  }
}

export type DigitalHumanShowcase = ReturnType<typeof readShowcase>

/**
 * Either result has the same basic fields, so callers can read `title` or `cases` without a check;
 * `enabled` tells the two types apart. The string '1' doesn't switch a showcase on, unlike the
 * number.
 */
export function parseDigitalHumanShowcase(capability: AiCapability) {
  const config = inputConfigOf(capability)
  const showcase = parseJsonObject(config.showcase || config.digitalHumanShowcase)
  return showcase.enabled === true || showcase.enabled === 1 || showcase.enabled === 'true'
    ? readShowcase(showcase, config.showcaseItems, capability)
    : { enabled: false as const, title: '', subtitle: '', badge: '', posterUrl: '', home: {}, cases: [] }
}

/**
 * Has no cases or `home` record, so its home cover comes from `posterUrl`. Without that poster
 * `pickDigitalHumanShowcase` would pass it over.
 */
const BUILTIN_DIALOGUE_SHOWCASE: AiCapability = {
  code: DIALOGUE_CODE,
  inputConfig: {
    showcase: {
      enabled: true,
      title: '数字人专栏',
      subtitle: '双人对谈，直出自然口型访谈视频',
      badge: 'AI数字人',
      posterUrl: staticUrl('/static/digital-human-showcase/images/dialogue-hero-v1.jpg'),
    },
  },
}

/** The first showcase that is switched on and has a cover. */
export function pickDigitalHumanShowcase(capabilities: AiCapability[], { localFallback = false } = {}) {
  // The built-in entry goes last, so it is chosen just when no given capability qualifies.
  for (const capability of localFallback ? [...capabilities, BUILTIN_DIALOGUE_SHOWCASE] : capabilities) {
    const showcase = parseDigitalHumanShowcase(capability)
    // `home.coverUrl` is the end of a chain: the home cover, the showcase's poster, the hero's
    // poster or cover, then the first case's cover. The capability is returned too, because the
    // showcase holds just its code.
    if (showcase.enabled && showcase.home.coverUrl) return { showcase, capability }
  }
  return null
}
