import { getWindowInfo, units } from '@/kit/screen'

/** What the games leave free above them: the notch, else the status bar, else a little air. */
export function topSpacing() {
  try {
    const { safeAreaInsets, statusBarHeight } = getWindowInfo()
    const height = [safeAreaInsets.top, statusBarHeight].find(px => px > 0)
    if (height) return `${Math.ceil(height)}px`
  } catch (error) {
    console.warn('[fun-game] 读取系统安全区失败，将使用默认顶部间距', error)
  }
  return units(36)
}
