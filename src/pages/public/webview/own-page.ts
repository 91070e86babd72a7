import { protocolOf } from '@/kit/address'
import { pageAt, urlIn } from '@/kit/pages'
import { getH5BaseUrl } from '@/tamsel/platform/runtime-config'
import { HOME_PAGE } from '@/tamsel/router/paths'

/** An older link may name a page that is no more. What has an extension is a file beside the app. */
const LOST_PAGE = /^\/pages\/[^.?]*(\?|$)/

/** The page behind a link to the app itself, such as a scanned poster's. A frame could not start the app. */
export function ownPageOf(link = '') {
  const address = protocolOf(link) ? new URL(link) : undefined
  if (address?.origin !== getH5BaseUrl()) return undefined
  return pageAt(address) ?? (LOST_PAGE.test(urlIn(address)) ? HOME_PAGE : undefined)
}
