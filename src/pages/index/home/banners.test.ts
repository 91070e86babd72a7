import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { bannerMotionPolicy, HOME_FALLBACK_BANNER, homeBanners, parseHomeBanners, safeBannerLink } from './banners'

useStandIn()

const carousel = (items: unknown) => [
  { id: 'SearchBar', property: { items: ['/other.png'] } },
  { id: 'Carousel', property: { items } },
]

test.each([
  [' /pages/goods/index?id=7 ', '/pages/goods/index?id=7'],
  ['HTTPS://M.Voltara.example', 'https://m.voltara.example/'],
  ['/pages/../admin', ''],
  ['http://m.voltara.example', ''],
  ['https://user@m.voltara.example', ''],
  ['javascript:alert(1)', ''],
  ['module:aigc', ''],
  [7, ''],
])('the link %j leads to %j', (link, target) => {
  expect(safeBannerLink(link)).toBe(target)
})

test('a banner takes its first picture and its first safe link, in either shape of template', () => {
  const blocks = carousel([
    ' /a.png ',
    { imgUrl: ' ', image: 7, picUrl: '/b.png', url: 'http://unsafe.example', linkUrl: '/pages/coupon/list' },
    { url: '/pages/coupon/list' },
    null,
  ])
  for (const home of [blocks, { data: blocks }]) {
    expect(parseHomeBanners({ home })).toMatchObject([
      { src: '/a.png', target: '' },
      { src: '/b.png', target: '/pages/coupon/list' },
    ])
  }
})

test('a template without pictures shows the built-in banner', () => {
  for (const home of [undefined, {}, carousel('none'), carousel([{ id: 1 }])]) {
    expect(homeBanners({ home })).toEqual([HOME_FALLBACK_BANNER])
  }
})

test('only a phone that is known to be slow goes without the ripple', () => {
  expect([undefined, -1, 0, 5, 6].map(level => bannerMotionPolicy(level).delayMs)).toEqual([280, 280, 0, 0, 280])
})
