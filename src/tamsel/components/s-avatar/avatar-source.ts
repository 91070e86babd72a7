import { textOf } from '@/tamsel/helper/text'
import { absoluteMediaUrl } from '@/tamsel/router/url'

const APP_ICON = '/static/app-icons/192x192.png'
const LOCAL_PATH = /^(?:_doc\/|_documents\/|content:\/\/|file:\/\/|\/storage\/|\/data\/)/i

/** The picture to show: a file on the phone as it is, a stored one by its full address, and for none the app's icon. */
export function avatarSource(src: string | null | undefined) {
  const reference = textOf(src)
  if (!reference) return APP_ICON
  return LOCAL_PATH.test(reference) ? reference : absoluteMediaUrl(reference)
}
