// Copies on this phone of what the backend has too. They spare a wait, and never stand in the way of anything else.
import { getStorage, getStorageInfo, onStorageFull, removeStorage, setStorage } from '@/kit/storage'
import { parseJsonText } from '@/tamsel/helper/json'
import { itemsOf } from '@/tamsel/helper/list'
import { isRecord } from '@/tamsel/helper/record'
import type { Id } from '@/tamsel/request'

const REGION_TREE = 'areaData'
const CONVERSATION = 'tvrn:chat:conversation-messages:'

export const conversationKey = (id: Id) => `${CONVERSATION}${id}`

/**
 * Of a conversation's entries, those that this phone alone has, such as an unsent message, each with the entry before it,
 * which tells its place.
 */
const ownEntries = (entries: { id?: Id }[]) =>
  entries.filter(({ id }, at) => !id || (entries[at + 1] && !entries[at + 1]?.id))

function thinOut(key: string) {
  const entries = itemsOf<{ id?: Id }>(parseJsonText(getStorage(key))).filter(isRecord)
  const own = ownEntries(entries)
  if (own.length === 0) removeStorage(key)
  else if (own.length < entries.length) setStorage(key, JSON.stringify(own))
}

/** Keeps the copies of the newest conversations, up to so many characters in all, and that of the open one. */
export function limitConversations(mostCharacters: number, openId?: Id) {
  let characters = 0
  const idOf = (key: string) => Number(key.slice(CONVERSATION.length))
  const keys = getStorageInfo().keys.filter(key => key.startsWith(CONVERSATION))
  for (const key of keys.sort((a, b) => idOf(b) - idOf(a))) {
    characters += String(getStorage(key)).length
    if (characters > mostCharacters && key !== conversationKey(openId ?? '')) thinOut(key)
  }
}

export function dropCopies() {
  removeStorage(REGION_TREE)
  limitConversations(0)
}

/** Comes before the first write. */
export const makeRoomByCopies = () => onStorageFull(dropCopies)
