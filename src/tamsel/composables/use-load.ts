import { computed, type Ref, reactive, ref } from 'vue'
import { readPastWrites } from '@/tamsel/request/writes'
import { isAnswered, type LoadOptions, type LoadStatus, useLoading } from './loading'

export interface Load<Data> {
  /**
   * It stays during a reload, and when that gets no answer. Assign it when a write has answered the newer record: a load
   * that is under way is then outdated.
   */
  data: Data | undefined
  readonly status: LoadStatus
  /** The backend's words for the latest load that went wrong; often empty. */
  readonly message: string
  readonly isBusy: boolean
  /** Outdates a load that is under way, and resolves whether this one brought data. */
  reload(options?: { clear?: boolean }): Promise<boolean>
}

interface Listeners<Data> {
  /** Only the latest load is heard of: side effects belong here, not into `fetch`. */
  onLoaded?: (data: Data) => unknown
  onMissing?: (message: string) => unknown
}

/**
 * One thing that a page shows, for `<s-load>` to draw: `useLoad(() => unwrap(getOrder(id)), { member: true })`.
 * `fetch` resolves it, resolves nothing when there is none, or throws.
 */
export function useLoad<Data>(
  fetch: () => Promise<Data | null | undefined>,
  { onLoaded, onMissing, ...options }: LoadOptions & Listeners<NoInfer<Data>> = {},
): Load<Data> {
  const data = ref() as Ref<Data | undefined>
  const status = ref<LoadStatus>('loading')
  const message = ref('')
  const isBusy = ref(false)
  const { attempt, cancel } = useLoading({ status: () => status.value, reload, reread, clear }, options)

  function clear(next: LoadStatus) {
    data.value = undefined
    status.value = next
    isBusy.value = false
  }

  function show(latest: Data | undefined) {
    data.value = latest
    status.value = 'ready'
    message.value = ''
    isBusy.value = false
  }

  function replace(newer: Data | undefined) {
    cancel()
    show(newer)
  }

  function reload({ clear: startsBlank = false } = {}) {
    if (startsBlank) message.value = ''
    if (startsBlank || status.value === 'failed') clear('loading')
    return load(status.value === 'ready')
  }

  /** It asks the same question again, so "there is none" stays true as well. */
  function reread() {
    return isAnswered(status.value) ? load(true, () => readPastWrites(fetch)) : reload()
  }

  /** What `stays` on screen outlasts a load that gets no answer. */
  async function load(stays: boolean, read = fetch) {
    isBusy.value = true
    const outcome = await attempt(() => read())
    if (!outcome) return false
    if (outcome.status === 'ready' && outcome.data !== null && outcome.data !== undefined) {
      show(outcome.data)
      onLoaded?.(data.value as Data)
      return true
    }
    isBusy.value = false
    message.value = outcome.status === 'ready' ? '' : outcome.message
    const ending = outcome.status === 'ready' ? 'missing' : outcome.status
    if (ending !== 'failed' || !stays) clear(ending)
    if (ending === 'missing') onMissing?.(message.value)
    return false
  }

  const replaceable = computed({ get: () => data.value, set: replace })
  return reactive({ data: replaceable, status, message, isBusy, reload }) as Load<Data>
}
