import { localAddress } from './address'
import { KitError } from './error'
import { extensionOf, readFile } from './files'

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

interface Sending {
  url: string
  header?: Record<string, string>
  onProgress?: (percent: number) => void
}

/** A video on a weak line takes far longer than any request. */
const UPLOAD_TIMEOUT_MS = 600_000

// Only XMLHttpRequest reports the progress of an upload.
function sendBytes(method: string, body: Blob | FormData, { url, header = {}, onProgress }: Sending) {
  return new Promise<{ statusCode: number; data: string }>((resolve, reject) => {
    const xhr = new XMLHttpRequest()
    xhr.open(method, localAddress(url))
    xhr.timeout = method === 'PUT' ? UPLOAD_TIMEOUT_MS : NETWORK_TIMEOUT_MS
    for (const [field, value] of Object.entries(header)) xhr.setRequestHeader(field, value)
    xhr.upload.onprogress = ({ loaded, total }) => total && onProgress?.(Math.round((loaded / total) * 100))
    xhr.onload = () => resolve({ statusCode: xhr.status, data: xhr.responseText })
    xhr.onerror = () => reject(new KitError('uploadFile', 'no answer'))
    xhr.ontimeout = () => reject(new KitError('uploadFile', 'timeout'))
    xhr.send(body)
  })
}

export interface Upload extends Sending {
  /** A local file, as the choosers give it. */
  filePath: string
  /** The multipart field that holds the file. */
  name: string
  formData?: Record<string, string>
}

/** A multipart POST. It resolves for every HTTP status, with the body as text. */
export async function uploadFile({ filePath, name, formData = {}, ...sending }: Upload) {
  const file = await readFile(filePath)
  const form = new FormData()
  for (const [field, value] of Object.entries(formData)) form.append(field, value)
  form.append(name, file, `upload.${extensionOf(file)}`)
  return sendBytes('POST', form, sending)
}

/** The bytes as the whole body of a PUT. It resolves for every HTTP status. */
export const putBytes = (bytes: Blob, sending: Sending) => sendBytes('PUT', bytes, sending)
