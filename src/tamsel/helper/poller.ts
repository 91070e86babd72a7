import { latestOnly } from './async'

export interface PollerOptions<Result> {
  /** From an answer to the next question. */
  everyMs: number
  /** The first question goes out at the start, not one pause after it. */
  atOnce?: boolean
  /** Hears only what was asked since the last start. It may stop the poller. */
  onAnswer?(answer: Result): void
}

/** Asks until it is stopped, however often that fails, with one question open at a time. A page takes `usePoll`. */
export function createPoller<Result>(ask: () => Promise<Result>, { everyMs, atOnce, onAnswer }: PollerOptions<Result>) {
  const runs = latestOnly()
  let isRunning = false
  let question: Promise<void> | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  async function askOnce(isCurrentRun: () => boolean) {
    try {
      const answer = await ask()
      if (isCurrentRun()) onAnswer?.(answer)
    } catch (error) {
      console.warn('[Poller] A question failed', error)
    }
  }

  async function poll(isCurrentRun: () => boolean) {
    // A run that was stopped may have left its question open.
    await question
    if (!isCurrentRun()) return
    question = askOnce(isCurrentRun)
    await question
    if (isCurrentRun()) timer = setTimeout(poll, everyMs, isCurrentRun)
  }

  function start() {
    if (isRunning) return
    isRunning = true
    if (atOnce) void poll(runs.begin())
    else timer = setTimeout(poll, everyMs, runs.begin())
  }

  function stop() {
    isRunning = false
    runs.cancel()
    clearTimeout(timer)
  }

  return { start, stop }
}
