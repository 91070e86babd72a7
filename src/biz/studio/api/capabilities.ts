/*
 * Reads the catalogue of AI capabilities, prices an order and submits it. The reads and estimates
 * go through `readAi` and stay quiet, while submitting goes through `postAiOrder`, which blocks
 * the page and toasts. Estimate and submission take the same request, so a caller can price
 * exactly what it then orders.
 */
import { readAi, withGivenQuery } from './client'
import { postAiOrder } from './post-order'
import type { AiCapability, AiToolCategory, CapabilityEstimate, CapabilityOrderRequest } from './records'

export interface CapabilityQuery {
  appKey?: string
  capabilityCode?: string
  featureKey?: string
}

export interface EstimateQuery {
  model: string
  duration?: string
  resolution?: string
  imageCount?: number
}

/**
 * The empty header displaces `askAi`'s default `Accept`.
 */
const ESTIMATE = { method: 'POST', header: {}, fallback: '获取预估金额失败' }

/**
 * Blank filters are dropped: `{ appKey: '', featureKey: 'x' }` sends `featureKey` alone.
 */
const requestCapability = <Data>(path: string, query?: object) =>
  readAi<Data>(withGivenQuery(`/ai/order/capability/${path}`, query), { fallback: '获取AI功能配置失败' })

export const capabilities = {
  getCapabilityHomeList: () => requestCapability<AiCapability[]>('home-list'),
  getCapabilityList: (query?: object) => requestCapability<AiCapability[]>('list', query),
  getToolCategoryList: (query?: object) => requestCapability<AiToolCategory[]>('categories', query),
  getCapabilityDetail: (query: CapabilityQuery) => requestCapability<AiCapability | null>('detail', query),

  /** For a feature that the backend has no capability for. */
  estimateAmount: ({ model, duration, resolution, imageCount }: EstimateQuery) =>
    readAi<CapabilityEstimate | null>('/ai/order/estimate/amount', {
      ...ESTIMATE,
      body: { model, duration, resolution, imageCount },
      only0: true,
      words: ['msg'],
    }),
  // Takes code 200 as well as 0, unlike `estimateAmount`.
  estimateCapabilityAmount: (body: CapabilityOrderRequest) =>
    readAi<CapabilityEstimate | null>('/ai/order/capability/estimate', { ...ESTIMATE, body }),
  submitCapabilityOrder: (body: CapabilityOrderRequest) => postAiOrder('capability/submit', body),
}
