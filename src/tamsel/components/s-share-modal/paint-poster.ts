/*
 * Turns a share record into a poster picture. It gathers the signed-in member's name and avatar
 * and the window's width, has `buildPosterViews` lay out the elements, and hands them to `paint`
 * over a background picked by the poster's type.
 */
import { loadPainterFonts, measureText, paint } from '@/kit/drawing/painter'
import { getWindowInfo } from '@/kit/screen'
import { textOf } from '@/tamsel/helper/text'
import type { ShareInfo } from '@/tamsel/platform/share'
import { absoluteMediaUrl } from '@/tamsel/router/url'
import { useAppStore } from '@/tamsel/stores/app'
import { useUserStore } from '@/tamsel/stores/user'
import { avatarSource } from '../s-avatar/avatar-source'
import { buildPosterViews } from './poster-views'

const SHARE_OF_SCREEN = 0.9
const MIN_HEIGHT = 600

/** Paints the signed-in member's poster of what is shared, and resolves the picture's path. */
export async function paintPoster({ link, poster }: ShareInfo) {
  // This comes first because the layout below measures text, and widths taken in a fallback font
  // would shift the struck price.
  await loadPainterFonts()
  // A window 400 wide gives a poster 360 wide.
  const width = getWindowInfo().windowWidth * SHARE_OF_SCREEN
  const { nickname, avatar } = useUserStore().userInfo
  return paint({
    width,
    minHeight: MIN_HEIGHT,
    background: absoluteMediaUrl(useAppStore().platform.share.posterInfo[`${poster.type}_bg`]),
    elements: buildPosterViews(
      { width, link, nickname: textOf(nickname), avatar: avatarSource(avatar), measureText },
      poster,
    ),
  })
}
