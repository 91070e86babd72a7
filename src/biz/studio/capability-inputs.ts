/**
 * Turns the values of a creation form into the inputs of a request. `buildCapabilityInputs` merges
 * groups of keys, most of them switched on by `fields`, and `compact` then removes what is missing
 * or empty. Later groups replace earlier ones with the same key, so `dynamicTextInputs`, merged
 * last, wins over a fixed input of the same name.
 */
export interface CapabilityFormValues {
  /** The inputs that the feature has; all of them when absent. */
  fields?: string[]
  /**
   * Also stands in for `text` when `fields` is absent and `text` is empty.
   */
  prompt?: string
  text?: string
  voiceId?: string
  speed?: number | string
  volume?: number | string
  pitch?: number | string
  emotion?: string
  /**
   * Goes before the first of `images` under the single-picture names.
   */
  image?: string
  /**
   * The second filled entry is also sent by itself, as `image2`, `clothingImage` and
   * `lastFrameUrl`.
   */
  images?: string[]
  maskUrl?: string
  video?: string
  audio?: string
  audioAssetId?: number | string
  audioSource?: string
  aspectRatio?: string
  resolution?: string
  /**
   * Sent without its unit: '10s' and 10 both go out as '10'.
   */
  duration?: number | string
  imageCount?: number
  generateCopywriting?: boolean
  /**
   * Sent when either `aspectRatio` or `motionMode` is listed.
   */
  fieldValue?: string
  motionMode?: string
  actionIndex?: string
  clothingIndex?: string
  sceneIndex?: string
  variant?: string
  /**
   * Keyed by input name; a key that `fields` does not list is left out.
   */
  dynamicTextInputs?: Record<string, string>
}

/**
 * Any one of these names switches on the whole picture group.
 */
const IMAGE_FIELDS = ['image', 'images', 'imageUrl', 'imageUpload', 'referenceImage']

const isGiven = (value: unknown) =>
  Array.isArray(value) ? value.length > 0 : value !== undefined && value !== null && value !== ''

/** Without what is missing or empty; `false` and 0 stay. */
export const compact = <Fields extends object>(fields: Fields) =>
  Object.fromEntries(
    Object.entries(fields)
      .map(([key, value]) => [key, Array.isArray(value) ? value.filter(isGiven) : value])
      .filter(([, value]) => isGiven(value)),
  ) as Partial<Fields>

/** "10s" → "10" */
export const secondsOf = (duration: unknown) => String(duration ?? '').replace(/s$/i, '')

/** Every provider has its own name for an input, so each value is sent under all of them. */
export function buildCapabilityInputs(form: CapabilityFormValues): Record<string, unknown> {
  // Without `fields` every name counts as listed; with several names, one match is enough.
  const lists = (...names: string[]) => !form.fields || names.some(name => form.fields?.includes(name))
  const when = (isListed: unknown, inputs: object) => (isListed ? inputs : {})
  // `under(['a', 'b'], 1)` gives `{ a: 1, b: 1 }`.
  const under = (keys: string[], value: unknown) => Object.fromEntries(keys.map(key => [key, value]))
  // For inputs whose key in the request is the same as in the form.
  const own = (...names: (keyof CapabilityFormValues)[]) =>
    Object.fromEntries(names.filter(name => lists(name)).map(name => [name, form[name]]))

  // Empty entries go first, so `['', 'p', 'c']` has 'p' as its first picture and 'c' as its
  // second.
  const images = form.images?.filter(Boolean) ?? []
  const firstImage = form.image || images[0]

  // A filled picture is sent even if no picture field is listed. Lists such as `[form.video]` may
  // hold undefined here: `compact` empties them and then drops them.
  return compact({
    ...own('prompt', 'text'),
    ...when(!form.fields, { text: form.text || form.prompt }),
    ...own('voiceId', 'speed', 'volume', 'pitch', 'emotion'),
    ...when(firstImage || lists(...IMAGE_FIELDS), {
      ...under(['image', 'imageUrl', 'image1', 'personImage', 'firstFrameUrl'], firstImage),
      ...under(['image2', 'clothingImage', 'lastFrameUrl'], images[1]),
      ...under(['images', 'imageUrls'], images),
    }),
    ...when(lists('mask'), under(['mask', 'maskUrl', 'mask_url', 'maskImageUrl'], form.maskUrl)),
    ...when(lists('videoFile'), {
      ...under(['video', 'videoFile', 'videoUrl'], form.video),
      ...under(['videos', 'videoUrls'], [form.video]),
    }),
    ...when(lists('audio'), {
      ...under(['audio', 'audioUrl', 'voiceUrl'], form.audio),
      ...under(['audios', 'audioUrls', 'audio_files'], [form.audio]),
      audioAssetId: form.audioAssetId,
      audioSource: form.audioSource,
    }),
    ...when(lists('aspectRatio'), under(['aspectRatio', 'ratio'], form.aspectRatio)),
    ...when(lists('duration'), under(['duration', 'seconds'], secondsOf(form.duration))),
    ...own('resolution', 'imageCount', 'generateCopywriting'),
    ...when(lists('generateCopywriting'), { generate_copywriting: form.generateCopywriting ? 1 : 0 }),
    ...when(lists('aspectRatio', 'motionMode'), { fieldValue: form.fieldValue }),
    ...own('motionMode', 'actionIndex', 'clothingIndex', 'sceneIndex', 'variant'),
    ...Object.fromEntries(Object.entries(form.dynamicTextInputs ?? {}).filter(([key]) => lists(key))),
  })
}
