import { localAddress } from '@/kit/address'
import type { DiyBlockStyle } from '@/tamsel/api/promotion/diy'

/** The page builder gives lengths in px, and may leave any of them out. */
export const px = (length: number | undefined) => `${length ?? 0}px`

export const corners = (top: number | undefined, bottom: number | undefined) =>
  [top, top, bottom, bottom].map(px).join(' ')

export function blockBackground({ bgType, bgImg, bgColor }: DiyBlockStyle = {}) {
  if (bgType !== 'img') return bgColor
  return bgImg && `url(${JSON.stringify(localAddress(bgImg))}) no-repeat top center / 100% 100%`
}

/** What stands clear of the screen's edges has a card's corners. */
export const cardCorners = (styles: DiyBlockStyle = {}) => ({
  borderRadius: styles.marginLeft || styles.marginRight ? 'var(--r4)' : undefined,
})

/** Margins, padding and ground of a block. Only a ground is rounded: bare content keeps its own corners. */
export function blockBox(styles: DiyBlockStyle = {}) {
  const { marginTop, marginRight, marginBottom, marginLeft, padding } = styles
  const background = blockBackground(styles)
  return {
    margin: [marginTop, marginRight, marginBottom, marginLeft].map(px).join(' '),
    padding: px(padding),
    background,
    ...(background && cardCorners(styles)),
  }
}
