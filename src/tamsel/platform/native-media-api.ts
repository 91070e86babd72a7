// The kit's media calls as an Android host answers them. Whatever the host cannot do goes back to the kit's own call.
import { isCancellation, KitError } from '@/kit/error'
import type { ChooseMediaOptions, MediaCalls, MediaType } from '@/kit/media'
import { chooseMediaSource } from './media-source'
import { hasBridgeMethod } from './native-host/bridge'
import { isBridgeUnavailable } from './native-host/errors'
import { pickImages, saveToNativeGallery } from './native-host/gallery'
import { MEDIA_SOURCE_CAMERA, pickerErrorMessage, saveResultOf } from './native-host/media-values'

/** In the kit's own form, with a `message` that can be shown. */
function choiceFailure(call: string, error: unknown) {
  if (isCancellation(error)) return new KitError(call, 'cancel')
  const message = pickerErrorMessage(error)
  return Object.assign(new KitError(call, message, { cause: error }), { message })
}

export function nativeMediaCalls(own: MediaCalls): MediaCalls {
  async function choose(call: 'chooseImage' | 'chooseMedia', options: ChooseMediaOptions = {}) {
    const { mediaType = ['image'] } = options
    const wantsOnlyImages = mediaType.includes('image') && !mediaType.includes('video')
    if (!wantsOnlyImages || !hasBridgeMethod('pickImages')) return own[call](options)

    const source = await chooseMediaSource(options.sourceType, call)
    if (source === MEDIA_SOURCE_CAMERA) return own[call]({ ...options, sourceType: [source] })
    return pickImages(options).catch(error => {
      if (isBridgeUnavailable(error)) return own[call](options)
      throw choiceFailure(call, error)
    })
  }

  async function isSavedByHost(filePath: string, mediaType: MediaType) {
    const source = filePath.trim()
    if (!source || !hasBridgeMethod('saveMediaToGallery')) return false
    return saveToNativeGallery({ source, mediaType }).then(
      answer => saveResultOf(answer).ok,
      () => false,
    )
  }

  return {
    chooseImage: options => choose('chooseImage', options),
    chooseMedia: options => choose('chooseMedia', options),

    async saveImageToPhotosAlbum(options) {
      if (!(await isSavedByHost(options.filePath, 'image'))) await own.saveImageToPhotosAlbum(options)
    },

    async saveVideoToPhotosAlbum(options) {
      if (!(await isSavedByHost(options.filePath, 'video'))) await own.saveVideoToPhotosAlbum(options)
    },
  }
}
