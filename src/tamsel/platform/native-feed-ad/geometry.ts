// How large a slot is, and where it lies on the screen. Everything here is in logical pixels.
import type { getWindowInfo, Rect } from '@/kit/screen'
import type { EnabledFeedPlacement } from './placement'

const SIDE_MARGINS = 32
const WIDEST_SLOT = 720
const WIDEST_SPACING = 32
/** Less than this is rounding, not a move. */
const SMALLEST_MOVE = 0.5

export interface FeedSlotSize {
  width: number
  height: number
  spacing: number
}

/** Null for a template that the host cannot draw, and for a window with no room. */
export function feedAdGeometry(
  { styleTemplate, spacing }: Pick<EnabledFeedPlacement, 'styleTemplate' | 'spacing'>,
  windowWidth: number,
  widthRatio = 1,
): FeedSlotSize | null {
  if (styleTemplate.toLowerCase() !== 'native_4_3' || !(windowWidth > SIDE_MARGINS)) return null
  const ratio = Number.isFinite(widthRatio) ? Math.min(Math.max(widthRatio, 0.6), 1) : 1
  const width = Math.min((windowWidth - SIDE_MARGINS) * ratio, WIDEST_SLOT)
  return { width, height: width * 0.75, spacing: Math.min(spacing, WIDEST_SPACING) }
}

export interface NativeFeedGeometry {
  coordinateSpace: 'SCREEN_LOGICAL_PX'
  left: number
  top: number
  width: number
  height: number
  screenWidth: number
  screenHeight: number
  /** The safe area's edges, counted from the screen's top left corner like the rest. */
  safeLeft: number
  safeTop: number
  safeRight: number
  safeBottom: number
  /** Rises with every measurement, so that the host can drop one that arrives late. */
  revision: number
}

/** Null unless the slot lies wholly inside the safe area. The app fills the screen, so the window's edges are its own. */
export function measureFeedSlot(
  rect: Rect | undefined,
  { hostWidth, windowHeight, statusBarHeight, safeAreaInsets }: ReturnType<typeof getWindowInfo>,
  revision: number,
): NativeFeedGeometry | null {
  if (!rect || !(rect.width > 0 && rect.height > 0)) return null
  const { left, top, right, bottom, width, height } = rect
  const safeLeft = safeAreaInsets.left
  const safeTop = Math.max(statusBarHeight, safeAreaInsets.top)
  const safeRight = hostWidth - safeAreaInsets.right
  const safeBottom = windowHeight - safeAreaInsets.bottom
  if (left < safeLeft || top < safeTop || right > safeRight || bottom > safeBottom) return null
  return {
    coordinateSpace: 'SCREEN_LOGICAL_PX',
    left,
    top,
    width,
    height,
    screenWidth: hostWidth,
    screenHeight: windowHeight,
    safeLeft,
    safeTop,
    safeRight,
    safeBottom,
    revision,
  }
}

export const hasMoved = (from: NativeFeedGeometry, to: NativeFeedGeometry) =>
  (['left', 'top', 'width', 'height', 'screenWidth', 'screenHeight'] as const).some(
    field => Math.abs(to[field] - from[field]) >= SMALLEST_MOVE,
  )
