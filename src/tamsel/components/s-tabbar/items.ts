/*
 * Prepares the tab bar for drawing. `tabItems` takes the template's items or the built-in ones,
 * and the helpers work out pictures, badge and target for each item from its `url` and its
 * optional settings. The cart count is passed in, so the result has to be computed again when it
 * changes.
 */
import { TAB_BAR_MODE, type TabBarConfig, type TabBarItem } from '@/tamsel/api/promotion/diy'
import { itemsOf } from '@/tamsel/helper/list'
import { AI_HOME_PAGE, CART_PAGE, CATEGORY_PAGE, HOME_PAGE, USER_CENTER_PAGE } from '@/tamsel/router/paths'
import { cdn } from '@/tamsel/router/url'

const DEFAULT_TAB_BAR_ITEMS: TabBarItem[] = [
  { text: '首页', url: HOME_PAGE },
  { text: '分类', url: CATEGORY_PAGE },
  { text: 'AI助手', url: AI_HOME_PAGE },
  { text: '购物车', url: CART_PAGE },
  { text: '我的', url: USER_CENTER_PAGE },
]

const HIGHEST_BADGE = 99

/**
 * The first name found in the `url` wins, and the home pictures serve everything else, including
 * an item without a `url`.
 */
function builtInIcons(url: TabBarItem['url']) {
  const name = ['category', 'cart', 'user'].find(name => url?.includes(`/${name}`))
  return name
    ? { activeIcon: `/static/tabbar/${name}-active.png`, icon: `/static/home-design/${name}.png` }
    : { activeIcon: '/static/home-design/home-active.png', icon: '/static/tabbar/home.png' }
}

/**
 * The active state tries its own picture, then the resting one, then the built-in one. The resting
 * state does not borrow the active picture.
 */
function iconsOf({ url, iconUrl, activeIconUrl }: TabBarItem) {
  const builtIn = builtInIcons(url)
  return { icon: cdn(iconUrl) || builtIn.icon, activeIcon: cdn(activeIconUrl || iconUrl) || builtIn.activeIcon }
}

function badgeOf({ url, badge }: TabBarItem, cartCount: number) {
  if (!url?.includes('/cart')) return badge
  // 100 pieces give "99+", 99 give the number 99, and 0 becomes `undefined` so that no zero is
  // shown.
  return cartCount > HIGHEST_BADGE ? `${HIGHEST_BADGE}+` : cartCount || undefined
}

/**
 * A module action goes before the `url`, but only if it names a module.
 */
const targetOf = ({ url, action }: TabBarItem) =>
  action?.type === 'MODULE' && action.moduleCode ? `module:${action.moduleCode}` : url

/** The template's items, or the built-in ones when it has none, as the bar draws them. */
export function tabItems(config: TabBarConfig | undefined, cartCount: number) {
  const given = itemsOf<TabBarItem>(config?.items)
  const items = given.length > 0 ? given : DEFAULT_TAB_BAR_ITEMS
  // With an even number of items the middle lies between two of them.
  const middle = (items.length - 1) / 2
  // Of five items, (5 - 1) / 2 = 2 marks the third. Of four, the middle is 1.5, which equals no
  // index, so none is centred.
  return items.map((item, index) => ({
    name: item.url || item.action?.moduleCode || item.text,
    text: item.text,
    target: targetOf(item),
    badge: badgeOf(item, cartCount),
    dot: item.dot,
    isCenter: config?.mode === TAB_BAR_MODE.CENTER_ITEM && index === middle,
    ...iconsOf(item),
  }))
}
