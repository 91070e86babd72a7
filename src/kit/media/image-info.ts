import { localAddress } from '../address'
import { KitError } from '../error'

export interface Size {
  width: number
  height: number
}

/** A picture's size in pixels, the way up that it is shown. `src` is a local file or an address. */
export function getImageInfo(src: string) {
  const picture = Object.assign(new Image(), { src: localAddress(src) })
  return new Promise<Size>((resolve, reject) => {
    picture.onload = () => resolve({ width: picture.naturalWidth, height: picture.naturalHeight })
    picture.onerror = () => reject(new KitError('getImageInfo', 'unreadable'))
  })
}
