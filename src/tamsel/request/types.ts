/** Every backend answer. `code` 0 is success; `msg` is a text for the user. */
export interface ResponseEnvelope<Data = unknown> {
  code: number
  msg: string
  data: Data
}

/** What an operation resolves: the envelope, or `false` when no usable answer came. */
export type Answer<Data = unknown> = ResponseEnvelope<Data> | false

/** The backend gives most ids as numbers and the long ones as text. Compare them with `sameId`. */
export type Id = number | string

/** A type alias, not an interface, so that it also passes where any record of fields is asked for. */
export type PageQuery = { pageNo: number; pageSize: number }

export interface PageResult<Item> {
  list: Item[]
  total: number
}

export interface RequestCustom {
  /** Login required: a logged-out user gets the login popup and nothing is sent. */
  auth: boolean
  /** Attach the access token when there is one. */
  isToken: boolean
  showLoading: boolean
  loadingMsg: string
  showError: boolean
  showSuccess: boolean
  successMsg: string
  /** Hand HTTP 429 back as an envelope with `code` 429 instead of failing. */
  returnRateLimitError: boolean
  /** The answer must bring tokens: without them it is a failure, whatever its code says. */
  signsIn: boolean
  /** A write whose body carries a request number: sent again, it does nothing twice. See `NUMBERED`. */
  isNumbered: boolean
  /** Nobody has asked for it, so a session that has ended asks nobody to sign in. `quietly` says so of what it starts. */
  isBackground: boolean
  /** What `data` must look like, if there is any. A success that brings something else counts as a server's fault. */
  expects?: (data: unknown) => boolean
  /** The API bases this request has tried in vain; written by the failover only. */
  runtimeDomainTriedUrls?: string[]
}

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE' | 'HEAD' | 'OPTIONS' | 'TRACE' | 'CONNECT'

export interface RequestConfig {
  /**
   * The path below the API base, with or without a leading "/"; it may carry a query of its own. An absolute address
   * is asked as it stands. It gets the member's token too, so it must be one of ours.
   */
  url: string
  method?: Method | Lowercase<Method>
  /** Query fields. `null` and `undefined` stay at home; a list repeats its key. */
  params?: object
  /** Query fields for GET, the JSON body for every other method. */
  data?: unknown
  header?: Record<string, string>
  custom?: Partial<RequestCustom>
}

export type ApiClientOptions = Partial<RequestCustom> & { noAuth?: boolean }

export interface SessionTokens {
  accessToken: string
  refreshToken: string
  expiresTime: number | string
}
