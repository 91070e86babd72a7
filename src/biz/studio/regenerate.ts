/*
 * Rebuilds the inputs of an existing work and opens the creation page with them. The input
 * records, which may sit under several keys and as JSON text, are merged first; the draft's fields
 * are then picked from the merged inputs and from the work itself. The feature has to be settled
 * before the images, since it decides which of them are collected. The query carries the feature
 * and a refill mark, and the draft goes along as a separate argument.
 */
import { parseJsonObject } from '@/tamsel/helper/json'
import { unique } from '@/tamsel/helper/list'
import { openPage } from '@/tamsel/router'
import type { AiOrder } from './api'
import { DIALOGUE_CODE } from './catalogue'
import { firstText } from './words'
import { resolveWorkFeature } from './work-feature'
import { addressesIn, workPromptImages } from './work-references'

export const CREATION_PAGE = '/pages/ai-create/index'

type Inputs = Record<string, unknown>

/** Where the providers keep what was ordered; a later one overrides an earlier. */
const INPUT_SOURCES = [
  'inputs',
  'input',
  'inputParams',
  'requestParams',
  'requestBody',
  'providerRequest',
  'provider_request',
]

const IMAGE_INPUTS = [
  ...['images', 'imageUrls', 'urls', 'image', 'imageUrl', 'firstFrameUrl'],
  ...['image1', 'personImage', 'image2', 'clothingImage', 'image3', 'backgroundImage'],
]

export function collectWorkImages(work: AiOrder, inputs: Inputs, feature: string) {
  // An outfit takes its images by position, the person before the clothing, so just those two
  // inputs are read. Other features gather from every known place, and `unique` drops an address
  // that turns up under several keys. The order matters, as `images[0]` becomes the draft's main
  // image.
  const sources =
    feature === 'outfitCompose'
      ? [inputs.image1 || inputs.personImage || inputs.image, inputs.image2 || inputs.clothingImage]
      : [workPromptImages(work), IMAGE_INPUTS.map(key => inputs[key]), work.imageUrl]
  return unique(addressesIn(sources))
}

export function buildRegenerateDraft(work: AiOrder, wanted = '') {
  const feature = wanted || resolveWorkFeature(work)
  // With a `prompt` of "a" in `inputs` and "b" in `requestBody`, the merged prompt is "b". A later
  // null overrides as well.
  const inputs: Inputs = Object.assign({}, ...INPUT_SOURCES.map(key => parseJsonObject(work[key])))
  const images = collectWorkImages(work, inputs, feature)
  // Uses `??` because 0 is a valid index, which `firstText` would skip.
  const styleIndex = (key: string) => String(inputs[key] ?? work[key] ?? '')
  // The named fields follow the spread, so they replace raw inputs of the same name even when they
  // come out empty. An image count of 0 or one that isn't a number becomes 1.
  return {
    // Also what only some tools ask for: a mask, a text to read aloud and its voice.
    ...inputs,
    feature,
    sourceOrderId: firstText(work.id, work.orderId),
    prompt: firstText(work.prompt, inputs.prompt, inputs.text),
    image: firstText(images[0], work.imageUrl, inputs.image, inputs.imageUrl),
    images,
    // The work's own address is that of what it has made, as a rule.
    video: firstText(inputs.video, inputs.videoUrl, inputs.videoFile, inputs.originalVideo, work.videoUrl),
    audio: firstText(inputs.audio, inputs.audioUrl, inputs.voiceUrl, work.audioUrl),
    aspectRatio: firstText(work.aspectRatio, inputs.aspectRatio, inputs.ratio, inputs.aspect_ratio),
    resolution: firstText(work.resolution, inputs.resolution, inputs.image_size, inputs.imageSize),
    duration: firstText(work.videoDuration, work.duration, inputs.duration, inputs.videoDuration),
    imageCount: Number(inputs.imageCount || inputs.n || work.imageCount) || 1,
    fieldValue: firstText(work.fieldValue, inputs.fieldValue),
    model: firstText(work.rawModel, work.originalModel, work.model, inputs.model),
    variant: firstText(work.variant, inputs.variant),
    motionMode: firstText(inputs.motionMode, work.fieldValue, inputs.fieldValue),
    actionIndex: styleIndex('actionIndex'),
    clothingIndex: styleIndex('clothingIndex'),
    sceneIndex: styleIndex('sceneIndex'),
  }
}

/** @public */
export type RegenerateDraft = ReturnType<typeof buildRegenerateDraft>

/** Opens the creation page, filled in as this work was. */
export function regenerateWork(work: AiOrder) {
  const draft = buildRegenerateDraft(work)
  const { feature, model } = draft
  // For other models this is false, which spreads to nothing, so the query has no
  // `capabilityCode`.
  const capability = model === DIALOGUE_CODE && { capabilityCode: model }
  void openPage(CREATION_PAGE, { feature, refill: 1, ...capability }, draft)
}
