/*
 * Opens an entry of the user centre. entryDestination decides on the target and on the login; a
 * target that needs one passes through openAsMember, and an entry without a path ends in a toast.
 */
import { toast } from '@/tamsel/helper/toast'
import { openEntry } from '@/tamsel/router'
import { showAuthModal } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import { type Entry, entryDestination } from './entries'

/** A guest gets the login popup instead. */
export function openAsMember(target: string) {
  if (useUserStore().isLogin) openEntry(target)
  else showAuthModal()
}

export function openServiceEntry(entry: Entry, options?: { gameCapsule: boolean }) {
  if (!entry.path) return toast(`${entry.label}暂未开放`)
  const { target, needsLogin } = entryDestination(entry, options)
  if (needsLogin) openAsMember(target)
  else openEntry(target)
}
