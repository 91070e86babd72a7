import { computed, reactive, ref, shallowRef, watch } from 'vue'
import {
  CHAT_SENDER_TYPE,
  getKefuMessageList,
  type KefuMessage,
  type KefuMessageQuery,
} from '@/tamsel/api/promotion/kefu'
import { useLoad } from '@/tamsel/composables/use-load'
import type { ListEnd } from '@/tamsel/composables/use-paged-list'
import { latestOnly } from '@/tamsel/helper/async'
import { ledgerTimeText } from '@/tamsel/helper/date'
import { sameId } from '@/tamsel/helper/id'
import { unwrap } from '@/tamsel/request'
import { contentField } from './content'

const PAGE_SIZE = 20

export type ChatHistory = ReturnType<typeof useHistory>

const without = (known: Pick<KefuMessage, 'id'>[], messages: KefuMessage[]) =>
  messages.filter(({ id }) => !known.some(other => sameId(other.id, id)))

async function getMessageList(query: Omit<KefuMessageQuery, 'limit'>) {
  return (await unwrap(getKefuMessageList({ ...query, limit: PAGE_SIZE }))) ?? []
}

/** The conversation, newest first and each message once, however its pages and the pushes cross. */
export function useHistory() {
  const messages = shallowRef<KefuMessage[]>([])
  const pageNo = ref(1)
  /** The line above the oldest message. */
  const top = ref<ListEnd>('noMore')
  const newest = useLoad(() => getMessageList({ no: pageNo.value }), {
    member: true,
    refusal: 'failed',
    onLoaded: takeNewest,
  })
  const olderLoads = latestOnly()

  function startWith(page: KefuMessage[]) {
    olderLoads.cancel()
    messages.value = page
    pageNo.value = 1
    top.value = page.length < PAGE_SIZE ? 'noMore' : 'more'
  }

  function takeNewest(page: KefuMessage[]): void {
    const others = without(page, messages.value)
    const pushedMeanwhile = others.filter(({ createTime }) => createTime >= (page[0]?.createTime ?? 0))
    const older = without(pushedMeanwhile, others)
    // Without a message in common there may be a gap between them, so the older ones are read anew.
    const joinsOn = older.length > 0 && others.length < messages.value.length
    if (!joinsOn) startWith(page)
    messages.value = [...pushedMeanwhile, ...page, ...(joinsOn ? older : [])]
  }

  async function loadOlderMessages() {
    if (top.value !== 'more' && top.value !== 'failed') return
    const isLatest = olderLoads.begin()
    top.value = 'loading'
    const createTime = ledgerTimeText(messages.value.at(-1)?.createTime)
    const page = await getMessageList({ no: pageNo.value + 1, createTime }).catch(() => undefined)
    if (!isLatest()) return
    const added = without(messages.value, page ?? [])
    messages.value = [...messages.value, ...added]
    if (page) pageNo.value++
    top.value = !page ? 'failed' : page.length < PAGE_SIZE || added.length === 0 ? 'noMore' : 'more'
  }

  function receive(message: KefuMessage) {
    messages.value = [...without(messages.value, [message]), ...messages.value]
  }

  /** Whether the member has said this in another message than these. */
  async function hasAnother(known: Pick<KefuMessage, 'id'>[], text: string) {
    await newest.reload()
    const said = without(known, messages.value).filter(({ senderType }) => senderType === CHAT_SENDER_TYPE.MEMBER)
    return said.some(message => contentField(message, 'text') === text)
  }

  // The loader forgets its page when the member changes.
  watch(
    () => newest.data,
    page => page ?? startWith([]),
  )

  const hasOlderPages = computed(() => pageNo.value > 1)
  return reactive({ messages, newest, top, hasOlderPages, loadOlderMessages, receive, hasAnother })
}
