/*
 * Checks how `tabItems` turns a template's tab bar into drawable items: which one stands in the
 * centre, and what badge, name, target and pictures each gets.
 */
import { expect, test } from 'vitest'
import type { TabBarItem } from '@/tamsel/api/promotion/diy'
import { cdn } from '@/tamsel/router/url'
import { tabItems } from './items'

const plainItems = (count: number) => Array.from({ length: count }, (_, index) => ({ text: `第${index + 1}` }))
const drawn = (item: TabBarItem, cartCount = 0) => tabItems({ items: [item] }, cartCount)[0]

// An empty list falls back to the five built-in items, whose third is the centre. Without a config
// those items appear too, but there is no mode 2 to single one out.
test.each([
  [undefined, []],
  [{ mode: 2, items: [] }, ['AI助手']],
  [{ mode: 2, items: plainItems(4) }, []],
  [{ mode: 2, items: plainItems(5) }, ['第3']],
  [{ mode: 1, items: plainItems(5) }, []],
])('a centre item needs mode 2 and an odd number of items (%#)', (config, texts) => {
  const centre = tabItems(config, 0).filter(item => item.isCenter)
  expect(centre.map(item => item.text)).toEqual(texts)
})

// The template's own badge is ignored for the cart, even at 0 pieces, and kept elsewhere. The cart
// is also recognised with a query behind its path.
test.each([
  ['/pages/index/cart', 0, undefined],
  ['/pages/index/cart', 99, 99],
  ['/pages/index/cart?from=tab', 100, '99+'],
  ['/pages/index/user', 5, '新'],
])('the badge of %s with %i pieces in the cart', (url, count, badge) => {
  expect(drawn({ text: '', url, badge: '新' }, count)?.badge).toBe(badge)
})

// The name prefers the `url` and the target prefers the module. A module action without a code
// counts for neither.
test.each([
  [{ action: { type: 'MODULE', moduleCode: 'aigc' } }, 'aigc', 'module:aigc'],
  [{ url: '/a', action: { type: 'MODULE', moduleCode: 'aigc' } }, '/a', 'module:aigc'],
  [{ url: '/a', action: { type: 'MODULE' } }, '/a', '/a'],
  [{}, '标签', undefined],
])('the name and target of %j', (item, name, target) => {
  expect(drawn({ text: '标签', ...item })).toMatchObject({ name, target })
})

test('each state takes the template’s picture where there is one, else the built-in one', () => {
  const picture = 'https://img.voltara.example/tab.png'
  const tab = { text: '', url: '/pages/index/user' }
  // `iconUrl` alone serves both states, whereas `activeIconUrl` alone leaves the resting picture
  // built in.
  expect(drawn({ ...tab, iconUrl: picture })).toMatchObject({ icon: cdn(picture), activeIcon: cdn(picture) })
  expect(drawn({ ...tab, activeIconUrl: picture })).toMatchObject({
    icon: '/static/home-design/user.png',
    activeIcon: cdn(picture),
  })
})

// `null` differs from a missing `url`: it passes through to `target` as it is.
test('an item whose `url` is null is drawn and leads nowhere', () => {
  expect(drawn({ text: '标签', url: null })).toMatchObject({
    name: '标签',
    target: null,
    icon: '/static/tabbar/home.png',
  })
})
