import { isOnline } from './device'
import { showModal, showToast } from './messages'
import { messages } from './messages/state'
import { httpRequest } from './network'

const PROBE_TIMEOUT_MS = 3000
const OFFER = { title: '加载失败', content: '应用可能已更新，重新加载后即可继续使用。', confirmText: '重新加载' }

/** A phone calls itself online on any dead line, and a reload there would trade the app for the browser's error page. */
const serverAnswers = () =>
  httpRequest({ url: import.meta.env.BASE_URL, method: 'HEAD', timeout: PROBE_TIMEOUT_MS }).then(
    ({ statusCode }) => statusCode < 400,
    () => false,
  )

/**
 * Some of the app's own files did not arrive. Either the line is down, or a release has replaced them and only a reload
 * helps. That is the user's to decide: it costs what they have typed.
 */
export async function reportMissingFiles(offlineText: string) {
  if (!isOnline() || !(await serverAnswers())) return showToast(offlineText)
  if (messages.questions.some(open => open.kind === 'modal' && open.options === OFFER)) return
  if ((await showModal(OFFER)).confirm) location.reload()
}

/**
 * WebKit keeps the failure of a script that it was to fetch ahead, and by it fails every later import, even after a reload.
 * Any other request for the same address, whatever comes of it, clears that; `httpRequest` would pass by the cache.
 */
export function forgetFailedPreloads() {
  const clearFailure = ({ target }: Event) => {
    if (target instanceof HTMLLinkElement && target.as === 'script')
      fetch(target.href, { method: 'HEAD' }).catch(() => {})
  }
  document.addEventListener('error', clearFailure, { capture: true })
}
