/*
 * Checks how conversation copies yield when storage runs short, and what must survive that.
 * Storage is cleared before each test, and long replies of 50,000 characters bring the limits
 * within reach of a few conversations.
 */
import { beforeEach, expect, test } from 'vitest'
import { getStorage, getStorageInfo, setStorage } from '@/kit/storage'
import { conversationKey, dropCopies, limitConversations, makeRoomByCopies } from './copies'

const REPLY = { id: 2, type: 'assistant', content: '算'.repeat(50_000) }
const [QUESTION, UNSENT] = [
  { id: 1, type: 'user', content: '你好' },
  { type: 'user', content: '没有发出去' },
]

const store = (id: number, ...entries: object[]) => setStorage(conversationKey(id), JSON.stringify(entries))
const stored = (id: number) => JSON.parse(getStorage<string>(conversationKey(id)) || '[]')

beforeEach(() => {
  localStorage.clear()
  makeRoomByCopies()
})

test('a write that finds the storage full of conversations goes through, and takes nothing that only the phone has', () => {
  store(1, QUESTION, REPLY, UNSENT, REPLY)
  setStorage('searchHistory', ['耳机'])
  // As an earlier release left it: whatever fits.
  for (let id = 2; localStorage.length < 200; id++) {
    try {
      // Writes to `localStorage` directly, past `setStorage`, so nothing makes room and the loop
      // runs until the quota throws.
      localStorage.setItem(`voltara:${conversationKey(id)}`, JSON.stringify(JSON.stringify([QUESTION, null, REPLY])))
    } catch {
      break
    }
  }
  const operation = { write: '转'.repeat(60_000), requestNo: 'r1' }
  setStorage('energy:idempotency:transfer:10001', operation)
  expect(getStorage('energy:idempotency:transfer:10001')).toEqual(operation)
  // The unsent message has no id and exists nowhere else, so it stays, together with the reply
  // before it.
  expect(stored(1)).toEqual([REPLY, UNSENT])
  expect(getStorageInfo().keys).toHaveLength(3)
  expect(getStorage('searchHistory')).toEqual(['耳机'])
})

test('what fits nowhere is still refused', () => {
  expect(() => setStorage('all', 'x'.repeat(6_000_000))).toThrow()
  setStorage('searchHistory', ['耳机'])
})

test('the newest conversations stay within the limit, and so does the open one', () => {
  for (const id of [9, 10, 11, 12]) store(id, QUESTION, REPLY)
  // Conversations 12 and 11 take about 100,000 characters, and 10 would exceed 110,000. The open 9
  // stays although it is the oldest.
  limitConversations(110_000, 9)
  expect([9, 10, 11, 12].map(id => stored(id).length)).toEqual([2, 0, 2, 2])
  setStorage('areaData', [1])
  // Takes 'areaData' as well as the conversations.
  dropCopies()
  expect(getStorageInfo().keys).toEqual([])
})
