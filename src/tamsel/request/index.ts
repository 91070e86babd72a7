import { showToast, whileLoading } from '@/kit/messages'
import { currentPage } from '@/kit/pages'
import { getActiveApiBase } from '@/tamsel/platform/runtime-config'
import { RECHARGE_PAGE } from '@/tamsel/router/paths'
import { type Failure, failureText, SERVER_TROUBLE } from './failure-text'
import { insist } from './insist'
import { sessionKeeper } from './keeper'
import { failOver, isRead, trustLine } from './line'
import { startsQuietly } from './quiet'
import { captureTokens, expireSession, FAILED_LOGIN, isRefreshCall, REFUSED_REFRESH, tokensIn } from './session'
import { transmit } from './transport'
import type { Answer, ApiClientOptions, RequestConfig, RequestCustom, ResponseEnvelope } from './types'

export * from './answer'
export { currentTone, quietly } from './quiet'
export { sendWithToken } from './session'
export { getAccessToken, getTenantId } from './tokens'
export type * from './types'

const DEFAULTS: RequestCustom = {
  auth: false,
  isToken: true,
  showLoading: true,
  loadingMsg: '加载中',
  showError: true,
  showSuccess: false,
  successMsg: '',
  returnRateLimitError: false,
  signsIn: false,
  isNumbered: false,
  isBackground: false,
}

const IN_BACKGROUND: Partial<RequestCustom> = { isBackground: true, showLoading: false, showError: false }

/** Binding a distribution user happens behind the user's back, so its failures are nothing to toast. */
const COMMISSION_BINDING_CODES = '1011007'

function announce({ code, msg }: ResponseEnvelope, custom: RequestCustom) {
  if (code === 0) {
    if (custom.showSuccess && custom.successMsg) showToast(custom.successMsg)
  } else if (String(code).includes(COMMISSION_BINDING_CODES)) {
    console.error(`分销用户绑定失败，原因：${msg}`)
  } else if (custom.showError) {
    showToast(msg || SERVER_TROUBLE, { mask: true })
  }
}

function rateLimitEnvelope({ body }: Failure): ResponseEnvelope {
  return { data: null, ...body, code: 429, msg: String(body.msg ?? body.message ?? '请求频繁，请稍后再试') }
}

/** The envelope, or a failure in place of a success that does not bring what was asked for. */
function checked(envelope: ResponseEnvelope, url: string, { signsIn, expects }: RequestCustom): ResponseEnvelope {
  const { code, data = null } = envelope
  if (code !== 0) return envelope
  if (signsIn && !tokensIn(data)) return FAILED_LOGIN
  if (!expects || data === null || expects(data)) return envelope
  console.warn(`[Request] ${url} answered in an unknown shape`)
  return { code: 500, msg: SERVER_TROUBLE, data: null }
}

/** The backend may say its "no" to a refresh with an HTTP status too. A time-out, a crowd or a crash says nothing. */
const isRefusedRefresh = (url: string, { status, body }: Failure) =>
  isRefreshCall(url) && (body.code === 401 || (status >= 400 && status < 500 && ![408, 429].includes(status)))

async function send(config: RequestConfig): Promise<Answer> {
  const custom = { ...DEFAULTS, ...config.custom }
  const session = sessionKeeper()
  if (custom.auth && !session.isLogin()) {
    if (!custom.isBackground) session.askToSignIn()
    return Promise.reject()
  }

  const base = getActiveApiBase()
  const isCounted = custom.showLoading && currentPage()?.path !== RECHARGE_PAGE
  const exchange = () => (custom.isNumbered ? insist(config, custom) : transmit(config, base, custom))
  const outcome = await (isCounted
    ? whileLoading(custom.loadingMsg, exchange, { endsWithPage: isRead(config), isModest: true })
    : exchange())

  if ('failure' in outcome) {
    const { failure } = outcome
    if (failure.status === 429 && custom.returnRateLimitError) return rateLimitEnvelope(failure)
    if (isRefusedRefresh(config.url, failure)) return Promise.reject(REFUSED_REFRESH)
    const repeat = !custom.isNumbered && failOver(config, base, failure)
    if (repeat) return send(repeat)
    if (custom.showError) showToast(failureText(failure, session.isLogin()), { mask: true })
    return false
  }

  trustLine(config, base)
  const envelope = checked(outcome.envelope, config.url, custom)
  captureTokens(config.url, envelope)
  if (envelope.code === 401)
    return isRefreshCall(config.url)
      ? Promise.reject(REFUSED_REFRESH)
      : expireSession(outcome.token, custom.isBackground)
  announce(envelope, custom)
  return envelope
}

/**
 * Every backend call. It resolves the envelope whatever its code, or `false` when none came. It rejects without a
 * reason when login is required and nobody is signed in, and with `{ code: 401 }` when the session has ended.
 */
export function request<Data = unknown>(config: RequestConfig) {
  const custom = startsQuietly() ? { ...config.custom, ...IN_BACKGROUND } : config.custom
  return send({ ...config, custom }) as Promise<Answer<Data>>
}

/** A call that answers a plain list. */
export const requestList = <Item>(config: RequestConfig) =>
  request<Item[]>({ ...config, custom: { ...config.custom, expects: Array.isArray } })

/** Like `request`, by method name and with defaults of its own. It requires login unless told otherwise. */
export function createApiClient(defaults: ApiClientOptions = {}) {
  function caller(method: RequestConfig['method']) {
    return <Data = unknown>(url: string, data?: unknown, options?: ApiClientOptions) => {
      const { noAuth, ...custom } = { ...defaults, ...options }
      return request<Data>({ url, method, data, custom: { ...custom, auth: custom.auth ?? !noAuth } })
    }
  }

  return {
    options: caller('options'),
    get: caller('get'),
    post: caller('post'),
    put: caller('put'),
    head: caller('head'),
    delete: caller('delete'),
    trace: caller('trace'),
    connect: caller('connect'),
  }
}

export const apiClient = createApiClient()
