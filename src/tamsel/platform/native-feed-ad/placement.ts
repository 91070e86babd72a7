import { type AdPlacementQuery, type AdPosition, resolve } from '@/tamsel/api/app/ad-placement'
import { clipText } from '@/tamsel/helper/text'
import { type Answer, answerOf } from '@/tamsel/request'
import {
  buildPlacementQuery,
  countOf,
  type EnabledPlacement,
  isAdName,
  placementFields,
  readEnabledPlacement,
} from '../ad-placement'

export type FeedQuery = AdPlacementQuery & { position: AdPosition }

export interface EnabledFeedPlacement extends EnabledPlacement {
  /** Lets the host claim this placement. */
  bindingToken: string
  position: AdPosition
  sortOrder: number
  /** Above and below the ad, in px. */
  spacing: number
  styleTemplate: string
}

export type NativeFeedPlacement = (EnabledFeedPlacement | { enabled: false }) & { fallbackMode: 'HIDE' }

const POSITIONS = ['TOP', 'BOTTOM'] as const

export const positionOf = (value: unknown) => POSITIONS.find(name => name === clipText(value, 20).toUpperCase())

export function buildNativeFeedPlacementRequest(slot: { pageRoute: string; position: string }): FeedQuery | null {
  const pageRoute = slot.pageRoute.replace(/[?#].*/s, '')
  const query = buildPlacementQuery('NATIVE_FEED', { sceneCode: 'page_feed', moduleAppId: 'main', pageRoute })
  const position = positionOf(slot.position)
  return query && position ? { ...query, position, triggerCode: 'PAGE_VIEW' } : null
}

export function normalizeNativeFeedPlacement(answer: Answer, asked: string, now = Date.now()): NativeFeedPlacement {
  const fields = placementFields(answer)
  const placement = readEnabledPlacement(fields, 'NATIVE_FEED', now)
  const bindingToken = clipText(fields.bindingToken, 64)
  const position = positionOf(fields.position)
  const styleTemplate = clipText(fields.styleTemplate, 64)
  const isWellFormed = /^[\w-]{16,64}$/.test(bindingToken) && (styleTemplate === '' || isAdName(styleTemplate))
  if (!placement || !isWellFormed || !position || position !== positionOf(asked))
    return { enabled: false, fallbackMode: 'HIDE' }
  return {
    ...placement,
    bindingToken,
    position,
    sortOrder: countOf(fields.sortOrder, 10_000),
    spacing: countOf(fields.spacing, 200),
    styleTemplate,
    fallbackMode: 'HIDE',
  }
}

export const loadNativeFeedPlacement = async (query: FeedQuery) =>
  normalizeNativeFeedPlacement(await answerOf(resolve(query)), query.position)
