/** The oldest web views that the app serves. What the build cannot lower for them, `scripts/browser-floor.mjs` refuses. */
export const SCRIPT_TARGETS = ['chrome92', 'safari15.4', 'ios15.4']

const version = (major: number, minor = 0) => (major << 16) | (minor << 8)

export const STYLE_TARGETS = { chrome: version(92), safari: version(15, 4), ios_saf: version(15, 4) }
