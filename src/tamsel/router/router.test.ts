import { beforeEach, expect, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { getDeviceInfo } from '@/kit/device'
import { definePages, getCurrentPages, reLaunch } from '@/kit/pages'
import { handoverTo } from '@/kit/pages/handovers'
import { followHistory } from '@/kit/pages/history'
import { entries } from '@/kit/pages/stack'
import { refreshReviewMode } from '@/tamsel/config/mall-review'
import { useAppStore } from '@/tamsel/stores/app'
import { useModalStore } from '@/tamsel/stores/modal'
import { backOr, go, openPage, type RouteTarget, replacePage } from '.'
import { manifestPageList } from './routes'
import { absoluteMediaUrl, cssUrl } from './url'

vi.mock('@/kit/device', { spy: true })

const backend = useStandIn()
const START = '/pages/index/search'
const stack = () => getCurrentPages().map(page => page.url)

for (const { path, style } of manifestPageList) definePages({ [path]: { style, load: async () => ({ default: {} }) } })
followHistory(() => {})

beforeEach(async () => {
  vi.mocked(getDeviceInfo).mockReset()
  await refreshReviewMode()
  await reLaunch(START)
})

test.each<[RouteTarget, object, string]>([
  ['/pages/goods/index?id=1?x', { a: 'b c' }, '/pages/goods/index?id=1&a=b%20c'],
  [{ url: '/pages/goods/index', params: { id: 7 } }, { a: 1 }, '/pages/goods/index?id=7'],
  ['https://a.test/?b=1', {}, '/pages/public/webview?url=https%3A%2F%2Fa.test%2F%3Fb%3D1'],
  ['module:aigc', {}, '/pages/index/login?from=module%3Aaigc'],
])('logged out, %j with %j opens %s', async (target, query, url) => {
  go(target, query)
  await expect.poll(stack).toEqual([START, url])
})

test('a page that needs login opens the prompt instead, and opens once signed in', async () => {
  go('/pages/ai-home/index')
  expect(useModalStore().auth).toBe('smsLogin')
  await backend.signIn()
  go('module:aigc', {}, { redirect: true })
  await expect.poll(stack).toEqual(['/pages/ai-home/index'])
})

test('a tab page is handed its query, and an empty one clears the last', async () => {
  go('/pages/index/category?id=3&x=a=b')
  expect(useAppStore().paramsForTabbar).toEqual({ id: '3', x: 'a' })
  await expect.poll(stack).toEqual(['/pages/index/category'])
  go('/pages/index/category')
  expect(useAppStore().paramsForTabbar).toEqual({})
})

test('what is no route opens nothing', async () => {
  for (const target of ['/', 'pages/goods/index', 'module:Bad', 'action:other', 'javascript:alert(1)']) go(target)
  go('/pages/goods/list')
  await expect.poll(stack).toEqual([START, '/pages/goods/list'])
})

test('the way back leads to the page below, and to the given one when there is none', async () => {
  await openPage('/pages/notice/index')
  await replacePage('/pages/notice/detail', { id: 7 })
  expect(stack()).toEqual([START, '/pages/notice/detail?id=7'])
  await backOr('/pages/index/user')
  expect(stack()).toEqual([START])
  await backOr('/pages/index/user')
  expect(stack()).toEqual(['/pages/index/user'])
})

test('what a page is opened with reaches that visit alone, and the first of two quick taps holds', async () => {
  const handed = () => entries.value.map(handoverTo)
  const notice = '/pages/notice/index'
  await Promise.all(['first', 'second'].map(handover => openPage(notice, {}, handover)))
  go('/pages/goods/list', {}, { handover: 'goods' })
  await expect.poll(handed).toEqual([undefined, 'first', 'goods'])
  await replacePage(notice)
  expect(handed()).toEqual([undefined, 'first', undefined])
  await reLaunch(notice)
  expect(handed()).toEqual([undefined])
})

test('review mode lets only the mall through, and stays on without a clear answer', async () => {
  vi.mocked(getDeviceInfo).mockReturnValue({ ...getDeviceInfo(), osName: 'ios' })
  vi.stubGlobal('VoltaraRuntime', { getAppInfo: () => ({ appVersion: '3.0.5', appVersionCode: 509 }) })
  const check = '/member/config/review/ios/check'
  for (const data of [true, 'false']) await backend.fail(check, { answer: { code: 0, data } })
  await backend.fail(check)
  expect([await refreshReviewMode(), await refreshReviewMode(), await refreshReviewMode()]).toEqual([true, true, true])

  for (const target of ['module:aigc', 'https://a.test', 'action:showShareModal', '/pages/movie/index']) go(target)
  expect(backend.toast()).toBe('商城提审版暂不提供该功能')
  expect(useModalStore().isAnyOpen).toBe(false)
  go('/pages/public/setting?x=1')
  await expect.poll(stack).toEqual([START, '/pages/public/setting?x=1'])
})

test.each([
  [' http://a.test/x.png ', 'https://a.test/x.png'],
  ['//a.test/x.png', 'https://a.test/x.png'],
  ['/static/a.png', 'https://img.voltara.example/static/a.png'],
  ['http://tmp/a.png', 'http://tmp/a.png'],
  ['data:image/png;base64,AA', 'data:image/png;base64,AA'],
  [' ', ''],
])('the picture "%s" lies at "%s"', (reference, url) => {
  expect(absoluteMediaUrl(reference)).toBe(url)
})

test('a picture address cannot break out of its CSS value', () => {
  expect(cssUrl('https://a.test/"), url(x')).toBe('url("https://a.test/\\"), url(x")')
})
