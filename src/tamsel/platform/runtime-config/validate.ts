/*
 * Turns an unknown value into a RuntimeDomainConfig with normalised addresses, or throws an error
 * that begins with the label of the field at fault. Lists and single addresses both pass through
 * validateDomainUrl, which relies on parseDomainUrl for the parts. Optional addresses may be
 * absent and become empty; an unusable time-out falls back to the default instead of throwing.
 */
import { isRecord } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'

export interface RuntimeDomainConfig {
  revision: number
  apiBaseUrls: string[]
  websocketUrls: string[]
  h5BaseUrl: string
  connectTimeoutMs: number
}

type Protocol = 'https:' | 'wss:'

export const DEFAULT_CONNECT_TIMEOUT_MS = 2500
const MOST_URLS = 5
const LONGEST_URL = 2048

function fail(label: string, fault: string): never {
  throw new Error(label + fault)
}

/** Stricter than the browser's parser, and it leaves the host exactly as written. */
export function parseDomainUrl(url: string, label: string) {
  // The host group takes all up to the first slash, user name and port included, so that the
  // checks below can tell those faults apart.
  const [, scheme, host, path = ''] = /^([a-z][a-z0-9+.-]*):\/\/([^/?#]+)(\/[^?#]*)?$/i.exec(url) ?? []
  if (!scheme || !host) fail(label, '格式错误')
  if (host.includes('@')) fail(label, '不能包含凭据')
  const authority = /^(?:\[[0-9a-f:.]+\]|[a-z0-9.-]+)(?::(\d+))?$/i.exec(host)
  if (!authority) fail(label, '缺少域名')
  // Without a port this is NaN, which is not above the limit, so the address passes.
  if (Number(authority[1]) > 65535) fail(label, '格式错误')
  return { protocol: `${scheme.toLowerCase()}:`, host, path }
}

export function validateDomainUrl(value: unknown, allowed: Protocol, label: string) {
  const url = textOf(value)
  if (!url) fail(label, '不能为空')
  if (url.length > LONGEST_URL) fail(label, '过长')
  // Asked before parsing, whose pattern would refuse these too, but only as malformed.
  if (url.includes('?')) fail(label, '不能包含查询参数')
  if (url.includes('#')) fail(label, '不能包含片段')
  const { protocol, host, path } = parseDomainUrl(url, label)
  if (protocol !== allowed) fail(label, allowed === 'https:' ? '必须使用 HTTPS' : '必须使用 WSS')
  // Dropping the trailing slashes makes "/app-api///" and "/app-api" equal, which the removal of
  // duplicates in a list depends on.
  return `${protocol}//${host}${path.replace(/\/+$/, '')}`
}

export function validateDomainList(value: unknown, allowed: Protocol, label: string, required: boolean) {
  // A required list that is absent stays undefined and fails the array check; an optional one
  // becomes empty.
  const list = required ? value : (value ?? [])
  if (!Array.isArray(list)) fail(label, '必须是数组')
  if (required && list.length === 0) fail(label, '不能为空')
  if (list.length > MOST_URLS) fail(label, `最多配置 ${MOST_URLS} 个`)
  return [...new Set(list.map(url => validateDomainUrl(url, allowed, label)))]
}

function connectTimeout(value: unknown) {
  const ms = Number(value)
  // Zero and NaN are falsy and give the default, as infinity does. A negative number is clamped:
  // -3 becomes 500.
  return ms && Number.isFinite(ms) ? Math.min(Math.max(Math.round(ms), 500), 10_000) : DEFAULT_CONNECT_TIMEOUT_MS
}

export function validateRuntimeDomainConfig(raw: unknown): RuntimeDomainConfig {
  if (!isRecord(raw)) fail('运行时域名配置', '格式错误')
  const revision = Number(raw.revision)
  if (!Number.isInteger(revision) || revision <= 0) fail('运行时域名配置 revision ', '格式错误')
  return {
    revision,
    apiBaseUrls: validateDomainList(raw.apiBaseUrls, 'https:', 'API 域名', true),
    websocketUrls: validateDomainList(raw.websocketUrls, 'wss:', 'WebSocket 域名', false),
    h5BaseUrl: raw.h5BaseUrl ? validateDomainUrl(raw.h5BaseUrl, 'https:', 'H5 域名') : '',
    connectTimeoutMs: connectTimeout(raw.connectTimeoutMs),
  }
}
