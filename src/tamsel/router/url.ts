import { localAddress } from '@/kit/address'
import { IMAGE_HOST } from '@/tamsel/config'
import { textOf } from '@/tamsel/helper/text'
import { useAppStore } from '@/tamsel/stores/app'

const LOCAL_FILE = /^(data:|blob:|file:|wxfile:|http:\/\/(tmp|store|usr))/

/** Moves plain-http and scheme-less links to https; local files and relative paths stay as they are. */
export function normalizeMediaUrl(value: unknown) {
  const url = textOf(value)
  return LOCAL_FILE.test(url) ? url : url.replace(/^(http:)?\/\//, 'https://')
}

/** A stored picture reference as a full address: the one to check, to keep and to hand to other apps. */
export function absoluteMediaUrl(reference: string | null | undefined, cdnBase = '') {
  const url = normalizeMediaUrl(reference)
  if (!url || url.startsWith('http') || LOCAL_FILE.test(url)) return url
  return (cdnBase || useAppStore().info.cdnurl) + url
}

/** A stored picture reference as the `src` to draw it from. */
export const cdn = (reference: string | null | undefined, cdnBase = '') =>
  localAddress(absoluteMediaUrl(reference, cdnBase))

/** The app's artwork on the picture host as a `src`: `staticUrl('/static/data-empty.png')`. */
export const staticUrl = (path: string) => cdn(path, IMAGE_HOST)

/** A picture as a CSS value. Quoted and escaped, because the backend chooses the address. */
export const cssUrl = (reference: string | null | undefined) =>
  reference ? `url(${JSON.stringify(cdn(reference))})` : 'none'

/** The app's artwork on the picture host as a CSS value. */
export const staticCssUrl = (path: string) => cssUrl(absoluteMediaUrl(path, IMAGE_HOST))

export const $url = { cdn, static: staticUrl, css: cssUrl }
