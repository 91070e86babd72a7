import { localAddress } from './address'
import { KitError } from './error'

export const NETWORK_TIMEOUT_MS = 60_000

export interface HttpRequest {
  url: string
  method?: string
  header?: Record<string, string>
  /** Sent as JSON. */
  body?: unknown
  timeout?: number
  /** Ends the request, which then rejects with the reason "abort". */
  signal?: AbortSignal
}

export interface HttpResponse {
  statusCode: number
  /** The parsed body when it is JSON, else its text. */
  data: unknown
}

export function jsonOrText(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/**
 * For a file, which on a weak line takes its time while its bytes keep moving: the request ends a minute after the last of
 * them. What is sent moves in `xhr.upload`.
 */
export function openWhileMoving(xhr: XMLHttpRequest, bytes: XMLHttpRequestEventTarget = xhr) {
  const startedAt = performance.now()
  /** The browser counts a timeout from the start. */
  function keepOpen() {
    xhr.timeout = performance.now() - startedAt + NETWORK_TIMEOUT_MS
  }
  keepOpen()
  bytes.addEventListener('progress', keepOpen)
}

/** Sends a request and holds the line until `close`. It ends early by the caller's signal, or by `hangUp` when time is up. */
export function openLine({ url, method = 'GET', header, body, signal }: HttpRequest) {
  const line = new AbortController()
  const hangUp = () => line.abort()
  if (signal?.aborted) hangUp()
  signal?.addEventListener('abort', hangUp)

  const response = fetch(localAddress(url), {
    method,
    headers: { ...(body !== undefined && { 'Content-Type': 'application/json' }), ...header },
    body: body === undefined ? undefined : JSON.stringify(body),
    cache: 'no-store',
    signal: line.signal,
  })

  return {
    response,
    hangUp,
    close() {
      signal?.removeEventListener('abort', hangUp)
      hangUp()
    },
    failure(cause: unknown) {
      const reason = signal?.aborted ? 'abort' : line.signal.aborted ? 'timeout' : 'no answer'
      return new KitError('request', reason, { cause })
    },
  }
}

/** Resolves for every HTTP status. Without an answer it rejects; `errMsg` then says "timeout" if time ran out. */
export async function httpRequest({ timeout = NETWORK_TIMEOUT_MS, ...request }: HttpRequest): Promise<HttpResponse> {
  const line = openLine(request)
  // One clock for the whole answer: a body can stall too.
  const clock = setTimeout(line.hangUp, timeout)
  try {
    const response = await line.response
    return { statusCode: response.status, data: jsonOrText(await response.text()) }
  } catch (cause) {
    throw line.failure(cause)
  } finally {
    clearTimeout(clock)
    line.close()
  }
}
