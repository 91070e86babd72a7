/*
 * Works out what an order costs, for the estimates here and for the orders that are placed, so
 * both rest on the same sum. Tools with a capability start from their own base price and chosen
 * route, other features from what the model's name tells.
 */
import Big from 'big.js'
import type { CapabilityOrderRequest } from '@/biz/studio/api/records'
import { type Call, defineArea, refuse } from '../core/area'
import { findTool } from './tools'

export type Inputs = Record<string, unknown>

/**
 * Written as strings so that Big takes the decimals exactly.
 */
const BASE_PRICES = { image: '12.5', video: '60', text: '2' }
const RESOLUTION_FACTORS: Record<string, string> = { '1k': '0.6', '4k': '1.5', '480p': '0.6', 1080: '1.5' }
/** The second channel of a picture tool is the finer one. */
const ROUTE_FACTORS = ['1', '1.6']

/**
 * Keeps the count between 1 and 10: a missing or unreadable one gives 1, and 25 gives 10.
 */
export const countOf = ({ imageCount }: Inputs) => Math.min(10, Math.max(1, Number(imageCount) || 1))

function priceOf(base: string | Big, inputs: Inputs) {
  // The base price covers a duration of 10, which also stands in for a missing one; 15 costs 1.5
  // times as much.
  const tens = Big(Number(inputs.duration) || 10).div(10)
  const factor = RESOLUTION_FACTORS[String(inputs.resolution)] ?? 1
  // Three pictures at 4k cost 12.5 × 3 × 1 × 1.5 = 56.25. An unlisted resolution leaves the price
  // alone.
  return Big(base).times(countOf(inputs)).times(tens).times(factor).round(2)
}

export function orderedTool(request: CapabilityOrderRequest) {
  const tool = findTool(request) ?? refuse(1040001001, '该能力不存在或已下线')
  const routeAt = request.routeId
    ? (tool.routes ?? []).findIndex(route => String(route?.id) === String(request.routeId))
    : 0
  // An unknown route gives -1 and is refused, as is one with status 1. Without a routeId the first
  // route counts, and a tool with no routes passes.
  if (routeAt < 0 || tool.routes?.[routeAt]?.status === 1) refuse(1040001002, '所选模型暂不可用')
  return { tool, price: priceOf(Big(tool.priceConfig.base).times(ROUTE_FACTORS[routeAt] ?? 1), request.inputs) }
}

/** The price of a feature that has no capability, by what its model's name tells. */
export function modelPrice(model: string, inputs: Inputs) {
  // Tested first and returned flat, so count and duration do not matter. Further down,
  // image-to-text would be priced as a picture.
  if (/text$|reverse|watermark|xhs-(rewrite|generate)|audio/.test(model)) return Big(BASE_PRICES.text)
  const isVideo = /video|tvc|talk|human|xskill|qc-|head-tail|new-year/.test(model)
  return priceOf(isVideo ? BASE_PRICES.video : BASE_PRICES.image, inputs)
}

const estimate = (price: Big) => ({ assetType: 'COMPUTE', amount: price.toNumber() })

export default defineArea({
  operations: {
    'POST /ai/order/capability/estimate': ({ body }: Call<CapabilityOrderRequest>) => estimate(orderedTool(body).price),
    'POST /ai/order/estimate/amount': ({ body }: Call<Inputs>) => estimate(modelPrice(String(body.model), body)),
  },
})
