/** The value of the query key `navCapsule` that gives a web view the game capsule. */
export const NAV_CAPSULE_GAME = 'game'

export function withGameCapsule(target: string) {
  if (!target || target.includes('navCapsule=')) return target
  const page = /^https:\/\//i.test(target) ? `/pages/public/webview?url=${encodeURIComponent(target)}` : target
  return `${page}${page.includes('?') ? '&' : '?'}navCapsule=${NAV_CAPSULE_GAME}`
}
