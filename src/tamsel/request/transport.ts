// Gets one request to the backend and its envelope back: address, headers, and the move to another API base.

import { KitError } from '@/kit/error'
import { httpRequest } from '@/kit/network'
import { withQuery } from '@/tamsel/helper/query'
import { fieldsOf, isRecord, withoutNullRows } from '@/tamsel/helper/record'
import { deviceHeaders, TERMINAL_CODES } from '@/tamsel/platform/device'
import { platformName } from '@/tamsel/platform/name'
import { apiBaseCandidates, nextApiBaseCandidate, setActiveApiBase } from '@/tamsel/platform/runtime-config'
import type { Failure } from './failure-text'
import { getTenantId } from './tokens'
import type { RequestConfig, ResponseEnvelope } from './types'

const READS = ['GET', 'HEAD', 'OPTIONS']
const LINE_IS_DOWN = [0, 502, 503, 504]

const methodOf = (config: RequestConfig) => config.method?.toUpperCase() ?? 'GET'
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

export async function transmit(
  config: RequestConfig,
  base: string,
  token: string,
): Promise<{ envelope: ResponseEnvelope } | { failure: Failure }> {
  const method = methodOf(config)
  const hasBody = method !== 'GET' && method !== 'HEAD'
  const query = { ...config.params, ...(!hasBody && isRecord(config.data) && config.data) }
  try {
    const { statusCode, data } = await httpRequest({
      url: withQuery(joinApiUrl(base, config.url), query),
      method,
      header: headersFor(config, token),
      body: hasBody ? config.data : undefined,
    })
    // No list has a use for a null row, so they all end here and no page has to expect one.
    const body = withoutNullRows(data)
    if (statusCode < 400 && isEnvelope(body)) return { envelope: body }
    return { failure: { status: statusCode, body: fieldsOf(body), timedOut: false } }
  } catch (error) {
    if (!(error instanceof KitError)) throw error
    return { failure: { status: 0, body: {}, timedOut: error.errMsg.includes('timeout') } }
  }
}

/**
 * Makes the next untried API base the active one and gives the request to repeat there. Only reads move: a write that
 * got no answer may have been carried out. An absolute address has no other base, and says nothing of the active one.
 */
export function failOver(config: RequestConfig, base: string, { status }: Failure): RequestConfig | undefined {
  if (isAbsolute(config.url) || !READS.includes(methodOf(config)) || !LINE_IS_DOWN.includes(status)) return undefined
  const failed = withoutEndSlash(base)
  const tried = [...new Set([...(config.custom?.runtimeDomainTriedUrls ?? []), failed])]
  const next = nextApiBaseCandidate(apiBaseCandidates(), failed, tried)
  if (!next) return undefined
  setActiveApiBase(next)
  return { ...config, custom: { ...config.custom, runtimeDomainTriedUrls: tried, showLoading: false } }
}
