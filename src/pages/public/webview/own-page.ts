import { protocolOf } from '@/kit/address'
import { pageAt } from '@/kit/pages'
import { getH5BaseUrl } from '@/tamsel/platform/runtime-config'

/** The page behind a link to the app itself, such as a scanned poster's. A frame could not start the app. */
export function ownPageOf(link = '') {
  const address = protocolOf(link) ? new URL(link) : undefined
  return address?.origin === getH5BaseUrl() ? pageAt(address) : undefined
}
