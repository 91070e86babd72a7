import type { AiCapability, CapabilityRoute } from '@/biz/studio/api'
import { capabilityCodeOf, isVisual, normalizeCapabilityFields, resolveOutputType } from '@/biz/studio/capability-kind'
import type { AiModelOption } from '@/biz/studio/catalogue'
import { itemsOf } from '@/tamsel/helper/list'
import { isRecord } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { cleanedDescription, cleanedName } from './display-names'

export interface ModelOption extends AiModelOption {
  key: string
  name: string
  modelType: string
  badge: string
}

const DEFAULT_BADGE = '默认'

/** The picture model under its former name is the same one. */
export const presentModelCode = (code: unknown) => (code === 'nanoBanana2' ? 'gpt-image2' : textOf(code))

/** 5 → "5s" */
export const withSeconds = (duration: unknown) => textOf(duration).replace(/([^s])$/i, '$1s')

export const textsOf = (list: unknown) => itemsOf(list).map(textOf).filter(Boolean)

/** The console stores options as a list or as a record of them. */
export const optionsIn = (value: unknown): AiModelOption[] =>
  (isRecord(value) ? Object.values(value) : itemsOf(value)).filter(isRecord)

export function normalizeModelOption(option: AiModelOption, index: number): ModelOption {
  const modelType = presentModelCode(option.modelType || option.code || option.model || option.value)
  const defaultRoute = option.defaultRoute as CapabilityRoute | undefined
  const route = option.route || defaultRoute
  const imageCountOptions = textsOf(option.imageCountOptions || option.countOptions || option.nOptions)
  return {
    ...option,
    key: textOf(option.key) || modelType || `model-${index}`,
    modelType,
    name: cleanedName(
      option.displayName || option.name || option.label || option.title || modelType,
      `模型${index + 1}`,
    ),
    desc: cleanedDescription(option.desc || option.description || option.subtitle),
    badge: textOf(option.badge),
    priceText: textOf(option.priceText || option.priceLabel || option.priceHint),
    capabilityCode: presentModelCode(option.capabilityCode || option.capability),
    route,
    routeId: option.routeId || route?.id || route?.routeId || defaultRoute?.id || defaultRoute?.routeId,
    channelId: option.channelId || route?.channelId || defaultRoute?.channelId,
    channelCode: option.channelCode || route?.channelCode || defaultRoute?.channelCode,
    aspectRatioOptions: textsOf(option.aspectRatioOptions || option.ratioOptions),
    resolutionOptions: textsOf(option.resolutionOptions),
    durationOptions: textsOf(option.durationOptions).map(withSeconds),
    imageCountOptions,
    defaultDuration: withSeconds(option.defaultDuration || option.duration),
    defaultImageCount: textOf(option.defaultImageCount || option.defaultCount),
    fields: Array.isArray(option.fields)
      ? normalizeCapabilityFields(option.fields, resolveOutputType(option))
      : undefined,
    maxCountText: imageCountOptions.length > 0 ? `最多${imageCountOptions.at(-1)}张` : '按张计费',
  }
}

function isOffered(route: CapabilityRoute | null): route is CapabilityRoute {
  const status = textOf(route?.status ?? route?.enabledStatus ?? route?.routeStatus).toLowerCase()
  return Boolean(route?.id || route?.routeId) && ['', '0', 'enable', 'enabled', 'true'].includes(status)
}

/** A picture or video capability's channels, as models to choose from. */
export function routeOptions(capability: AiCapability): AiModelOption[] {
  if (!isVisual(resolveOutputType(capability))) return []
  const code = presentModelCode(capabilityCodeOf(capability))
  return itemsOf<CapabilityRoute | null>(capability.routes)
    .filter(isOffered)
    .map((route, index) => {
      const { displayName, modelName, name, remark, description, apiEndpoint, skuId } = route
      const ownName = displayName || modelName || name || remark || description || apiEndpoint || skuId
      return {
        key: `route-${route.id || route.routeId}`,
        name: cleanedName(ownName, capability.name || `模型${index + 1}`),
        modelType: code,
        capabilityCode: code,
        desc: cleanedDescription(description || remark, capability.subtitle),
        badge: route.defaultChannel ? DEFAULT_BADGE : '',
        route,
        instanceType: route.instanceType,
      }
    })
}

export const isDefaultModel = (option: ModelOption) =>
  option.badge === DEFAULT_BADGE || Boolean(option.route?.defaultChannel || option.defaultChannel)
