import { onScopeDispose, ref } from 'vue'
import { onHide, onShow, usePage } from '@/kit/pages'
import { useExit } from '@/tamsel/composables/use-exit'
import { latestOnly } from '@/tamsel/helper/async'
import {
  type EntryOpenResult,
  MOST_ENTRY_ATTEMPTS,
  openNativeEntryWithRetry,
} from '@/tamsel/platform/native-host/open-entry'
import { cancelWebviewOpen } from '@/tamsel/platform/native-host/webview'
import { INVALID_ENTRY_TEXT, type NativeWebEntry, WEBVIEW_ENTRY_CODE_PATTERN } from '@/tamsel/platform/webview-entry'
import { useUserStore } from '@/tamsel/stores/user'
import { resolveWebviewBack } from './leave'

const CHECKING = '正在核对网页通信配置…'

const forLog = (code = '') => (WEBVIEW_ENTRY_CODE_PATTERN.test(code) ? code : 'UNKNOWN')

function explain({ code, nativeCode, attempts }: EntryOpenResult) {
  console.warn('[WebView Open]', { code: forLog(code), nativeCode: forLog(nativeCode) })
  return attempts === MOST_ENTRY_ATTEMPTS
    ? `已尝试 ${attempts} 次，暂时无法打开，请稍后重试`
    : '暂时无法打开，请稍后重试或返回'
}

/** Asks the host for its web page when ours first shows, and closes ours once the host's is open. */
export function useNativeEntry(entry: NativeWebEntry | undefined) {
  const page = usePage()
  const { leave } = useExit()
  const statusText = ref(entry ? CHECKING : `${INVALID_ENTRY_TEXT}，请返回`)
  const isOpening = ref(false)
  const opens = latestOnly()
  /** The host's page covers ours as it opens, so a success counts even after a hide: only a newer open outdates it. */
  const stays = latestOnly()
  let hasStarted = false

  async function open() {
    if (isOpening.value || !entry || !page.isShown) return
    hasStarted = true
    const [isNewest, isCurrent] = [opens.begin(), stays.begin()]
    const onAttempt = (attempt: number, most: number) => {
      statusText.value = `正在打开（${attempt}/${most}）…`
    }
    isOpening.value = true
    statusText.value = CHECKING
    try {
      const result = await openNativeEntryWithRetry(entry, useUserStore().syncSessionToNative, isCurrent, { onAttempt })
      if (result.ok && isNewest()) leave(resolveWebviewBack)
      else if (!result.ok && isCurrent()) statusText.value = explain(result)
    } catch {
      if (isCurrent()) statusText.value = '暂时无法打开，请稍后重试'
    }
    if (isCurrent()) isOpening.value = false
  }

  function stop() {
    stays.cancel()
    if (isOpening.value) cancelWebviewOpen()
    isOpening.value = false
  }

  onShow(() => hasStarted || open())
  onHide(stop)
  onScopeDispose(stop)

  return { statusText, isOpening, open }
}
