// The update centre: what the last check found and how far each package has come. It outlives a restart.
import { computed, shallowRef, watch } from 'vue'
import { peekStorage, setStorage } from '@/kit/storage'
import { itemsOf } from '@/tamsel/helper/list'
import { isRecord } from '@/tamsel/helper/record'
import { isBusy, isFailed, type UpdateItem } from './items'

export interface UpdateCenterState {
  items: UpdateItem[]
  running: boolean
  /** The last check or run left nothing to do. */
  finished: boolean
  mandatory: boolean
  needsRestart: boolean
  updatedAt: number
}

const STATE_KEY = 'mrw_update_center_state_v1'
const STALE_AFTER_MS = 10 * 60_000

const interrupt = (item: UpdateItem): UpdateItem =>
  isBusy(item) ? { ...item, status: 'failed', errorMessage: '更新在后台被中断或阶段超时，请重试' } : item

/** Work that has not moved for ten minutes ended with an earlier life of the app. */
export function restoreUpdateCenterState(stored: Partial<UpdateCenterState>, now: number): UpdateCenterState {
  const items = itemsOf<UpdateItem>(stored.items).filter(isRecord)
  const isStale = now - (stored.updatedAt ?? 0) > STALE_AFTER_MS
  return {
    items: isStale ? items.map(interrupt) : items,
    running: !!stored.running && !isStale,
    finished: !!stored.finished,
    mandatory: !!stored.mandatory,
    needsRestart: false,
    updatedAt: stored.updatedAt ?? now,
  }
}

const state = shallowRef(restoreUpdateCenterState(peekStorage<UpdateCenterState>(STATE_KEY) || {}, Date.now()))

/** A copy of the state. Reactive. */
export const getUpdateCenterState = (): UpdateCenterState => ({
  ...state.value,
  items: state.value.items.map(item => ({ ...item })),
})

/** Calls the listener at once and after every change, until the returned function is called or the component goes. */
export const subscribeUpdateCenter = (listener: (state: UpdateCenterState) => void) =>
  watch(getUpdateCenterState, copy => listener(copy), { immediate: true, flush: 'sync' })

/** Whether an update waits for the user: what the marks on the way to the settings show. */
export const hasPendingUpdate = computed(() =>
  state.value.items.some(item => item.status === 'available' || isFailed(item)),
)

export function setUpdateCenterState(change: Partial<UpdateCenterState>) {
  state.value = { ...state.value, ...change, updatedAt: Date.now() }
  try {
    setStorage(STATE_KEY, state.value)
  } catch (error) {
    console.warn('[WGT Update] The state could not be stored', error)
  }
}

export function patchUpdateItem(packageKey: string, change: Partial<UpdateItem>) {
  function patched(item: UpdateItem) {
    const progress = Math.min(Math.max(Math.round(change.progress ?? item.progress), 0), 100)
    return { ...item, ...change, progress }
  }
  setUpdateCenterState({
    items: state.value.items.map(item => (item.packageKey === packageKey ? patched(item) : item)),
  })
}
