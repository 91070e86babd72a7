import { clockOn } from './clock'
import type { World } from './world'

interface RelativeTime {
  days?: number
  hours?: number
  minutes?: number
  /** "09:30": that clock time on the day reached by `days`. */
  at?: string
}

const TIME_FIELDS = ['days', 'hours', 'minutes', 'at']

function isRelativeTime(value: object): value is RelativeTime {
  const fields = Object.keys(value)
  return !Array.isArray(value) && fields.length > 0 && fields.every(field => TIME_FIELDS.includes(field))
}

function resolveTime({ days = 0, hours = 0, minutes = 0, at }: RelativeTime, now: number) {
  const time = now + ((days * 24 + hours) * 60 + minutes) * 60_000
  return at ? clockOn(time, at) : time
}

function resolve(value: unknown, now: number): unknown {
  if (typeof value !== 'object' || value === null) return value
  if (isRelativeTime(value)) return resolveTime(value, now)
  if (Array.isArray(value)) return value.map(item => resolve(item, now))
  return Object.fromEntries(Object.entries(value).map(([field, item]) => [field, resolve(item, now)]))
}

/** A world's own copy of seed data, with every relative time (`{ "days": -3 }`) turned into milliseconds. */
export const seeded = <Records>(world: World, data: unknown) => resolve(data, world.createdAt) as Records
