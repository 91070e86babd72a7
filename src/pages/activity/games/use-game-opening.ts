/*
 * Runs one game opening at a time: openBridgeGame starts a creeping progress bar and a retried
 * request to the host, and finish resets both. beganAt serves as the flag behind isOpening and as
 * the start of the window in which more taps are ignored. The isCurrent check keeps a superseded
 * opening from showing a toast or resetting the state of its successor.
 */
import { computed, onScopeDispose, ref } from 'vue'
import { useTimer } from '@/tamsel/composables/use-timer'
import { latestOnly } from '@/tamsel/helper/async'
import { toast } from '@/tamsel/helper/toast'
import { ENTRY_OPEN_WINDOW_MS, openNativeEntryWithRetry } from '@/tamsel/platform/native-host/open-entry'
import { cancelWebviewOpen } from '@/tamsel/platform/native-host/webview'
import type { ServiceEntry } from '@/tamsel/platform/service-entry'
import { useUserStore } from '@/tamsel/stores/user'

const FAILED = '游戏打开失败，请稍后重试'

/** The host tells nothing of its progress, so the bar creeps towards a mark that it never passes. */
const PROGRESS = { first: 8, step: 2, stepMs: 240, most: 88 }

/**
 * The first of 5 attempts gives 12 + 68 / 5, rounded to 26, and the last gives 80. Both lower
 * bounds of 1 rule out a division by zero.
 */
const progressAt = (attempt: number, most: number) => Math.round(12 + (Math.max(1, attempt) / Math.max(1, most)) * 68)

/** Has the host open one web game at a time. The game covers the page as it opens, so only closing the page cancels. */
export function useGameOpening() {
  const beganAt = ref<number>()
  const progress = ref(0)
  const openings = latestOnly()
  const creep = useTimer()

  // The bar never moves back: if it has crept to 30, an attempt worth 26 leaves it there.
  function advanceTo(percent: number) {
    progress.value = Math.min(PROGRESS.most, Math.max(progress.value, percent))
  }

  function finish() {
    openings.cancel()
    creep.stop()
    beganAt.value = undefined
    progress.value = 0
  }

  function cancel() {
    // The host is told only while an opening is pending, because this also runs before each new
    // opening.
    if (beganAt.value !== undefined) cancelWebviewOpen()
    finish()
  }

  async function openBridgeGame({ entryCode, sceneCode = '' }: ServiceEntry) {
    if (beganAt.value !== undefined && Date.now() - beganAt.value < ENTRY_OPEN_WINDOW_MS) return
    // This must come before begin, since finish cancels whatever opening is current.
    cancel()
    const isCurrent = openings.begin()
    beganAt.value = Date.now()
    advanceTo(PROGRESS.first)
    creep.every(PROGRESS.stepMs, () => advanceTo(progress.value + PROGRESS.step))

    try {
      const result = await openNativeEntryWithRetry(
        { entryCode, sceneCode },
        useUserStore().syncSessionToNative,
        isCurrent,
        {
          onAttempt: (attempt, most) => advanceTo(progressAt(attempt, most)),
        },
      )
      if (isCurrent() && !result.ok && result.code !== 'CANCELLED') toast(result.message || FAILED)
    } catch (error) {
      console.warn('[FunGame] 打开游戏失败', error)
      if (isCurrent()) toast((error instanceof Error && error.message) || FAILED)
    }
    if (isCurrent()) finish()
  }

  onScopeDispose(cancel)

  return { isOpening: computed(() => beganAt.value !== undefined), progress, openBridgeGame, cancel }
}
