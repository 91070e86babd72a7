import type { PlatformName } from '@/tamsel/platform/name'
import { recall } from './memory'
import { playedPlatform } from './platform'
import { answerLater } from './script'

/** How an event reached the host: by the event sender, or through `invoke` of the Android bridge. */
type Channel = 'event' | 'bridge'
type Handler = (payload: never, channel: Channel) => object

const handlers = new Map<string, Handler>()
const lastEvents = new Map<string, { payload: object; reply(answer: unknown): void }>()
const listeners = new EventTarget()

/**
 * Puts one of the host's objects on `window`, for as long as the phone plays a platform (and system) that has it.
 * Tests leave out those named in "missing".
 */
export function provideHostObject<Shape>(
  name: string,
  object: Shape,
  platforms: PlatformName[] = ['App'],
  os?: string,
) {
  const isThere = () =>
    platforms.includes(playedPlatform()) &&
    (!os || os === recall('os', 'android')) &&
    !recall<string[]>('missing', []).includes(name)
  Object.defineProperty(window, name, { configurable: true, get: () => (isThere() ? object : undefined) })
}

/** Says how the host usually answers its named events. */
export function handleEvents(table: Record<string, Handler>) {
  for (const [name, handler] of Object.entries(table)) handlers.set(name, handler)
}

export function usualAnswer(name: string, payload: object, channel: Channel = 'event') {
  return (
    handlers.get(name)?.(payload as never, channel) ?? { ok: false, code: 'UNKNOWN_EVENT', message: `未知事件 ${name}` }
  )
}

export function sendEvent(name: string, payload: object, reply: (answer: unknown) => void) {
  // Only JSON crosses into a real host.
  const copy = JSON.parse(JSON.stringify(payload))
  lastEvents.set(name, { payload: copy, reply })
  answerLater(name, copy, reply, () => usualAnswer(name, copy))
}

/** Answers the latest event of this name once more, as a host does for what lasts: its payload, with these fields. */
export function answerAgain(name: string, fields: object) {
  const event = lastEvents.get(name)
  event?.reply({ ...event.payload, ok: true, ...fields })
}

export function onEvent(name: string, listener: (payload: unknown) => void) {
  const hear = (event: Event) => listener((event as CustomEvent).detail)
  listeners.addEventListener(name, hear)
  return () => listeners.removeEventListener(name, hear)
}

/** An event that the host sends by itself. */
export function tellApp(name: string, payload?: unknown) {
  listeners.dispatchEvent(new CustomEvent(name, { detail: payload }))
}
