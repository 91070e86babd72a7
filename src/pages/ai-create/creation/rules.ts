// What the form shows and demands, for the model and the variant that are chosen.
import type { CapabilityRoute } from '@/biz/studio/api'
import { type CreationSettings, DIALOGUE_CODE } from '@/biz/studio/catalogue'
import { isFieldRequired } from '@/biz/studio/config-rules'
import { itemsOf, range, unique } from '@/tamsel/helper/list'
import { isDialogueTemplate } from './entry'
import type { CreationFeature, CreationFeatureConfig } from './feature-config'
import { type ModelOption, presentModelCode, textsOf, withSeconds } from './model-options'
import { MOST_PRODUCT_PICTURES, SHOP_SOURCE } from './shop-product'
import { resolveDynamicTextFields } from './text-fields'

/**
 * Variants whose value is itself a method. Other variants leave the configured method as it is.
 */
const VARIANT_METHODS = ['xhsRewrite', 'xhsGenerate']

/** These methods run on one model, whatever is configured. */
const FIXED_MODELS = new Map([
  ['xhsRewrite', 'xhs-rewrite'],
  ['xhsOneclick', 'xhs-oneclick'],
  ['xhsGenerate', 'xhs-generate'],
  ['watermarkRemove', 'watermark-remove'],
  ['promptReverse', 'prompt-reverse'],
])
/**
 * Unlike the fixed models, these give way to a model type that the selected model or the feature
 * states.
 */
const USUAL_MODELS = new Map([
  ['generateTvc', 'tvc'],
  ['generateDigitalHuman', 'digital-human'],
  ['generateDigitalHumanDubbing', 'infinite-talk2'],
  ['generatePayNewYear', 'pay-new-year'],
  ['generateImageToText', 'image-to-text'],
  ['generateClothingExtract', 'clothing-extract'],
])

/**
 * false and 0 count as set, so a model can switch off what the feature switches on. Null,
 * undefined, an empty text and an empty list do not.
 */
const isSet = (value: unknown) => (Array.isArray(value) ? value.length > 0 : (value ?? '') !== '')

/**
 * The model's own route comes first, then one built from its ids, then the feature's. The result
 * is at least an empty object, so callers can read its fields directly.
 */
function routeOf(model: ModelOption | undefined, config: CreationFeatureConfig): CapabilityRoute {
  const { route, routeId, channelId, channelCode } = model ?? {}
  const made = routeId || channelId || channelCode ? { id: routeId, routeId, channelId, channelCode } : undefined
  return route ?? made ?? config.route ?? {}
}

/**
 * Works from its arguments alone and keeps no state, so a change of model or variant needs a new
 * call. The steps build on each other: optionValue needs the selected model, activeFields needs
 * optionValue, and the method and demands need both.
 */
export function creationRules(feature: CreationFeature, { modelKey = '', variant = '' } = {}) {
  const { query, currentFeature, capability, config, availableModels } = feature
  // A key that is not on offer falls back to the first model. Without any models this is
  // undefined, and optionValue then reads the feature's settings.
  const selectedModel = availableModels.find(({ key }) => key === modelKey) ?? availableModels[0]
  /** The model's setting, else the feature's. */
  const optionValue = <Name extends keyof CreationSettings>(name: Name): CreationSettings[Name] =>
    selectedModel && isSet(selectedModel[name]) ? selectedModel[name] : config[name]

  // A capability object without any id or code counts as none, which also keeps isDialogueFeature
  // off.
  const hasCapability = Boolean(
    capability?.id || capability?.featureKey || capability?.code || capability?.capabilityCode,
  )
  // Only the first filled one of the three is compared, so another capabilityCode hides a dialogue
  // modelType. The template is looked at in any case.
  const asksForDialogue =
    (query.capabilityCode || query.modelType || query.feature)?.toLowerCase() === DIALOGUE_CODE ||
    isDialogueTemplate(query.templateId)
  const isShopProductEntry = query.source === SHOP_SOURCE
  const isVideoFeature = currentFeature === 'video' || config.key === 'video'
  // For a shop product on the video page the video file is no field, so videoRequired is false
  // there as well.
  const activeFields = unique(textsOf(optionValue('fields'))).filter(
    name => !(name === 'videoFile' && isShopProductEntry && currentFeature === 'video'),
  )
  const hasField = (name: string) => activeFields.includes(name)
  // A demand holds unless the setting is exactly false; a missing one demands too. Video features
  // make none of these demands, so their minImages is 0 and their picture is optional.
  const demands = (flag: keyof CreationSettings) => !isVideoFeature && optionValue(flag) !== false

  // A variant counts only where the feature has that field; elsewhere a leftover value changes
  // nothing.
  const activeMethod = hasField('variant') && VARIANT_METHODS.includes(variant) ? variant : config.method
  const selectedModelType = presentModelCode(optionValue('modelType'))
  const capabilityCode = capability?.capabilityCode || capability?.code || capability?.modelType
  const leastRoom = isShopProductEntry && currentFeature === 'xhsOneclick' ? MOST_PRODUCT_PICTURES : 1
  // A maximum that is missing or no number becomes 1. For a shop product's one-click note, 3 is
  // raised to 6, while 9 stays 9.
  const maxImages = Math.max(Number(optionValue('maxImages')) || 1, leastRoom)
  const imageSlots = textsOf(config.imageSlots)
  const imageCounts = textsOf(optionValue('imageCountOptions'))
  const variants = itemsOf<NonNullable<typeof config.variants>[number]>(config.variants)

  // The feature is spread first, so that the derived values win over its own of the same name.
  // Slots are used only if all fit: two named slots with a maxImages of 1 give a free list.
  // Likewise modelCode takes the fixed model first, so 'xhsRewrite' ignores the selected type,
  // whereas 'generateTvc' becomes 'tvc' only without one.
  return {
    ...feature,
    selectedModel,
    selectedModelType,
    selectedRoute: routeOf(selectedModel, config),
    requestCapabilityCode: presentModelCode(selectedModel?.capabilityCode || capabilityCode || config.modelType),
    modelCode: FIXED_MODELS.get(activeMethod) || selectedModelType || USUAL_MODELS.get(activeMethod) || config.key,
    variants,
    selectedVariant: variants.find(({ value }) => value === variant) ?? variants[0],
    optionValue,
    activeFields,
    hasField,
    activeMethod,
    textFields: resolveDynamicTextFields(activeFields, selectedModel, config),

    hasCapability,
    // Only a capability can order pairs. Without it the form asks for the one picture and sound that will be sent.
    isDialogueFeature: hasCapability && asksForDialogue,
    isNoteLinkMode: activeMethod === 'xhsRewrite',
    isVideoFeature,
    isShopProductEntry,
    isVariantEntry: Boolean(query.variant) && ['women-studio', 'home-tools'].includes(query.source || 'women-studio'),

    maxImages,
    minImages: hasField('images') && demands('imagesRequired') ? Number(optionValue('minImages') ?? 1) : 0,
    imageSlots,
    slotMode: !isShopProductEntry && imageSlots.length > 0 && imageSlots.length <= maxImages,
    imageOptional: !demands('imageRequired'),
    audioRequired: hasField('audio') && demands('audioRequired'),
    videoRequired: hasField('videoFile') && demands('videoRequired'),
    audioConsentRequired: demands('audioConsentRequired'),
    promptRequired: isFieldRequired(selectedModel, 'prompt', isFieldRequired(config, 'prompt')),
    textRequired: config.textRequired !== false,
    voiceIdRequired: config.voiceIdRequired !== false,

    aspectRatioOptions: textsOf(optionValue('aspectRatioOptions')),
    resolutionOptions: textsOf(optionValue('resolutionOptions')),
    durationOptions: textsOf(optionValue('durationOptions')).map(withSeconds),
    imageCountOptions: imageCounts.length > 0 ? imageCounts : range(1, 10).map(String),
    voiceIdOptions: textsOf(optionValue('voiceIdOptions')),
    emotionOptions: textsOf(optionValue('emotionOptions')),
  }
}

export type CreationRules = ReturnType<typeof creationRules>
