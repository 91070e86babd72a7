import { KitError } from '@/kit/error'
import type { MediaSource } from '@/kit/media'
import { showActionSheet } from '@/kit/messages'
import {
  allowsAlbumAndCamera,
  hasMediaSource,
  MEDIA_SOURCE_ALBUM,
  MEDIA_SOURCE_CAMERA,
} from './native-host/media-values'

/** Asks the user when both sources are allowed. Dismissing the sheet rejects as a cancelled choice of that call. */
export async function chooseMediaSource(
  sources?: MediaSource | MediaSource[],
  call = 'chooseImage',
): Promise<MediaSource> {
  if (!allowsAlbumAndCamera(sources)) {
    return hasMediaSource(sources, MEDIA_SOURCE_CAMERA) ? MEDIA_SOURCE_CAMERA : MEDIA_SOURCE_ALBUM
  }
  const { tapIndex } = await showActionSheet({ itemList: ['拍摄', '从相册选择'] }).catch(() => {
    throw new KitError(call, 'cancel')
  })
  return tapIndex === 0 ? MEDIA_SOURCE_CAMERA : MEDIA_SOURCE_ALBUM
}
