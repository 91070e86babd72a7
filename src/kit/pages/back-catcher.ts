// On the first entry of the history the browser's Back leaves the app, and nothing can undo that. So while a popup is
// open there, a spare entry catches it.
import { computed, nextTick } from 'vue'
import { messages } from '../messages/state'
import { addSpareEntry, isOnSpareEntry, leaveSpareEntry, readSnapshot } from './history'
import { entries, topPage } from './stack'

let isCatching = false

/** Closes what lies uppermost: a dialog, or else the page's newest popup. */
export const uppermostCloser = () => messages.questions[0]?.dismiss ?? [...(topPage.value?.closers ?? [])].at(-1)

export const mustCatchBack = computed(() => entries.value.length === 1 && !!uppermostCloser())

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

/** Answers a move of the user's between the only page's two entries; false for any other. */
export function catchUserMove() {
  const isSamePage = entries.value.length === 1 && readSnapshot()?.stack.at(-1)?.id === entries.value[0]?.id
  if (!isSamePage) return false
  if (isCatching && !isOnSpareEntry()) uppermostCloser()?.()
  return isCatching || isOnSpareEntry()
}
