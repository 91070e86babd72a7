export const WEBVIEW_ENTRY_CODE_PATTERN = /^[A-Z][A-Z0-9_]{0,99}$/
export const WEBVIEW_SCENE_CODE_PATTERN = /^[A-Z][A-Z0-9_]{0,49}$/

interface WebviewEntry {
  entryCode?: string
  sceneCode?: string
  bridgeEnabled?: boolean
}

/**
 * The page that opens an entry whose web page talks to the app; null for every other entry. It carries the entry's
 * codes instead of its address, and throws when one of them is malformed.
 */
export function webviewCommunicationPath({ bridgeEnabled, entryCode = '', sceneCode = '' }: WebviewEntry) {
  if (bridgeEnabled !== true) return null
  if (!WEBVIEW_ENTRY_CODE_PATTERN.test(entryCode) || !WEBVIEW_SCENE_CODE_PATTERN.test(sceneCode)) {
    throw new Error('网页通信入口配置无效')
  }
  return `/pages/public/webview?communication=1&entryCode=${entryCode}&sceneCode=${sceneCode}`
}
