import { DIALOGUE_CODE, resolveFeatureKey } from './aliases'
import { AI_CREATE_FEATURES } from './features'
import type { AiCreateFeature } from './types'

export type * from './types'
export { AI_CREATE_FEATURES, DIALOGUE_CODE, resolveFeatureKey }

const entries = new Map<string, AiCreateFeature>(Object.entries(AI_CREATE_FEATURES))

/** A name that the catalogue does not know yields the picture feature. */
export const catalogueEntry = (name: string): AiCreateFeature =>
  entries.get(resolveFeatureKey(name)) ?? AI_CREATE_FEATURES.image
