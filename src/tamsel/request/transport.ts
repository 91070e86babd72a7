// Gets one request to the backend and its envelope back: address, headers and token.
import { KitError } from '@/kit/error'
import { httpRequest } from '@/kit/network'
import { withQuery } from '@/tamsel/helper/query'
import { fieldsOf, isRecord, withoutNullRows } from '@/tamsel/helper/record'
import { deviceHeaders, TERMINAL_CODES } from '@/tamsel/platform/device'
import { platformName } from '@/tamsel/platform/name'
import { getActiveApiBase } from '@/tamsel/platform/runtime-config'
import type { Failure } from './failure-text'
import { isAbsolute, isRead, methodOf, watchLine } from './line'
import { isRefreshCall, sendWithToken } from './session'
import { getAccessToken, getTenantId } from './tokens'
import type { RequestConfig, RequestCustom, ResponseEnvelope } from './types'
import { noteWrite } from './writes'

const withoutEndSlash = (url: string) => url.replace(/\/+$/, '')

/** ("https://api.example/", "/ai/chat/") → "https://api.example/ai/chat". An absolute path needs no base. */
export const joinApiUrl = (base: string, path: string) =>
  withoutEndSlash(isAbsolute(path) ? path : `${withoutEndSlash(base)}/${path.replace(/^\/+/, '')}`)

function headersFor(config: RequestConfig, token: string) {
  return {
    ...config.header,
    ...(token && { Authorization: `Bearer ${token}` }),
    terminal: String(TERMINAL_CODES[platformName()] ?? 0),
    Accept: '*/*',
    'tenant-id': String(getTenantId()),
    ...deviceHeaders(),
  }
}

/** Any record counts, also one without `code`: the captcha service may answer in an envelope of its own. */
const isEnvelope = (body: unknown): body is ResponseEnvelope => isRecord(body)

/** `token` is the last one that was sent. */
type Outcome = { envelope: ResponseEnvelope; token: string } | { failure: Failure }

export async function transmit(
  config: RequestConfig,
  base: string,
  { isToken, isBackground }: RequestCustom,
): Promise<Outcome> {
  const method = methodOf(config)
  const hasBody = method !== 'GET' && method !== 'HEAD'
  const query = { ...config.params, ...(!hasBody && isRecord(config.data) && config.data) }
  const line = watchLine(config, base)
  let token = ''

  function send(given: string) {
    // The line may have moved while an old token was renewed.
    const place = token ? getActiveApiBase() : base
    token = given
    return httpRequest({
      url: withQuery(joinApiUrl(place, config.url), query),
      method,
      header: headersFor(config, token),
      body: hasBody ? config.data : undefined,
      signal: line.signal,
    })
  }

  try {
    // A refresh carries the old token too, and nothing could renew that meanwhile.
    const renews = isToken && !isRefreshCall(config.url)
    const { statusCode, data } = await (renews
      ? sendWithToken(send, isBackground)
      : send(isToken ? getAccessToken() : ''))
    // No list has a use for a null row, so they all end here and no page has to expect one.
    const body = withoutNullRows(data)
    if (statusCode < 400 && isEnvelope(body)) return { envelope: body, token }
    return { failure: { status: statusCode, body: fieldsOf(body), timedOut: false } }
  } catch (error) {
    if (!(error instanceof KitError)) throw error
    return { failure: { status: 0, body: {}, timedOut: error.errMsg.includes('timeout') } }
  } finally {
    line.end()
    if (!isRead(config) && !isBackground) noteWrite()
  }
}
