import { watch } from 'vue'
import { useLoad } from '@/tamsel/composables/use-load'
import { toast } from '@/tamsel/helper/toast'

/** A picker's list, loaded anew at every opening. An answer to an earlier opening or search is dropped. */
export function usePickerList<Item>(
  isOpen: () => boolean,
  fetch: () => Promise<Item[]>,
  failureText: (message: string) => string,
) {
  const list = useLoad(fetch, { on: 'demand', refusal: 'failed' })

  async function reload() {
    await list.reload({ clear: true })
    if (list.status === 'failed' && isOpen()) toast(failureText(list.message))
  }

  watch(isOpen, opens => opens && reload())

  return { list, reload }
}
