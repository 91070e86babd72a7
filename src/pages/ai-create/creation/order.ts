// The form as the backend wants it: for a price, and for the order itself.
import { type CapabilityOrderRequest, ThirdPartyApi } from '@/biz/studio/api'
import type { EstimateQuery } from '@/biz/studio/api/capabilities'
import { buildCapabilityInputs, compact, secondsOf } from '@/biz/studio/capability-inputs'
import { toFiniteOrNull } from '@/biz/studio/work-amount'
import { ratioFieldValue } from '@/biz/studio/work-labels'
import { type CreationForm, VOICE_PARAMETERS } from './form'
import type { DialoguePair } from './media-lists'
import type { CreationRules } from './rules'

const PRICED_BY_COUNT = ['xhs-oneclick', 'product-detail-page']

const promptToSend = (rules: CreationRules, { prompt }: CreationForm) =>
  (rules.isNoteLinkMode && ThirdPartyApi.extractFirstHttpUrl(prompt)) || prompt.trim()

const fieldValueOf = (rules: CreationRules, form: CreationForm) =>
  rules.hasField('motionMode') ? form.motionMode : ratioFieldValue(form.aspectRatio)

export function buildCapabilityOrderRequest(
  rules: CreationRules,
  form: CreationForm,
  pair?: DialoguePair,
): CapabilityOrderRequest {
  const { query, selectedRoute: route } = rules
  const inputs = buildCapabilityInputs({
    ...form,
    ...Object.fromEntries(VOICE_PARAMETERS.map(({ field }) => [field, toFiniteOrNull(form[field].trim())])),
    ...(pair && { image: pair.image, images: [pair.image], audio: pair.audio, duration: pair.duration }),
    fields: rules.activeFields,
    prompt: promptToSend(rules, form),
    fieldValue: fieldValueOf(rules, form),
  })
  return {
    ...compact({
      featureKey: rules.config.key,
      capabilityCode: rules.requestCapabilityCode || rules.selectedModelType || rules.modelCode,
      routeId: query.routeId || route.id || route.routeId,
      channelId: route.channelId,
      channelCode: route.channelCode,
    }),
    inputs: compact({ ...inputs, templateId: query.templateId }),
  }
}

export const ownEstimateQuery = ({ hasField, modelCode }: CreationRules, form: CreationForm): EstimateQuery => ({
  model: modelCode,
  duration: (hasField('duration') && secondsOf(form.duration)) || undefined,
  resolution: (hasField('resolution') && form.resolution) || undefined,
  imageCount: hasField('imageCount') || PRICED_BY_COUNT.includes(modelCode) ? form.imageCount : undefined,
})

export const videoOrder = (rules: CreationRules, form: CreationForm) => ({
  prompt: promptToSend(rules, form),
  model: rules.selectedModelType || rules.modelCode,
  image: form.image,
  video: form.video,
  fieldValue: fieldValueOf(rules, form),
  duration: secondsOf(form.duration),
  aspectRatio: form.aspectRatio,
  // Without such a field the form's value was neither shown nor priced.
  resolution: (rules.hasField('resolution') && form.resolution) || '720p',
})

/** Orders a feature that has no capability. The method's name comes from outside, so it only chooses among these. */
export function submitOwnOrder(rules: CreationRules, form: CreationForm) {
  const { image, images, audio, video, aspectRatio, resolution, imageCount } = form
  const { actionIndex, clothingIndex, sceneIndex } = form
  const { model, duration } = videoOrder(rules, form)
  const prompt = form.prompt.trim()
  switch (rules.activeMethod) {
    case 'generateVideo':
      return ThirdPartyApi.generateVideo(videoOrder(rules, form))
    case 'generateImage':
      return ThirdPartyApi.generateImage({ prompt, model, images, aspectRatio, resolution, imageCount })
    case 'generateTvc':
      return ThirdPartyApi.generateTvc({ prompt, image, aspectRatio, duration })
    case 'generateDigitalHuman':
      return ThirdPartyApi.generateDigitalHuman({ prompt, image, audio })
    case 'generateDigitalHumanDubbing':
      return ThirdPartyApi.generateDigitalHumanDubbing({ video, prompt })
    case 'generatePayNewYear':
      return ThirdPartyApi.generatePayNewYear({ prompt, image, actionIndex, clothingIndex, sceneIndex })
    case 'generateImageToText':
      return ThirdPartyApi.generateImageToText({ prompt, imageUrl: image })
    case 'watermarkRemove':
      return ThirdPartyApi.watermarkRemove({ prompt })
    case 'promptReverse':
      return ThirdPartyApi.promptReverse({ prompt, imageUrl: image })
    case 'generateClothingExtract':
      return ThirdPartyApi.generateClothingExtract({ image })
    case 'xhsRewrite':
      return ThirdPartyApi.xhsRewrite({ prompt })
    case 'xhsOneclick':
      return ThirdPartyApi.xhsOneclickGenerate({ prompt, images, aspectRatio, resolution, imageCount })
    default:
      return ThirdPartyApi.xhsGenerate({ prompt })
  }
}
