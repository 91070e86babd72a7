// The AI studio is a small app inside the app: its pages, and the way out of them.
import { getCurrentPages, navigateBack, reportFailedMove, splitAddress } from '@/kit/pages'
import { restartOn } from '.'
import { AI_HOME_PAGE, HOME_PAGE } from './paths'

export const AIGC_TAB_ITEMS = [
  { text: '创作', page: AI_HOME_PAGE, picture: 'home' },
  { text: '对话', page: '/pages/ai/index', picture: 'chat' },
  { text: '灵感广场', page: '/pages/ai-inspiration/index', picture: 'inspiration' },
  { text: '作品', page: '/pages/ai-works/index', picture: 'work' },
]

const AIGC_PAGES = [
  ...AIGC_TAB_ITEMS.map(({ page }) => page),
  '/pages/ai-create/index',
  '/pages/ai-tools/index',
  '/pages/ai-women-studio/index',
  '/pages/work-detail/index',
]

export const isAigcTab = (path: string) => AIGC_TAB_ITEMS.some(({ page }) => page === path)
export const isAigcPage = (path: string) => AIGC_PAGES.includes(path)

/** "pages/ai/index?a=1" is "/pages/ai/index". */
export const normalizeAigcPath = (path: string) => splitAddress(path)[0].replace(/^\/?/, '/')

/** Goes back to the nearest page below that is not the studio's; home when there is none. */
export function exitAigc() {
  const below = getCurrentPages().slice(0, -1).reverse()
  const steps = below.findIndex(({ path }) => !isAigcPage(path)) + 1
  return steps > 0 ? navigateBack(steps).catch(reportFailedMove) : restartOn(HOME_PAGE)
}
