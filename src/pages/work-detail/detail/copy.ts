import { copyText } from '@/tamsel/helper/copy'

/** An empty text copies nothing, and says nothing. */
export async function copyWorkText(text: string | undefined, doneText = '已复制') {
  if (text) await copyText(text, doneText)
}
