// On the first entry of the history the browser's Back leaves the app, and nothing can undo that. So while a popup is
// open there, a spare entry catches it.
import { computed, nextTick, onWatcherCleanup, watch } from 'vue'
import { messages } from '../messages/state'
import { addSpareEntry, isOnSpareEntry, leaveSpareEntry, readSnapshot } from './history'
import { entries, topPage } from './stack'

/** How long the spare entry outlasts its popup: the step off it would cancel a reload that the answer has begun. */
const LINGER_MS = 400

let isCatching = false

/** Closes what lies uppermost: a dialog, or else the page's newest popup. */
export const uppermostCloser = () => messages.questions[0]?.dismiss ?? [...(topPage.value?.closers ?? [])].at(-1)

const mustCatchBack = computed(() => entries.value.length === 1 && !!uppermostCloser())

export function stopCatchingBack() {
  isCatching = false
  return leaveSpareEntry()
}

/** Adds or leaves the spare entry, until the history fits what is open. */
export async function fitBackCatcher() {
  await nextTick()
  while (mustCatchBack.value !== isOnSpareEntry()) {
    if (mustCatchBack.value) addSpareEntry(entries.value)
    else await stopCatchingBack()
  }
  isCatching = mustCatchBack.value
}

/** Calls `refit` when the first popup has opened, or the last has closed. */
export function onPopupsChange(refit: () => void) {
  watch(mustCatchBack, isOpen => {
    if (isOpen) return refit()
    const timer = setTimeout(refit, LINGER_MS)
    const stay = () => clearTimeout(timer)
    addEventListener('beforeunload', stay)
    onWatcherCleanup(() => {
      stay()
      removeEventListener('beforeunload', stay)
    })
  })
}

/** Answers a move of the user's between the only page's two entries; false for any other. */
export function catchUserMove() {
  const isSamePage = entries.value.length === 1 && readSnapshot()?.stack.at(-1)?.id === entries.value[0]?.id
  if (!isSamePage) return false
  if (isCatching && !isOnSpareEntry()) uppermostCloser()?.()
  return isCatching || isOnSpareEntry()
}
