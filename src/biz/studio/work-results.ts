// What a work has made: pictures, a video, sounds, text, and a note's publish QR.
import { itemsOf, unique } from '@/tamsel/helper/list'
import { textOf } from '@/tamsel/helper/text'
import type { AiOrder, AiOrderResultItem } from './api'
import { isMediaUrl } from './work-references'

const PUBLISH_QR_LABEL = '小红书发布二维码'
/**
 * The empty kind makes a result that states no type count as a picture. A text-only entry passes
 * too, but it has no address and drops out in `workResultImages`.
 */
const IMAGE_KINDS = ['image', 'png', 'jpg', 'jpeg', 'webp', 'gif', '']
const VIDEO_KINDS = ['video', 'mp4', 'mov', 'webm']
const AUDIO_KINDS = ['audio', 'mp3', 'wav', 'm4a', 'aac']

const addressOf = (item: AiOrderResultItem) => item.fileUrl || item.url || item.imageUrl || ''
/**
 * Leaves `imageUrl` out, so a picture's address is never handed on as the video.
 */
const videoAddressOf = (item?: AiOrderResultItem) => item?.fileUrl || item?.url || ''
const kindOf = (item: AiOrderResultItem) => textOf(item.fileType || item.type).toLowerCase()

export function workResults({ resultDetail, results, data }: AiOrder) {
  // The first field that holds a list wins, even an empty one; lists are not merged.
  const list = [resultDetail?.results, results, data?.results, resultDetail?.data?.results].find(Array.isArray)
  return itemsOf<AiOrderResultItem>(list).filter(Boolean)
}

export const isXhsPublishQrcode = (item: AiOrderResultItem) =>
  textOf(item.resultRole || item.result_role || item.role).toLowerCase() === 'xhs_publish_qrcode' ||
  textOf(item.label || item.name || item.title).includes(PUBLISH_QR_LABEL)

const contentsOf = (order: AiOrder) => workResults(order).filter(item => !isXhsPublishQrcode(item))

/**
 * The address is checked before the kind: an untyped "a.mp3" has the kind '' and would otherwise
 * pass as a picture.
 */
const isImage = (item: AiOrderResultItem) =>
  !isMediaUrl(addressOf(item)) &&
  (IMAGE_KINDS.includes(kindOf(item)) || /\.(png|jpe?g|webp|gif)(\?|$)/i.test(addressOf(item)))

const isVideo = (item: AiOrderResultItem) =>
  VIDEO_KINDS.includes(kindOf(item)) || /\.(mp4|mov|webm)(\?|$)/i.test(videoAddressOf(item))

const isAudio = (item: AiOrderResultItem) =>
  AUDIO_KINDS.includes(kindOf(item)) || /\.(mp3|wav|m4a|aac)(\?|$)/i.test(addressOf(item))

export function workResultImages(order: AiOrder) {
  const listed = contentsOf(order).filter(isImage).map(addressOf)
  // The order's own pictures come before the listed ones, and `unique` removes an address that is
  // named in both places.
  return unique([...itemsOf(order.resultImages), order.resultImageUrl, ...listed].filter(Boolean).map(String))
}

/**
 * A video entry without an address gives '' here, so the order's own `videoUrl` steps in.
 */
export const workResultVideo = (order: AiOrder) =>
  videoAddressOf(workResults(order).find(isVideo)) || order.videoUrl || ''

export const workResultAudios = (order: AiOrder) =>
  unique(contentsOf(order).filter(isAudio).map(addressOf).filter(Boolean))

export const workResultText = (order: AiOrder) =>
  contentsOf(order)
    .map(item => item.content || item.text)
    .filter(Boolean)
    .join('\n\n')

export function workPublishQr(order: AiOrder) {
  // The code is picked out by the same test that keeps it from the pictures, sounds and text.
  // Without one the answer is null, and `refreshable` holds unless the entry says exactly false.
  const item = workResults(order).find(isXhsPublishQrcode)
  if (!item) return null
  return {
    fileUrl: addressOf(item),
    pageUrl: item.pageUrl || item.page_url || '',
    pageId: item.pageId || item.page_id || '',
    expireIn: item.expireIn || item.expire_in || '',
    refreshable: item.refreshable !== false,
    label: item.label || PUBLISH_QR_LABEL,
  }
}

export type XhsPublishResult = NonNullable<ReturnType<typeof workPublishQr>>
