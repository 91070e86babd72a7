import { ref, shallowRef } from 'vue'
import { offerStorage, peekStorage, setStorage } from '@/kit/storage'
import { isRecord } from '@/tamsel/helper/record'
import { sessionKeeper } from './keeper'
import type { Id } from './types'

export interface NumberRules<Write, RequestNo extends Id> {
  newNumber(write: Write): RequestNo
  /** What makes two writes the same one; by default all of their content. */
  identify?(write: Write): unknown
  /** Keeps write and number across restarts, for each member under a key of their own. */
  storageKey?(memberId: Id): string
}

/** A write that went out and has had no final answer. */
export interface PendingWrite<Write, RequestNo> {
  write: Write
  requestNo: RequestNo
}

/** The number could not be stored, so the write was not sent. The message is for the user. */
export class UnsavedWriteError extends Error {}

interface Place<Value> {
  read(): Value | undefined
  keep(value: Value): void
  clear(): void
}

function inMemory<Value>(): Place<Value> {
  const held = shallowRef<Value>()
  const keep = (value?: Value) => {
    held.value = value
  }
  return { read: () => held.value, keep, clear: () => keep() }
}

/** Storage tells nobody of a change; whoever has read a stored write depends on this count instead. */
const storedChanges = ref(0)

function inStorage<Value>(key: string): Place<Value> {
  return {
    read() {
      void storedChanges.value
      const stored = peekStorage(key)
      return isRecord(stored) && stored.requestNo ? (stored as Value) : undefined
    },
    keep(value) {
      try {
        setStorage(key, value)
      } catch (cause) {
        throw new UnsavedWriteError('无法保存操作凭证，请检查设备存储', { cause })
      }
      storedChanges.value++
    },
    clear() {
      offerStorage(key, undefined)
      storedChanges.value++
    },
  }
}

/** A visitor's write ends at the login popup. A member's waits for their id: its retry would not find the number. */
const withoutMember = {
  read: () => undefined,
  keep() {
    if (sessionKeeper().isLogin()) throw new UnsavedWriteError('登录信息正在更新，请稍后重试')
  },
  clear() {},
}

/** The book that `useOnlyOnce` and `sendOnce` keep: which write is open, and under which number. */
export function requestNumbers<Write, RequestNo extends Id>(rules: NumberRules<Write, RequestNo>) {
  type Entry = PendingWrite<Write, RequestNo> & { identity?: string }
  const { newNumber, identify = write => write, storageKey } = rules
  const memory = inMemory<Entry>()

  function currentPlace(): Place<Entry> {
    if (!storageKey) return memory
    const memberId = sessionKeeper().memberId()
    return memberId ? inStorage<Entry>(storageKey(memberId)) : withoutMember
  }

  /** The open write's number if this is the same write, else a new one. Throws when it cannot be stored. */
  function take(write: Write) {
    const place = currentPlace()
    const open = place.read()
    const identity = JSON.stringify(identify(write))
    const requestNo = open && open.identity === identity ? open.requestNo : newNumber(write)
    place.keep({ write, requestNo, identity })

    /** By now another write may be open, or another member signed in: neither loses a number to this answer. */
    function close() {
      if (place.read()?.requestNo === requestNo) place.clear()
    }
    return { requestNo, close }
  }

  return {
    take,
    /** Reactive. */
    pending: (): PendingWrite<Write, RequestNo> | undefined => currentPlace().read(),
    /** Gives the open write up: the next one gets a new number, even if it is the same. */
    renew: () => currentPlace().clear(),
  }
}
