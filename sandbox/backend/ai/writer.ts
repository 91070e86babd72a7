// The AI writer. Its stream is cut by bytes, so that chunks end inside frames and inside characters.
import { setTimeout as pause } from 'node:timers/promises'
import { type Call, defineArea } from '../core/area'

const CHUNK_BYTES = 23
const CHUNK_MS = 15

const scriptAbout = (topic: string) => ['大家好，', `今天聊聊${topic}。`, '三个小细节，', '看完你就懂了。']

/**
 * Text goes out as it is, so "[DONE]" is sent without the quotes that JSON would add.
 */
const frame = (data: object | string) => `data: ${typeof data === 'string' ? data : JSON.stringify(data)}\n\n`

function trickle(text: string) {
  const bytes = new TextEncoder().encode(text)
  let sent = 0
  // Each pull waits, then sends the next chunk: 60 bytes go out as 23, 23 and 14, and the stream
  // closes with the last.
  return new ReadableStream({
    async pull(stream) {
      await pause(CHUNK_MS)
      stream.enqueue(bytes.slice(sent, sent + CHUNK_BYTES))
      sent += CHUNK_BYTES
      if (sent >= bytes.length) stream.close()
    },
  })
}

export default defineArea({
  operations: {
    'POST /ai/write/digital-human/stream'({ member, body }: Call<{ prompt?: string }>) {
      // An empty prompt falls back to the nickname too, not only an absent one.
      const topic = body.prompt || `${member.user.nickname}的好物`
      // A refusal arrives as a frame with a code inside a normal stream, and "[DONE]" still
      // follows it.
      const frames = topic.includes('违禁')
        ? [{ code: 1040002010, msg: '内容安全校验未通过' }]
        : scriptAbout(topic).map(data => ({ code: 0, data }))
      const headers = { 'content-type': 'text/event-stream' }
      return new Response(trickle([...frames, '[DONE]'].map(frame).join('')), { headers })
    },
  },
})
