import { expect, onTestFinished, test, vi } from 'vitest'
import { applySystemBars, isDarkColor, pageSystemBarsStyle, routeSystemBarsStyle } from './system-bars'

test.each([
  ['#1D1E37', true],
  ['#9f9f9f', true],
  ['#a0a0a0', false],
  ['#00ff00', true],
  ['#00ffff', false],
  ['#000', false],
  ['#00000000', false],
  ['rgb(245,28,19)', false],
])('%s is dark: %s', (color, isDark) => {
  expect(isDarkColor(color)).toBe(isDark)
})

test.each([
  ['inner', '#ffffff', false, '#00000000', '#000000'],
  ['none', '', false, '#00000000', '#000000'],
  ['none', '#11164B', false, '#11164B', '#000000'],
  ['none', '#ffffff', true, '#ffffff', '#ffffff'],
  ['normal', '', true, '#ffffff', '#ffffff'],
  ['normal', '#11164B', false, '#11164B', '#000000'],
  ['normal', '#000', true, '#000', '#ffffff'],
] as const)(
  'the bars of a "%s" frame coloured "%s"',
  (navbar, color, darkIcons, statusBarColor, navigationBarColor) => {
    const style = pageSystemBarsStyle({ navbar, navbarBackgroundColor: color })
    expect(style).toEqual({ darkIcons, statusBarColor, navigationBarColor })
  },
)

test.each([
  ['/pages/index/login', false],
  ['pages/index/login?from=cart', false],
  ['/pages/index/user', true],
  ['', true],
])('without a frame, "%s" has dark icons: %s', (route, darkIcons) => {
  expect(routeSystemBarsStyle(route).darkIcons).toBe(darkIcons)
})

test('a controller that has nothing but `apply` colours the bars', () => {
  const apply = vi.fn()
  vi.stubGlobal('SystemBarsController', { apply })
  onTestFinished(() => void vi.unstubAllGlobals())
  applySystemBars(routeSystemBarsStyle('/pages/index/login'))
  expect(apply).toHaveBeenCalledWith(null, false, '#00000000', '#000000')
})
