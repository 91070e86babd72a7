// Only a mini program has a capsule button, which the shop's headers line up with and keep clear of.
import { menuButtonRect } from '@/kit/screen'
import { statusBarHeight } from '@/tamsel/platform/device'

const LEAST_HEIGHT = 44

/** In px, without the status bar. */
export function privilegeNavHeight() {
  const capsule = menuButtonRect()
  return capsule ? Math.max(2 * (capsule.top - statusBarHeight()) + capsule.height, LEAST_HEIGHT) : LEAST_HEIGHT
}

/** What a header row leaves free at its right end, as a CSS length. Both measures are px. */
export const capsuleRoom = ({ gap, least }: { gap: number; least: number }) =>
  menuButtonRect() ? `max(var(--capsule) + ${gap}px, ${least}px)` : 'var(--s3)'
