// A capability as the tool pages show it.
import { itemsOf } from '@/tamsel/helper/list'
import { fieldsOf } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { type AiCapability, ThirdPartyApi } from './api'
import { withGivenQuery } from './api/client'
import { capabilityCodeOf } from './capability-kind'
import { DIALOGUE_CODE } from './catalogue'
import { CREATION_PAGE } from './regenerate'
import { inputConfigOf, isCaseEnabled, showcaseCreateUrl } from './showcase'
import { bySort } from './zones'

export type AiToolCard = ReturnType<typeof normalizeCapability>

/**
 * Gives the cover of the first usable case in written order; `sort` plays no part here. A case
 * without a video, template id or prompt can't lend its cover, and without a cover the result is
 * empty.
 */
function sampleCoverOf(config: Record<string, unknown>) {
  const cases = config.showcaseItems || fieldsOf(config.showcase || config.digitalHumanShowcase).cases
  const covers = itemsOf(cases)
    .map(fieldsOf)
    .filter(entry => isCaseEnabled(entry) && entry.templateId && entry.prompt && entry.videoUrl)
    .map(entry => entry.coverUrl || entry.posterUrl)
  return textOf(covers.find(Boolean))
}

/**
 * The capability is spread first, so the cleaned fields replace its raw ones. The configuration's
 * `homeTitle`, icon and route win over the capability's, but its `title` and `description` are
 * used just when the capability has no name or subtitle. `clickable` has to be exactly true; 1 or
 * 'true' leaves the card unavailable.
 */
export function normalizeCapability(capability: AiCapability) {
  const config = inputConfigOf(capability)
  const code = capabilityCodeOf(capability)
  const sampleCover = sampleCoverOf(config)
  return {
    ...capability,
    code,
    feature: capability.featureKey || code,
    name: textOf(config.homeTitle || capability.name || config.title),
    description: textOf(capability.subtitle || config.description),
    sampleCover,
    sampleRoute: sampleCover && code === DIALOGUE_CODE ? showcaseCreateUrl(code) : '',
    icon: textOf(config.toolIcon || capability.icon),
    category: typeof config.category === 'string' ? config.category : '',
    clickable: config.clickable === true,
    route: textOf(config.route || capability.route),
    unavailableMessage: textOf(config.unavailableMessage) || '该能力暂不可用',
  }
}

/**
 * Relies on `normalizeCapability` having turned a missing name into an empty text.
 */
export const isListable = ({ name, code }: AiToolCard) => name !== '' && code !== ''

/** Those that can be used come first. */
export const toolCardsOf = (capabilities: AiCapability[]) =>
  capabilities
    .map(normalizeCapability)
    .filter(isListable)
    .sort((one, other) => Number(other.clickable) - Number(one.clickable) || bySort(one, other))

/**
 * `feature` may be the code standing in for a missing `featureKey`, so the key is also passed as
 * it was given.
 */
export const capabilityCreateUrl = ({ feature, featureKey, code }: AiToolCard) =>
  withGivenQuery(CREATION_PAGE, { feature, remoteFeatureKey: featureKey, capabilityCode: code })

export async function fetchCapabilities() {
  const answer = await ThirdPartyApi.getCapabilityList()
  // An answer that isn't a list is an error, so that a failed load doesn't look like an empty
  // catalogue.
  if (!Array.isArray(answer)) throw new Error('能力列表返回异常')
  return answer.filter(Boolean)
}
