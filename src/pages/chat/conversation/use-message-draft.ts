import { ref } from 'vue'
import { hideToast } from '@/kit/messages'
import { CHAT_CONTENT_TYPE, sendKefuMessage } from '@/tamsel/api/promotion/kefu'
import { useAction } from '@/tamsel/composables/use-action'
import { useVisit } from '@/tamsel/composables/use-visit'
import { within } from '@/tamsel/helper/async'
import { answerOf, type Id, isSettled, isSuccess } from '@/tamsel/request'
import type { ChatHistory } from './use-history'

const LOOK_MS = 5000

/** The text that is being typed. What did not go out comes back to it. */
export function useMessageDraft(chat: Pick<ChatHistory, 'newest' | 'messages' | 'hasAnother'>) {
  const text = ref('')
  const visit = useVisit(() => (text.value = ''))
  /** Some may not be in the conversation yet: while its connection is down, nothing is pushed. */
  const arrived: { id: Id }[] = []

  /** Resolves whether there was anything to send. */
  const { run: sendText } = useAction(async () => {
    const sent = text.value
    if (!sent.trim()) return false
    const isHere = visit()
    const known = chat.newest.status === 'ready' ? [...chat.messages, ...arrived] : undefined
    // The next message can be typed while this one is on its way.
    text.value = ''
    const content = JSON.stringify({ text: sent })
    const answer = await answerOf(sendKefuMessage({ contentType: CHAT_CONTENT_TYPE.TEXT, content }))
    if (isSuccess(answer)) {
      arrived.push({ id: answer.data })
      return true
    }
    // Only the answer may have been lost.
    const hasArrived = !isSettled(answer) && !!known && (await within(LOOK_MS, chat.hasAnother(known, sent), false))
    if (hasArrived) hideToast()
    else if (isHere()) text.value = sent + text.value
    return true
  })

  return { text, sendText }
}
