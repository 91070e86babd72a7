import { ref } from 'vue'
import { hideToast } from '@/kit/messages'
import { CHAT_CONTENT_TYPE, sendKefuMessage } from '@/tamsel/api/promotion/kefu'
import { useAction } from '@/tamsel/composables/use-action'
import { useVisit } from '@/tamsel/composables/use-visit'
import { within } from '@/tamsel/helper/async'
import { answerOf, isSettled, isSuccess } from '@/tamsel/request'
import type { ChatHistory } from './use-history'

const LOOK_MS = 5000

/** The text that is being typed. What did not go out comes back to it. */
export function useMessageDraft(chat: Pick<ChatHistory, 'newest' | 'messages' | 'hasSince'>) {
  const text = ref('')
  const visit = useVisit(() => (text.value = ''))

  /** Resolves whether there was anything to send. */
  const { run: sendText } = useAction(async () => {
    const sent = text.value
    if (!sent.trim()) return false
    const isHere = visit()
    const former = chat.newest.status === 'ready' ? chat.messages : undefined
    // The next message can be typed while this one is on its way.
    text.value = ''
    const content = JSON.stringify({ text: sent })
    const answer = await answerOf(sendKefuMessage({ contentType: CHAT_CONTENT_TYPE.TEXT, content }))
    if (isSuccess(answer)) return true
    // Only the answer may have been lost.
    const hasArrived = !isSettled(answer) && !!former && (await within(LOOK_MS, chat.hasSince(former, sent), false))
    if (hasArrived) hideToast()
    else if (isHere()) text.value = sent + text.value
    return true
  })

  return { text, sendText }
}
