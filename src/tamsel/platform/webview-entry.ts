export const WEBVIEW_ENTRY_CODE_PATTERN = /^[A-Z][A-Z0-9_]{0,99}$/
export const WEBVIEW_SCENE_CODE_PATTERN = /^[A-Z][A-Z0-9_]{0,49}$/

export const INVALID_ENTRY_TEXT = '网页通信入口配置无效'

/** Names a web page that talks to the host. The host looks its address up by these codes. */
export interface NativeWebEntry {
  entryCode: string
  sceneCode: string
}

type UncheckedEntry = Partial<Record<keyof NativeWebEntry, unknown>>

const matches = (pattern: RegExp, code: unknown) => typeof code === 'string' && pattern.test(code)

export const isNativeWebEntry = (entry: UncheckedEntry | null | undefined): entry is NativeWebEntry =>
  matches(WEBVIEW_ENTRY_CODE_PATTERN, entry?.entryCode) && matches(WEBVIEW_SCENE_CODE_PATTERN, entry?.sceneCode)

/**
 * The entry in the web-view page's query; null for an ordinary web page. Throws when a code is malformed.
 * @public
 */
export function parseWebviewCommunication(query: UncheckedEntry & { communication?: unknown } = {}) {
  if (query.communication !== '1') return null
  if (!isNativeWebEntry(query)) throw new Error(INVALID_ENTRY_TEXT)
  return { entryCode: query.entryCode, sceneCode: query.sceneCode }
}

interface WebviewEntry {
  entryCode?: string
  sceneCode?: string
  bridgeEnabled?: boolean
}

/**
 * The page that opens an entry whose web page talks to the app; null for every other entry. It carries the entry's
 * codes instead of its address, and throws when one of them is malformed.
 */
export function webviewCommunicationPath({ bridgeEnabled, entryCode, sceneCode }: WebviewEntry) {
  if (bridgeEnabled !== true) return null
  if (!isNativeWebEntry({ entryCode, sceneCode })) throw new Error(INVALID_ENTRY_TEXT)
  return `/pages/public/webview?communication=1&entryCode=${entryCode}&sceneCode=${sceneCode}`
}
