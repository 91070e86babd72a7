import { onWatcherCleanup, reactive, watch } from 'vue'
import { connectSocket } from '@/kit/socket'
import type { KefuPush } from '@/tamsel/api/promotion/kefu'
import { getUnreadCount } from '@/tamsel/api/system/notice'
import { useTimer } from '@/tamsel/composables/use-timer'
import { withQuery } from '@/tamsel/helper/query'
import { getActiveWebsocketUrl } from '@/tamsel/platform/runtime-config'
import { answerOf, getAccessToken } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { parseJsonContent } from './content'

const HEARTBEAT_MS = 30_000
const FIRST_PAUSE_MS = 1000
const LONGEST_PAUSE_MS = 15_000
/** A server may take each connection only to drop it. One that has stood for so long was a good one. */
const STEADY_MS = 5000

interface Listeners {
  onConnected(wasDown: boolean): void
  onMessage(push: KefuPush): void
}

/** The push connection of customer service. It stays up for as long as its page and the member's session last. */
export function useChatSocket({ onConnected, onMessage }: Listeners) {
  const user = useUserStore()
  const options = reactive({ isConnected: false, isReconnecting: false })
  /** Beats while the connection is up, and pauses between two tries while it is down. */
  const timer = useTimer()
  const steadiness = useTimer()
  let socket: ReturnType<typeof connectSocket> | undefined
  let pauseMs = FIRST_PAUSE_MS
  let hasHeardSinceBeat = false

  /** A line that dies in a tunnel or a lift closes nothing: it only stops answering. */
  function beat() {
    if (!hasHeardSinceBeat) {
      socket?.close()
      return onClose()
    }
    hasHeardSinceBeat = false
    socket?.send('ping')
  }

  function onText(text: string) {
    hasHeardSinceBeat = true
    if (text !== 'pong') onMessage(parseJsonContent(text))
  }

  function onOpen() {
    const wasDown = options.isReconnecting
    Object.assign(options, { isConnected: true, isReconnecting: false })
    hasHeardSinceBeat = true
    timer.every(HEARTBEAT_MS, beat)
    steadiness.after(STEADY_MS, () => (pauseMs = FIRST_PAUSE_MS))
    onConnected(wasDown)
  }

  function onClose() {
    // A handshake does not say why it failed. Any silent call of a member's has a token that ran out renewed.
    if (!options.isConnected) void answerOf(getUnreadCount())
    Object.assign(options, { isConnected: false, isReconnecting: true })
    steadiness.stop()
    timer.after(pauseMs, connect)
    pauseMs = Math.min(pauseMs * 2, LONGEST_PAUSE_MS)
  }

  function connect() {
    socket = connectSocket(withQuery(getActiveWebsocketUrl(), { token: getAccessToken() }), { onOpen, onText, onClose })
  }

  function disconnect() {
    timer.stop()
    socket?.close()
    Object.assign(options, { isConnected: false, isReconnecting: false })
  }

  watch(
    () => user.isLogin && (user.memberId ?? 'unnamed'),
    member => {
      if (!member) return
      connect()
      onWatcherCleanup(disconnect)
    },
    { immediate: true },
  )

  return { options }
}
