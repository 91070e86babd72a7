import { ref } from 'vue'
import { CHAT_CONTENT_TYPE, sendKefuMessage } from '@/tamsel/api/promotion/kefu'
import { useAction } from '@/tamsel/composables/use-action'
import { useVisit } from '@/tamsel/composables/use-visit'
import { answerOf, isSuccess } from '@/tamsel/request'

/** The text that is being typed. What did not go out comes back to it. */
export function useMessageDraft() {
  const text = ref('')
  const visit = useVisit(() => (text.value = ''))

  /** Resolves whether there was anything to send. */
  const { run: sendText } = useAction(async () => {
    const sent = text.value
    if (!sent.trim()) return false
    const isHere = visit()
    // The next message can be typed while this one is on its way.
    text.value = ''
    const content = JSON.stringify({ text: sent })
    const answer = await answerOf(sendKefuMessage({ contentType: CHAT_CONTENT_TYPE.TEXT, content }))
    if (!isSuccess(answer) && isHere()) text.value = sent + text.value
    return true
  })

  return { text, sendText }
}
