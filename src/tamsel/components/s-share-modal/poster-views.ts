// Where everything stands on a poster. Places are shares of its width, and match the backgrounds of the share settings.
import type { Lettering, PaintedElement } from '@/kit/drawing/painter'
import type { PosterRecord } from '@/tamsel/platform/share'

/**
 * `width` and the answers of `measureText` have to be in the same unit, as the struck price's
 * place is computed from both.
 */
interface PosterScene {
  width: number
  link: string
  nickname: string
  avatar: string
  measureText(text: string, lettering: Lettering): number
}

/**
 * Narrows the union by its `type`, so that each layout sees the fields of its own kind of poster.
 */
type Poster<Type> = Extract<PosterRecord, { type: Type }>

const INK = '#333'
const PRICE: Lettering = { fontSize: 20, isNumber: true }
const PRICE_GAP = 8

/**
 * Both coordinates are multiplied by the width, so a layout keeps its proportions whatever the
 * poster's height, and `top` may exceed 1. At width 350, a top of 1.31 lies at 458.5.
 */
const at = ({ width }: PosterScene, left: number, top: number) => ({ left: left * width, top: top * width })

function square(scene: PosterScene, left: number, top: number, side: number) {
  return { ...at(scene, left, top), width: side * scene.width, height: side * scene.width }
}

/**
 * Marked `isOptional`, which the shared picture in `recommendation` is not.
 */
function avatar(scene: PosterScene, left: number, top: number, side: number): PaintedElement {
  return { type: 'image', src: scene.avatar, ...square(scene, left, top, side), borderRadius: 8, isOptional: true }
}

function qrCode(scene: PosterScene, left: number, top: number, side: number): PaintedElement {
  return { type: 'qrcode', text: scene.link, ...square(scene, left, top, side) }
}

function userPosterViews(scene: PosterScene): PaintedElement[] {
  const { nickname, width } = scene
  return [
    avatar(scene, 0.4, 0.16, 0.2),
    {
      type: 'text',
      text: nickname,
      ...at(scene, 0.5, 0.4),
      color: INK,
      fontSize: 14,
      textAlign: 'center',
      maxWidth: 0.9 * width,
    },
    qrCode(scene, 0.35, 0.84, 0.3),
  ]
}

/** The sharer, the picture and the name, with which the goods and the group-buy poster both begin. */
function recommendation(
  scene: PosterScene,
  { image, title }: Poster<'goods' | 'groupon'>,
  borderRadius = 0,
): PaintedElement[] {
  const { nickname, width } = scene
  return [
    avatar(scene, 0.04, 0.04, 0.14),
    { type: 'text', text: nickname, ...at(scene, 0.22, 0.06), color: INK, fontSize: 16, maxWidth: 0.73 * width },
    { type: 'image', src: image, ...square(scene, 0.03, 0.21, 0.94), borderRadius },
    {
      type: 'text',
      text: title,
      ...at(scene, 0.04, 1.18),
      color: INK,
      fontSize: 14,
      lineHeight: 15,
      maxWidth: 0.91 * width,
      maxLines: 2,
    },
  ]
}

/** It makes way for a long price such as "￥9.90 + 300 积分", and is left out when it would reach the QR code. */
function struckPrice(scene: PosterScene, yuan: string | undefined, priceEnd: number): PaintedElement[] {
  // The negated test also drops a missing or unreadable price: `Number(undefined)` is NaN, and NaN
  // > 0 is false. Written as `<= 0`, it would let NaN through.
  if (!(Number(yuan) > 0)) return []
  const text = `￥${yuan}`
  const lettering = { fontSize: 10, isNumber: true }
  const usual = at(scene, 0.3, 1.33)
  // At width 350 the usual place is 105. A price that ends at 154 pushes the text to 162.
  const left = Math.max(usual.left, priceEnd + PRICE_GAP)
  // The limit of 0.73 stays just left of the QR code, which begins at 0.75. At width 350 it is
  // 255.5, so a text 80 wide that starts at 212 would end at 292 and is left out.
  if (left + scene.measureText(text, lettering) > 0.73 * scene.width) return []
  return [{ type: 'text', text, left, top: usual.top, color: '#767676', ...lettering, isStruck: true }]
}

/**
 * The price is measured with the same `PRICE` lettering it is painted in. If the two differed, the
 * struck price would be placed from a wrong end.
 */
function goodsPosterViews(scene: PosterScene, poster: Poster<'goods'>): PaintedElement[] {
  const price = `￥${poster.price}`
  const place = at(scene, 0.04, 1.31)
  return [
    ...recommendation(scene, poster),
    { type: 'text', text: price, ...place, color: INK, ...PRICE },
    ...struckPrice(scene, poster.original_price, place.left + scene.measureText(price, PRICE)),
    qrCode(scene, 0.75, 1.3, 0.2),
  ]
}

/**
 * The QR code begins at 1.4 here, not at 1.3 as on the goods poster, because the group size is
 * written above it at 1.3.
 */
function grouponPosterViews(scene: PosterScene, poster: Poster<'groupon'>): PaintedElement[] {
  return [
    ...recommendation(scene, poster, 10),
    { type: 'text', text: `￥${poster.price}`, ...at(scene, 0.04, 1.3), color: '#eb0000', ...PRICE },
    {
      type: 'text',
      text: `${poster.grouponNum}人团`,
      ...at(scene, 0.84, 1.3),
      color: '#fff',
      fontSize: 12,
      lineHeight: 12,
      isNumber: true,
    },
    qrCode(scene, 0.75, 1.4, 0.2),
  ]
}

/**
 * The last branch takes every type that is neither goods nor groupon. A new type would land on the
 * member's poster without a compile error, since that layout reads nothing from the record.
 */
export function buildPosterViews(scene: PosterScene, poster: PosterRecord) {
  if (poster.type === 'goods') return goodsPosterViews(scene, poster)
  return poster.type === 'groupon' ? grouponPosterViews(scene, poster) : userPosterViews(scene)
}
