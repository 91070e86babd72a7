// The AI-order backend is called past the request layer, but for the token: a fixed base, no failover, no login popup.
import { KitError } from '@/kit/error'
import { showToast } from '@/kit/messages'
import { type HttpRequest, httpRequest } from '@/kit/network'
import { API_BASE_PATH, DEFAULT_API_HOST } from '@/tamsel/config'
import { withQuery } from '@/tamsel/helper/query'
import { fieldsOf, withoutNullRows } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { TERMINAL_CODES } from '@/tamsel/platform/device'
import { platformName } from '@/tamsel/platform/name'
import { getTenantId, isRefusalCode, Refusal, sendWithToken } from '@/tamsel/request'

export const AI_API_BASE = API_BASE_PATH.includes('http') ? API_BASE_PATH : DEFAULT_API_HOST + API_BASE_PATH

export const LOGIN_REQUIRED = 401
export const JSON_CONTENT = { 'Content-Type': 'application/json' }
export const NO_CONNECTION = '网络错误，请检查网络连接'

export function toBearerToken(token: string) {
  const text = textOf(token)
  return /^bearer\s/i.test(text) ? text : `Bearer ${text}`
}

const resolveTerminalCode = () => TERMINAL_CODES[platformName()] ?? 0

export const aiHeaders = (token: string) => ({
  Authorization: toBearerToken(token),
  terminal: String(resolveTerminalCode()),
  'tenant-id': String(getTenantId()),
})

export interface AiCall extends Pick<HttpRequest, 'method' | 'body'> {
  /** Beside those that every call carries. */
  header?: Record<string, string>
}

export interface AiAnswer {
  code?: number
  msg?: string
  message?: string
  data?: unknown
}

export async function askAi(path: string, { header = { Accept: '*/*' }, ...call }: AiCall = {}) {
  const response = await sendWithToken(token =>
    httpRequest({ ...call, url: AI_API_BASE + path, header: { ...aiHeaders(token), ...header } }),
  )
  const answer: AiAnswer = fieldsOf(withoutNullRows(response.data))
  return { ...answer, statusCode: response.statusCode }
}

export const isGranted = ({ code }: AiAnswer) => code === 0 || code === 200
export const wordsOf = ({ msg, message }: AiAnswer, fallback: string) => msg || message || fallback

/** It leaves open what became of the call: a gateway has given up waiting for the backend, or that has crashed. */
export class StrayAnswer extends Error {}

/** Only the backend's own "no" is a `Refusal`: an old token says nothing of the work. */
export function answerError(code: number | undefined, words: string) {
  if (code === LOGIN_REQUIRED) return Object.assign(new Error(words), { code })
  return code !== undefined && isRefusalCode(code) ? new Refusal(code, words) : new StrayAnswer(words)
}

export const isUnanswered = ({ reason }: KitError) => /network|no answer/.test(reason)

export function aiRequestErrorText(failure: KitError, fallback = '生成失败') {
  if (isUnanswered(failure)) return NO_CONNECTION
  return failure.reason.includes('timeout') ? '请求超时，请重试' : failure.reason || fallback
}

/** Says what is wrong, and rejects with it. */
export function complain(text: string) {
  showToast(text)
  return Promise.reject(new Error(text))
}

interface Reading extends AiCall {
  fallback: string
  /** Some older operations know no success but code 0. */
  only0?: boolean
  /** The answer's fields that may hold its words, in order. */
  words?: ('msg' | 'message')[]
  /** A lost connection rejects with words for the user, instead of the kit's own failure. */
  explains?: boolean
}

/** A quiet call: no indicator and no toast. */
export async function readAi<Data>(path: string, reading: Reading) {
  const { fallback, only0, words = ['msg', 'message'], explains, ...call } = reading
  const answer = await askAi(path, call).catch((failure: unknown) => {
    throw explains && failure instanceof KitError ? new Error(aiRequestErrorText(failure, fallback)) : failure
  })
  if (only0 ? answer.code === 0 : isGranted(answer)) return answer.data as Data
  throw answerError(answer.code, words.map(field => answer[field]).find(Boolean) ?? fallback)
}

const keeping = (query: object, isKept: (value: unknown) => unknown) =>
  Object.fromEntries(Object.entries(query).filter(([, value]) => isKept(value)))

const isGiven = (value: unknown) => value !== undefined && value !== null && value !== ''

/** 0 and `false` are sent. */
export const withGivenQuery = (path: string, query: object = {}) => withQuery(path, keeping(query, isGiven))
export const withTruthyQuery = (path: string, query: object) => withQuery(path, keeping(query, Boolean))
