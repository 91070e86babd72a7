/*
 * Answers a scene code with its seeded entries, or an empty list when the code is unknown or
 * absent.
 */
import type { EntryConfig } from '@/tamsel/api/app/entry'
import entrySeeds from '../../data/entries.json' with { type: 'json' }
import { defineArea } from '../core/area'

const entriesByScene = new Map<string | undefined, EntryConfig[]>(Object.entries(entrySeeds))

export default defineArea({
  operations: { 'GET /app/entry-configs': ({ query }) => entriesByScene.get(query.sceneCode) ?? [] },
})
