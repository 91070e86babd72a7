// Answers that are read while they are still being written.
import { createParser } from 'eventsource-parser'
import { type HttpRequest, type HttpResponse, jsonOrText, NETWORK_TIMEOUT_MS, openLine } from './network'

export interface StreamRequest extends HttpRequest {
  /** Each piece of the body as it arrives, always in whole characters. */
  onText(text: string): void
}

/**
 * Resolves for every HTTP status with the whole body, after its last piece. `timeout` is the longest silence, since a
 * long answer is no fault. What `onText` throws ends the request and is passed on as it is.
 */
export async function streamRequest(request: StreamRequest): Promise<HttpResponse> {
  const { timeout = NETWORK_TIMEOUT_MS, onText } = request
  const line = openLine({ method: 'POST', ...request })

  async function hear<Heard>(waiting: Promise<Heard>) {
    const silence = setTimeout(line.hangUp, timeout)
    try {
      return await waiting
    } catch (cause) {
      throw line.failure(cause)
    } finally {
      clearTimeout(silence)
    }
  }

  try {
    const response = await hear(line.response)
    const reader = response.body?.getReader()
    // One decoder for the whole body: a chunk may end in the middle of a character.
    const decoder = new TextDecoder()
    let whole = ''
    while (reader) {
      const { done, value } = await hear(reader.read())
      const text = decoder.decode(value, { stream: !done })
      whole += text
      if (text) onText(text)
      if (done) break
    }
    return { statusCode: response.status, data: jsonOrText(whole) }
  } finally {
    line.close()
  }
}

/** Cuts a stream's text into server-sent events. `onData` gets the data lines of each, joined by "\n". */
export function createEventReader(onData: (data: string) => void) {
  const parser = createParser({ onEvent: ({ data }) => onData(data) })
  return {
    feed: (text: string) => parser.feed(text),
    /** Reads a last event that no blank line has closed. */
    end: () => parser.feed('\n\n'),
  }
}
