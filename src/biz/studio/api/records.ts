// What the AI-order backend answers. It gathers many providers, so one thing often has several spellings.
import type { BackendTime, Decimal } from '@/tamsel/api/values'
import type { Id, PageResult } from '@/tamsel/request'

type Fields = Record<string, unknown>

/**
 * No field is certain to be there, and the same fact may come as `resultRole` or `result_role`, so
 * a reader has to try the spellings in turn.
 */
export interface AiOrderResultItem {
  fileUrl?: string
  url?: string
  imageUrl?: string
  fileType?: string
  type?: string
  content?: string
  text?: string
  resultRole?: string
  result_role?: string
  role?: string
  label?: string
  name?: string
  title?: string
  pageUrl?: string
  page_url?: string
  pageId?: Id
  page_id?: Id
  /**
   * Convert before calculating: with the text "60", adding 1 gives "601".
   */
  expireIn?: number | string
  expire_in?: number | string
  refreshable?: boolean
}

/** One step of a one-click note. */
export interface WorkSubTask {
  /**
   * The id, index, stage and status are always declared; the other fields may be absent at each
   * stage.
   */
  id: Id
  /** The note's page, from 1. */
  taskIndex: number
  stage: 'outline' | 'image' | 'copy'
  status: 'pending' | 'processing' | 'completed' | 'failed' | 'deleted'
  label?: string
  title?: string
  prompt?: string
  fileUrl?: string
  progress?: number
  errMsg?: string
  content?: string
}

/**
 * This pair can sit at four depths of an order: on the order itself, in `data`, in `resultDetail`
 * and in `resultDetail.data`.
 */
interface Outcome {
  results?: AiOrderResultItem[]
  progress?: number | string | null
}

/** A work. Times are epoch seconds, epoch milliseconds or date text. */
export interface AiOrder {
  id?: Id
  orderId?: Id
  orderNo?: string
  taskId?: string
  type?: string
  model?: string
  featureKey?: string
  featureTitle?: string
  capabilityCode?: string
  prompt?: string
  aspectRatio?: string
  resolution?: string
  /**
   * "10" and 10 are both possible, and `===` holds them apart.
   */
  duration?: string | number
  status?: string
  /**
   * As text, "9" sorts above "100", so compare progress as a number, and expect null.
   */
  progress?: number | string | null
  progressMessage?: string
  errMsg?: string
  resultDetail?: Outcome & { finishTime?: BackendTime; data?: Outcome }
  results?: AiOrderResultItem[]
  data?: Outcome
  videoUrl?: string
  subTasks?: WorkSubTask[]
  computeAmount?: Decimal | null
  createTime?: BackendTime
  date?: BackendTime
  finishTime?: BackendTime
  publishTime?: BackendTime
  inspirationPublished?: boolean
  inspirationPublishTime?: BackendTime
  authorName?: string
  authorAvatar?: string
  /**
   * Lets undeclared fields through as `unknown`, which also means that a misspelled field name
   * still compiles.
   */
  [field: string]: unknown
}

export type AiOrderPage = PageResult<AiOrder>

/** What a submission answers; older operations answer the task id alone. */
export type CreatedOrder = string | { id?: Id; orderId?: Id; taskId?: string; record?: { id?: Id } }

export interface AiToolCategory {
  key: string
  name: string
  enabled: boolean
  description?: string
  /** The name of a glyph: "apps", "videocam". */
  icon?: string
  /**
   * May be text, as may `sort`; sorting such texts directly puts "10" before "9".
   */
  capabilityCount?: number | string
  capabilityCodes?: string[]
  sort?: number | string
  route?: string
  themeColor?: string
  backgroundColor?: string
  iconBackgroundColor?: string
  borderColor?: string
}

/**
 * A bare truth test misleads here: the number 0 is falsy, but the texts "0" and "false" are
 * truthy.
 */
type RouteStatus = string | number | boolean | null

/** One model channel of a capability. */
export interface CapabilityRoute {
  /**
   * A route may carry `id`, `routeId` or both, while an order request names it as `routeId`.
   */
  id?: Id
  routeId?: Id
  displayName?: string
  modelName?: string
  name?: string
  remark?: string
  description?: string
  apiEndpoint?: string
  skuId?: string
  defaultChannel?: boolean
  channelId?: Id
  channelCode?: string
  instanceType?: string
  /**
   * Three optional fields share this type, so a route may state its status in one of them and
   * leave out the others.
   */
  status?: RouteStatus
  enabledStatus?: RouteStatus
  routeStatus?: RouteStatus
}

/** Written by hand in the operator's console: read it with care. */
export type CapabilityInputConfig = Fields

export interface AiCapability {
  id?: Id
  code?: string
  capabilityCode?: string
  modelType?: string
  featureKey?: string
  name?: string
  displayName?: string
  modelName?: string
  subtitle?: string
  /** The kind of output. */
  type?: string
  icon?: string
  route?: string
  sort?: number
  /** A record or JSON text. */
  inputConfig?: CapabilityInputConfig | string
  /**
   * The other spelling of `inputConfig`, with the same two forms; text has to be parsed first, and
   * `JSON.parse` throws on malformed text.
   */
  input_config?: CapabilityInputConfig | string
  /**
   * Rows may be null, so filter them before reading a field.
   */
  routes?: (CapabilityRoute | null)[]
  defaultRoute?: CapabilityRoute
  defaultChannel?: boolean
  channelId?: Id
  channelCode?: string
  priceConfig?: Fields
  [field: string]: unknown
}

/**
 * Serves both the estimate and the submission. Only `inputs` is compulsory, so the types don't
 * insist that a capability or route is named.
 */
export interface CapabilityOrderRequest {
  featureKey?: string
  capabilityCode?: string
  routeId?: Id
  channelId?: Id
  channelCode?: string
  inputs: Fields
}

export interface CapabilityEstimate {
  /** "COMPUTE" for a price in compute. */
  assetType?: string
  computeAmount?: Decimal | null
  amount?: Decimal | null
  originalAmount?: Decimal | null
  memberAmount?: Decimal | null
}

/**
 * `as const` keeps 10, 20 and 30 as literal types, but the records below declare `aigcStatus` as a
 * plain number, so other values compile too.
 */
export const AIGC_STATUS = { generating: 10, generated: 20, failed: 30 } as const

/** A picture-post ("TIE_TU_HAO") or video-account ("VIDEO_ACCOUNT") task that the shopping mini program hands over. */
export interface PosterTaskHandoff {
  enrollId?: Id
  taskId?: Id
  taskType?: string
  productName?: string
  returnAppId?: string
  returnPath?: string
  returnEnvVersion?: string
  prompt?: string
  generatedImageUrls?: string[]
  taskImageUrls?: string[]
  generatedVideoUrls?: string[]
  copy?: string
  title?: string
  aigcStatus?: number
  aigcFailReason?: string
}

/**
 * Each field is required because the body is sent as it stands, with no defaults filled in as the
 * submitters do.
 */
export interface PosterTaskOrder {
  handoffToken: string
  prompt: string
  imageUrls: string[]
  aspectRatio: string
  resolution: string
  imageCount: number
}

/**
 * Just the token, title and task type are compulsory; a report of a failure can therefore go
 * without pictures or video.
 */
export interface PosterTaskReport {
  handoffToken: string
  enrollId?: Id
  aiOrderId?: Id
  aigcStatus?: number
  aigcFailReason?: string
  title: string
  copy?: string
  imageUrls?: string[]
  videoUrl?: string
  videoUrls?: string[]
  taskType: string
}

export interface WxShopProduct {
  productId?: Id
  shopAppId?: string
  title?: string
  productName?: string
  name?: string
  /**
   * Check for a list first: text has no `map` or `join`.
   */
  sellingPoint?: string | string[]
  productSellingPoint?: string
  promotionLink?: string
  shareLink?: string
  /**
   * One text or a list, like `descImg`; the three picture fields below hold a single text.
   */
  headImgs?: string[] | string
  descImg?: string[] | string
  img?: string
  image?: string
  coverImage?: string
}
