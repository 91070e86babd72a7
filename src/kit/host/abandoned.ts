// An SDK never answers a user who comes back from its app through the app switcher.
import { isAppInForeground, onAppShow } from '../app'
import { defineEvent } from '../events'

/** How long an SDK may take to answer once the user is back in the app. */
const SDK_ANSWER_MS = 2000

const silence = defineEvent('SDK silence')

/** Lies around the wait for an SDK. Without its answer, the user's return ends what runs `unlessAbandoned`. */
export function answerOfSdk<Answer>(answer: Promise<Answer>) {
  let patience: ReturnType<typeof setTimeout> | undefined
  const stopListening = onAppShow(() => {
    clearTimeout(patience)
    patience = setTimeout(giveUp, SDK_ANSWER_MS)
  })
  function end() {
    stopListening()
    clearTimeout(patience)
  }
  function giveUp() {
    // They were back for a moment only, as between a system dialog and the other app.
    if (!isAppInForeground()) return
    end()
    silence.emit()
  }
  return answer.finally(end)
}

/**
 * Resolves the work's result, or `ending` once an SDK stays silent. The work goes on even then: the user may return to that
 * app and agree after all.
 */
export function unlessAbandoned<Ending>(work: Promise<Ending>, ending: Ending) {
  return new Promise<Ending>((resolve, reject) => {
    const stopListening = silence.on(() => resolve(ending))
    void work.then(resolve, reject).finally(stopListening)
  })
}
