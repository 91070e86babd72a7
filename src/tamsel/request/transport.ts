// Gets one request to the backend and its envelope back: address, headers, token, and the move to another API base.
import { KitError } from '@/kit/error'
import { httpRequest } from '@/kit/network'
import { withQuery } from '@/tamsel/helper/query'
import { fieldsOf, isRecord, withoutNullRows } from '@/tamsel/helper/record'
import { deviceHeaders, TERMINAL_CODES } from '@/tamsel/platform/device'
import { platformName } from '@/tamsel/platform/name'
import {
  activeApiSubscribers,
  apiBaseCandidates,
  getActiveApiBase,
  nextApiBaseCandidate,
  probeApiBases,
  setActiveApiBase,
} from '@/tamsel/platform/runtime-config'
import type { Failure } from './failure-text'
import { isRefreshCall, sendWithToken } from './session'
import { getAccessToken, getTenantId } from './tokens'
import type { RequestConfig, ResponseEnvelope } from './types'

const READS = ['GET', 'HEAD', 'OPTIONS']
const LINE_IS_DOWN = [0, 502, 503, 504]
/** Whoever has waited this long for an answer has the line looked at. */
const PATIENCE_MS = 2000

const methodOf = (config: RequestConfig) => config.method?.toUpperCase() ?? 'GET'
export const isRead = (config: RequestConfig) => READS.includes(methodOf(config))
const withoutEndSlash = (url: string) => url.replace(/\/+$/, '')
const isAbsolute = (url: string) => /^https?:\/\//.test(url)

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

/** The API bases that the request has tried, this one included. */
const triedBases = ({ custom }: RequestConfig, base: string) => [...(custom?.runtimeDomainTriedUrls ?? []), base]

/**
 * Minds the line while a request waits on it: a silent one may be dead, though it has failed nobody. Its signal gives a
 * read up when the app has moved to a base that the read can try instead. An absolute address has only its own.
 */
function watchLine(config: RequestConfig, base: string) {
  const move = new AbortController()
  const giveUp = (active: string) => !triedBases(config, base).includes(active) && move.abort()
  const doubts = isAbsolute(config.url) ? undefined : setTimeout(probeApiBases, PATIENCE_MS)
  if (!isAbsolute(config.url) && isRead(config)) activeApiSubscribers.add(giveUp)
  return {
    signal: move.signal,
    end() {
      clearTimeout(doubts)
      activeApiSubscribers.delete(giveUp)
    },
  }
}

/** `token` is the last one that was sent. */
type Outcome = { envelope: ResponseEnvelope; token: string } | { failure: Failure }

export async function transmit(config: RequestConfig, base: string, isToken: boolean): Promise<Outcome> {
  const method = methodOf(config)
  const hasBody = method !== 'GET' && method !== 'HEAD'
  const query = { ...config.params, ...(!hasBody && isRecord(config.data) && config.data) }
  const line = watchLine(config, base)
  let token = ''

  function send(given: string) {
    token = given
    return httpRequest({
      url: withQuery(joinApiUrl(base, config.url), query),
      method,
      header: headersFor(config, token),
      body: hasBody ? config.data : undefined,
      signal: line.signal,
    })
  }

  try {
    // A refresh carries the old token too, and nothing could renew that meanwhile.
    const renews = isToken && !isRefreshCall(config.url)
    const { statusCode, data } = await (renews ? sendWithToken(send) : send(isToken ? getAccessToken() : ''))
    // No list has a use for a null row, so they all end here and no page has to expect one.
    const body = withoutNullRows(data)
    if (statusCode < 400 && isEnvelope(body)) return { envelope: body, token }
    return { failure: { status: statusCode, body: fieldsOf(body), timedOut: false } }
  } catch (error) {
    if (!(error instanceof KitError)) throw error
    return { failure: { status: 0, body: {}, timedOut: error.errMsg.includes('timeout') } }
  } finally {
    line.end()
  }
}

/**
 * Makes another API base the active one, unless that has happened already, and gives the request to repeat there. Only
 * reads are repeated: a write that got no answer may have been carried out. It has the line looked at for the next call.
 * An absolute address has no other base, and says nothing of the active one.
 */
export function failOver(config: RequestConfig, base: string, { status }: Failure): RequestConfig | undefined {
  if (isAbsolute(config.url) || !LINE_IS_DOWN.includes(status)) return undefined
  if (!isRead(config)) {
    void probeApiBases()
    return undefined
  }
  const tried = triedBases(config, base)
  const active = getActiveApiBase()
  const next = tried.includes(active) ? nextApiBaseCandidate(apiBaseCandidates(), base, tried) : active
  if (!next) return undefined
  setActiveApiBase(next)
  return { ...config, custom: { ...config.custom, runtimeDomainTriedUrls: tried, showLoading: false } }
}
